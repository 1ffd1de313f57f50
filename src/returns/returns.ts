import { now_currency_price } from '../lib/money.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { sure } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { lineName } from '../orders/detail/order-line.ts'
import { type ShownOrder, shownOrder } from '../orders/detail/shown-order.ts'
import { pos, type Row } from '../pos.ts'
import { itemPicture } from '../products/pictures.ts'
import { changeCart, currentCart, together, without } from '../sale/cart.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { mayBecome, refusedOrder } from '../sale/refused.ts'
import { thisSale } from '../sale/reset.ts'
import { changeSale, memberId, sale } from '../sale/sale.ts'
import type { Cart } from '../sale/types.ts'
import { type Returnable, returnables, returnLine, withinLeft } from './return-line.ts'
import { suggestedFee } from './suggested-fee.ts'

/** The order in the dialog, and what of it comes back. */
let order: ShownOrder | undefined
let rows: Returnable[] = []
/** The order whose goods stand in the cart. */
let running: ShownOrder | undefined
/** Whose sale it was before the goods of another member's order came back. */
let buyer: { foundBy: string; isOpen: () => boolean } | undefined

const runningReturn = (): string => (currentSums().returns && sale.returnOf !== '0' ? sale.returnOf : '')

function content({ line, left, quantity, ticked }: Returnable): Html {
  const step = (by: number, name: string, label: string) =>
    html`<button class="return_step" data-step="${by}" aria-label="${label}">${icon(name)}</button>`
  return html`<button class="bare selectorder select_return_product_checkbox ${ticked && 'selectorderok select_return_product_ok'}"
      role="checkbox" aria-checked="${String(ticked)}" aria-label="${line.item_name}">${icon('check')}</button>
    <img src="${itemPicture(line.item_thumb)}" alt="">
    <div class="what">${lineName(line)}<small class="num">$${line.item_price} × ${line.item_qty} = ${now_currency_price(line.item_subtotal)}</small></div>
    <div class="stepper">
      ${step(-1, 'minus', t('減一', 'One less'))}
      <input class="form-control num return_qty" inputmode="numeric" value="${quantity}" aria-label="${t('數量', 'Quantity')}">
      ${step(1, 'plus', t('加一', 'One more'))}
      <small class="soft num">/ ${left}</small>
    </div>`
}

/** Only the row that has changed: a tap on another one, which ends the typing in this one, finds it in its place. */
function redraw(changed: Returnable): void {
  const place = el('order_product_html').children[rows.indexOf(changed)]!
  put(place, content(changed))
  place.classList.toggle('ticked', changed.ticked)
  other_fee_text()
}

/** Proposes what the discounts on the returned goods came to. */
function other_fee_text(): void {
  const percent = Number(order?.amounts.vip_offer) || 0
  const fee = order ? suggestedFee(order, rows) : 0
  const level = percent > 0 && html`${both('會員', 'Member')} ${percent}%OFF | `
  put(el('other_fee_text'), html`${level}${both('建議', 'Suggested')} ${now_currency_price(fee)}`)
  el('other_fee_use').dataset.other_fee = String(fee)
  show('.member_fee', percent > 0 || fee > 0)
}

/** Shows what of an order can still come back, where it was sold from this warehouse. */
function open(chosen: ShownOrder): void {
  order = chosen
  const lines = Object.values(chosen.lines)
  const here = String(lines.at(-1)?.warehouse_id ?? '') === store.get('warehouse_id')
  rows = here ? returnables(chosen.lines, currentCart()) : []
  el('other_fee').value = chosen.id === runningReturn() ? sale.otherFee : '0'
  put(
    el('order_product_html'),
    html`${rows.map((row) => html`<li class="${row.ticked && 'ticked'}" data-key="${row.key}">${content(row)}</li>`)}`,
  )
  setText('.return_order_id', `(${store.get('store_id')}${chosen.id})`)
  show('.return_err_area', !here)
  show('#return_nothing', here && !rows.length)
  show('.return_ok_area', rows.length > 0)
  other_fee_text()
  modal.open('orderproductModal')
}

/** Returned goods are paid back at their price, whether that was ever paid or went back already. */
function mayPayBack({ payment }: ShownOrder): boolean {
  if ('DE'.includes(payment)) {
    const zh = '此訂單的款項已退或待退。退換貨會再次按商品價錢退款，是否繼續？'
    const en = 'This order is refunded, or about to be. A return pays the price of the goods back once more. Go on?'
    return sure(zh, en)
  }
  if ('ABP'.includes(payment)) {
    const zh = '此訂單尚未全部付款。退換貨會按商品價錢退款，是否繼續？'
    const en = 'This order is not fully paid. A return pays the price of the goods back all the same. Go on?'
    return sure(zh, en)
  }
  return true
}

/** A page that was loaded anew knows the order by its number alone: staff go on from there. */
function openReturned(): void {
  const id = String(refusedOrder()?.order.return_order_id ?? sale.returnOf)
  if (id !== '0') pos.viewhistory(id)
}

/** Takes the goods that came back out of the cart, if staff agree. The sale is its own member's again. */
function leaveReturn(zh: string, en: string): boolean {
  if (!mayBecome(without(currentCart(), isReturn), () => sure(zh, en))) return false
  pos.remove_return_product()
  if (buyer?.isOpen() && memberId() === running?.member) pos.addmyidfn(buyer.foundBy)
  buyer = undefined
  return true
}

/** Takes goods back from the order on the screen, or goes on with the return that is in the cart. */
export function on_return_product_click(button: HTMLElement): void {
  const chosen = button.id === 'return_product' ? shownOrder() : running
  if (!chosen) {
    openReturned()
    return
  }
  const other = runningReturn()
  if (other !== chosen.id && !mayPayBack(chosen)) return
  const [zh, en] = [
    '你是否切換退換貨訂單,會清空之前的退換貨商品？',
    'If you switch the return and exchange order, will the previous return and exchange products be cleared?',
  ]
  if (other && other !== chosen.id && !leaveReturn(zh, en)) return
  open(chosen)
}

const rowAround = (control: Element) =>
  rows.find(({ key }) => key === control.closest<HTMLElement>('[data-key]')?.dataset.key)

export function on_select_return_product_checkbox_click(box: HTMLElement): void {
  const chosen = rowAround(box)
  if (!chosen) return
  chosen.ticked = !chosen.ticked
  redraw(chosen)
}

/** Whoever sets a quantity wants that many back. */
function setQuantity(control: Element, quantity: unknown): void {
  const chosen = rowAround(control)
  if (!chosen) return
  chosen.quantity = withinLeft(quantity, chosen.left)
  chosen.ticked = true
  redraw(chosen)
}

const isReturn = (_: unknown, key: string) => key.includes('B-')

/** Puts the ticked goods into the cart, with what was paid for them. What is sold in exchange stays or comes after. */
export function return_product_add(): void {
  const chosen = rows.filter(({ ticked }) => ticked)
  const otherFee = el('other_fee').value.trim() || '0'
  if (!order || !chosen.length) {
    toast.error(t('請選擇要退換的商品', 'Please tick the goods that come back'), 3000)
    return
  }
  if (!Number.isFinite(Number(otherFee))) {
    toast.error(t('其它費用必須是數字', 'The other fees must be a number'), 3000)
    el('other_fee').focus()
    return
  }
  const less = suggestedFee(order, chosen)
  const [zh, en] = [
    `顧客購買這些商品時少付了 $${less.toFixed(2)}，其它費用只扣除了 $${Number(otherFee).toFixed(2)}。仍然這樣退款？`,
    `The customer paid $${less.toFixed(2)} less for these goods, and the other fees take off only $${Number(otherFee).toFixed(2)}. Pay back more than was paid?`,
  ]
  if (less > 0 && Number(otherFee) < less && !sure(zh, en)) return
  const withReturns = (cart: Cart): Cart => ({
    ...without(cart, isReturn),
    ...Object.fromEntries(chosen.map((one) => [one.key, returnLine(one)])),
  })
  if (!mayBecome(withReturns(currentCart()))) return
  pos.forget_change()
  running = order
  const { id, member } = order
  together(() => {
    changeSale({ returnOf: id, otherFee })
    changeCart(withReturns)
  })
  if (member) {
    if (memberId() && memberId() !== member && !buyer?.isOpen())
      buyer = { foundBy: sale.foundBy, isOpen: still(thisSale) }
    pos.addmyidfn(member)
  }
  modal.close('orderproductModal')
  // The products are there for an exchange, and on a phone the cart.
  panels.close()
  panels.open('pos')
  pos.update_cart()
}

export const on_cancel_return_product_click = (): void =>
  void leaveReturn('是否要退出退換貨模式？', 'Do you want to exit return/exchange mode?')

const useSuggestion = ({ dataset }: HTMLElement) => {
  el('other_fee').value = dataset.other_fee ?? '0'
}

export const returnsRows: Row[] = [
  ['click', '.return_product', on_return_product_click],
  ['click', '.select_return_product_checkbox', on_select_return_product_checkbox_click],
  // What is typed replaces what stands there.
  ['click', '.return_qty, #other_fee', (field) => field.select()],
  ['change', '.return_qty', (field) => setQuantity(field, field.value)],
  ['click', '.return_step', (button) => setQuantity(button, rowAround(button)!.quantity + Number(button.dataset.step))],
  ['click', '#other_fee_use', useSuggestion],
  ['click', '#return_product_btn', return_product_add],
  ['click', '.cancel_return_product', on_cancel_return_product_click],
]
