import { type Html, html, icon, put, putList } from '../lib/html.ts'
import { now_currency_price } from '../lib/money.ts'
import { el, page, setText, show } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { both } from '../lib/texts.ts'
import { pos } from '../pos.ts'
import { type CartSums, cartSums, orderPoints } from '../sale/cart-sums.ts'
import { cartRow } from './cart-row.ts'

/** What the price list in use is called when it saves something. */
const savings: Record<string, readonly [zh: string, en: string]> = {
  '': ['店舖優惠', 'Shop offer'],
  '1': ['活動優惠', 'Event offer'],
  '2': ['特別優惠', 'Special offer'],
}

function showPoints(sums: CartSums): void {
  const rules = { set_pt: store.get('set_pt'), save_pt: store.get('save_pt'), unit_price: store.get('unit_price') }
  const earned = orderPoints(sums, rules)
  const used = sums.pointsUsed
  // Points per line stand in the sums below the lines.
  show('#order_pt_get', rules.save_pt === '0')
  if (rules.set_pt === '1') put(el('order_pt_get'), html`${earned > 0 && ' +'}${earned} ${both('積分', ' Point')}`)
  put(el('order_pt_use'), html`${used > 0 && ' -'}${used} ${both('積分', ' Point')}`)
  show('#order_pt_use', used > 0)
  el('order_pt_get_val').value = String(earned)
  el('order_pt_use_val').value = String(used)
}

function showSaving({ saving }: CartSums): void {
  const [zh, en] = savings[el('setshop').value] ?? ['商品優惠', 'Product offer']
  put(el('odiscount_text'), html`${saving > 0 && both(zh, en)}`)
  put(el('ocart_discount'), saving > 0 ? now_currency_price(saving) : html`0`)
  show('#odiscount_area', saving > 0)
}

let keeping: ReturnType<typeof setTimeout> | undefined

/** The text of the cart is long, and only the customer display reads it. The cashier's screen comes first. */
function keepText(rows: readonly Html[]): void {
  clearTimeout(keeping)
  keeping = setTimeout(() => page.leaving || store.set('get_cart_html', rows.join('')), 50)
}

/** Draws the stored cart, and leaves its sums where the totals, the gift rules and the checkout read them. */
export function show_cart(): void {
  const lines = Object.entries(store.see('show_cart_data'))
  const sums = cartSums(lines.map(([, line]) => line))
  const { sold, net, returns } = sums
  const pointsPerLine = store.get('set_pt') === '1' && store.get('save_pt') === '1'
  const rows = lines.map(([key, line]) => cartRow(key, line, pointsPerLine))
  if (!lines.length) rows.push(html`<li class="empty">${icon('bag')}${both('未有商品', 'No products')}</li>`)
  if (returns) rows.push(html`<li class="watermark">${both('退 換 貨 模 式', 'Return mode')}</li>`)
  putList(el('cartarea'), rows)
  keepText(rows)
  show('.returnmode', returns)
  show('.cartmode', !returns)
  el('chk_refund').value = returns ? '1' : '0'

  store.set('cart_qtytotal', sold.qty)
  store.set('subtotal', sold.subtotal)
  store.set('subnsptotal', sold.regular)
  store.set('subtotal_type', sold.subtotal_type)
  store.set('subnsptotal_type', sold.subnsptotal_type)
  store.set('item_qty_type', sold.item_qty_type)
  store.set('item_qty_nsp_type', sold.item_qty_nsp_type)
  setText('.total_item', `(${sold.qty})`)
  setText('.carttotal', sold.qty)
  el('subtotal').value = String(net.subtotal)
  el('subnsptotal').value = String(net.regular)
  showPoints(sums)
  showSaving(sums)
  pos.show_line()
}
