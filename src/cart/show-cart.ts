import { checkAddOns, noteEarned } from '../choices/add-ons.ts'
import { now_currency_price } from '../lib/money.ts'
import { Deferred, html, icon, putChanged, putList } from '../lib/page/html.ts'
import { all, el, setText, show, tellFields } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { pos, run } from '../pos.ts'
import { showInCart } from '../products/in-cart.ts'
import { currentCart, isGift } from '../sale/cart.ts'
import { type CartSums, currentSums, pointsOfOrder } from '../sale/cart-sums.ts'
import { priceList, showList } from '../sale/price-list.ts'
import type { Cart } from '../sale/types.ts'
import { cart_row } from './cart-row.ts'
import { show_line } from './line-panel.ts'

/** The name of the saving, by price list. */
const savings = {
  '': ['店舖優惠', 'Shop offer'],
  '1': ['活動優惠', 'Event offer'],
  '2': ['特別優惠', 'Special offer'],
} as const

function showPoints(sums: CartSums): void {
  const earned = pointsOfOrder()
  const used = sums.pointsUsed
  // If each line earns points, the sums below the cart show them.
  show('#order_pt_get', store.get('save_pt') === '0')
  if (store.get('set_pt') === '1') {
    putChanged(el('order_pt_get'), html`${earned > 0 && ' +'}${earned} ${both('積分', 'points')}`)
  }
  // The customer display also shows points that come back for returned goods.
  putChanged(
    el('order_pt_use'),
    html`${used > 0 && ' -'}${used < 0 && ' +'}${Math.abs(used)} ${both('積分', 'points')}`,
  )
  show('#order_pt_use', used > 0)
}

/**
 * Shows the subtotal, and beside it what the goods cost less than usual. That is in the prices already, and isn't taken
 * off again.
 */
function showSubtotal({ saving, net }: CartSums, lines: number): void {
  show('#subtotal_area', lines > 0)
  putChanged(el('subtotal_html'), now_currency_price(net.subtotal))
  const [zh, en] = savings[priceList()]
  putChanged(el('odiscount_text'), html`${saving > 0 && both(zh, en)}`)
  putChanged(el('ocart_discount'), saving > 0 ? now_currency_price(saving) : html`0`)
  show('#odiscount_area', saving > 0)
}

/** The drawn row of each line. An unchanged line is the same object, and needn't be drawn again. */
const rows = new WeakMap<object, Deferred>()

function drawnRow(key: string, line: Cart[string]): Deferred {
  const row = rows.get(line) ?? new Deferred(() => cart_row(key, line))
  rows.set(line, row)
  return row
}

export function show_cart(): void {
  // A new line stands above the gifts at once. If it moved there later, with their answer, it could leave the sight.
  const lines = Object.entries(currentCart()).sort(([, one], [, other]) => Number(isGift(one)) - Number(isGift(other)))
  const sums = currentSums()
  const { sold, returns } = sums
  showList()
  putList(el('cartarea'), [
    ...lines.map(([key, line]) => drawnRow(key, line)),
    ...(lines.length ? [] : [html`<li class="empty">${icon('bag')}${both('未有商品', 'No products')}</li>`]),
    ...(returns ? [html`<li class="watermark">${both('退 換 貨 模 式', 'Return mode')}</li>`] : []),
  ])
  // To search a page of this size by class is slow, so only when the mode has changed.
  if (el('cleancart').hidden !== returns) {
    show('.returnmode', returns)
    show('.cartmode', !returns)
  }
  // The button is green when payment is the next step.
  const isNext = lines.length > 0
  document.body.classList.toggle('with-goods', isNext)
  if (el('gocheckout').classList.contains('primary') !== isNext) {
    for (const button of [el('gocheckout'), ...all('.to-cart')]) button.classList.toggle('primary', isNext)
    // A payment that came late can only be used for a cart with goods, and its notice says so.
    pos.show_open_charges()
  }
  setText('.total_item', `(${sold.qty})`)
  showPoints(sums)
  showSubtotal(sums, lines.length)
  show_line()
}

/** Updates everything that depends on the cart. */
export function cart_changed(): void {
  const { net, returns, pointsUsed } = currentSums()
  tellFields({
    subtotal: net.subtotal,
    subnsptotal: net.regular,
    chk_refund: returns ? 1 : 0,
    order_pt_get_val: pointsOfOrder(),
    order_pt_use_val: pointsUsed,
  })
  pos.show_cart()
  showInCart()
  pos.updateAmount()
  run([checkAddOns, noteEarned])
}
