import { rounded } from '../checkout/totals.ts'
import { correct, endText } from '../input/typing.ts'
import { isOn, lastOf, present } from '../lib/lists.ts'
import { amount, now_currency_price, sumCents } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { replaceText } from '../lib/page/fields.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { noteMove } from '../lib/page/moved.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { agreed, agreedAllTheSame, warn } from '../lib/page/sure.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { isTyped, removeLevelDiscount } from '../members/level.ts'
import { lineName } from '../orders/detail/order-line.ts'
import { loadOrder, orderNow } from '../orders/detail/order-now.ts'
import { returnable, type ShownOrder, shownOrder } from '../orders/detail/shown-order.ts'
import { aboutOrder } from '../orders/list/order-row.ts'
import { openPayment } from '../orders/paid.ts'
import { pos, type Row } from '../pos.ts'
import { productNames, productTitle } from '../products/names.ts'
import { itemPicture } from '../products/pictures.ts'
import { changeCart, currentCart, hasGoods, isGift, together, without } from '../sale/cart.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { type Buyer, changeSale, currentBuyer, memberId, sale } from '../sale/sale.ts'
import { couponSlots, isPersonal } from '../sale/slots.ts'
import type { Cart, SaleType } from '../sale/types.ts'
import { mayBecome, unplacedOrder } from '../sale/unplaced.ts'
import { cutsFractionsOf } from '../settings/preferences.ts'
import { atPaidPrice, paidFor } from './paid-for.ts'
import { type Returnable, returnables, returnLine, withinLeft } from './return-line.ts'

/** The order in the dialog, and its lines with the staff's choice. */
let order: ShownOrder | undefined
let rows: Returnable[] = []
/** The order whose goods are in the cart for a return. */
let running: ShownOrder | undefined

/** What was paid for the ticked goods, rounded if this till has no cents. */
const paidForTicked = (order: ShownOrder) => paidFor(order, rows, cutsFractionsOf('orders'))

const runningReturn = (): string => (currentSums().returns && sale.returnOf !== '0' ? sale.returnOf : '')

function content({ line, left }: Returnable): Html {
  const step = (by: number, name: string, label: string) =>
    html`<button class="return_step" data-step="${by}" aria-label="${label}">${icon(name)}</button>`
  return html`<button class="bare selectorder select_return_product_checkbox" role="checkbox" aria-label="${t(...productNames(line))}">${icon('check')}</button>
    <img src="${itemPicture(line.item_thumb)}" alt="">
    <div class="what">${lineName(line)}<small class="num">$${line.item_price} × ${line.item_qty} = ${now_currency_price(line.item_subtotal)}</small></div>
    <div class="stepper">
      ${step(-1, 'minus', t('減一', 'One less'))}
      <input class="form-control num return_qty" inputmode="numeric" aria-label="${t('數量', 'Quantity')}">
      ${step(1, 'plus', t('加一', 'One more'))}
      <small class="soft num">/ ${left}</small>
    </div>`
}

/** Shows the staff's choice in a line, but keeps its buttons: a tap on one first ends the typing, and must still reach it. */
function showChoice({ quantity, ticked }: Returnable, at: number): void {
  const line = el('order_product_html').children[at]!
  const box = line.querySelector('[role=checkbox]')!
  line.classList.toggle('ticked', ticked)
  for (const name of ['selectorderok', 'select_return_product_ok']) box.classList.toggle(name, ticked)
  box.setAttribute('aria-checked', String(ticked))
  replaceText(line.querySelector('input')!, String(quantity))
}

function redraw(changed: Returnable): void {
  showChoice(changed, rows.indexOf(changed))
  other_fee_text()
}

const unclear = [
  '未能確定這些商品當時減了多少，請核對收據。',
  'It is not certain how much was taken off these goods. Please check the receipt.',
] as const

/** Staff have accepted the proposed fee. It then follows what they tick, even if it is 0 in between. */
let isAccepted = false

/** Proposes a fee: the discounts that the customer got on the returned goods, or is likely to have got. */
function other_fee_text(): void {
  const percent = Number(order?.amounts.vip_offer) || 0
  const { fee, isCertain } = order ? paidForTicked(order) : { fee: 0, isCertain: true }
  const level = percent > 0 && html`${both('會員', 'Member')} ${percent}%OFF | `
  put(el('other_fee_text'), html`${level}${both('建議', 'Suggested')} ${now_currency_price(fee)}`)
  put(el('other_fee_unclear'), html`${!isCertain && both(...unclear)}`)
  show('.member_fee', percent > 0 || fee !== 0 || !isCertain)
  const { dataset } = el('other_fee_use')
  isAccepted = el('other_fee').value === dataset.other_fee && (isAccepted || !!Number(dataset.other_fee))
  if (isAccepted) replaceText(el('other_fee'), String(fee))
  dataset.other_fee = String(fee)
}

/**
 * Whether an order was sold from this warehouse, as far as its goods tell. Gifts, and goods that came back in exchange, may be
 * from another shop.
 */
function isFromHere({ lines }: ShownOrder): boolean {
  const bought = Object.values(lines).filter((line) => Number(line.item_qty) > 0 && !isOn(line.discount_product))
  return !bought.length || String(lastOf(bought)!.warehouse_id) === store.get('warehouse_id')
}

/** Opens the returns of an order. It must have been sold from this warehouse. */
function open(chosen: ShownOrder): void {
  order = chosen
  const here = isFromHere(chosen)
  isAccepted = false
  unticked = undefined
  rows = here ? returnables(chosen.lines, currentCart()) : []
  el('other_fee').value = chosen.id === runningReturn() ? sale.otherFee : '0'
  put(el('order_product_html'), html`${rows.map((row) => html`<li data-key="${row.key}">${content(row)}</li>`)}`)
  rows.forEach(showChoice)
  setText('.return_order_id', `(${store.get('store_id')}${chosen.id})`)
  show('.return_err_area', !here)
  show('#return_nothing', here && !rows.length)
  show('.return_ok_area', rows.length > 0)
  other_fee_text()
  modal.open('orderproductModal')
}

const fullPrice: Words = [
  '退換貨會按商品價錢退款，是否繼續？',
  'A return refunds the full price of the goods anyway. Continue?',
]

/**
 * Whether goods of an order may come back. A cancelled order's goods are back already. If the order is unpaid or refunded, staff
 * are asked, as a return would still pay out money.
 */
async function mayComeBack(order: ShownOrder): Promise<boolean> {
  const { id, payment, status } = order
  // Staff know already how the order stood as its return began.
  if (id === runningReturn() && payment === running?.payment && status === running.status) return true
  if (!returnable.includes(status)) {
    const zh = '此訂單已取消或關閉，商品和積分已經退回，不能再退換貨。'
    const en = 'This order is cancelled or closed. Its items and points are back already and cannot be returned again.'
    dialog.alert(t(zh, en), aboutOrder(id))
    pos.redraw_order(id)
    return false
  }
  if ('DE'.includes(payment)) {
    const zh = '此訂單的款項已退或待退。退換貨會再次按商品價錢退款，是否繼續？'
    const en = 'This order is refunded, or will be soon. A return refunds the price of the goods again. Continue?'
    return agreedAllTheSame(t(zh, en), aboutOrder(id))
  }
  const unpaid = openPayment(order, fullPrice)
  return !unpaid || agreedAllTheSame(t(...unpaid), aboutOrder(id))
}

/** After a reload, only the number of the returned order is known. Opens that order, so that staff can go on. */
function openReturned(): void {
  const id = String(unplacedOrder()?.order.return_order_id ?? sale.returnOf)
  if (id !== '0') pos.viewhistory(id)
}

/**
 * The member of the returned order leaves, even if still being looked up. The sale belongs to the earlier customer again, with
 * their level discounts and own coupons.
 */
function restoreBuyer(buyer: Buyer): void {
  pos.clean_meminfo(0, removeLevelDiscount)
  const withOwn = (
    slots: 'discounts' | 'coupons',
    isOwn: (slot: Record<string, string>, type: SaleType) => boolean,
  ) => {
    const own = Object.entries(buyer[slots]).filter(([type, slot]) => isOwn(slot, type as SaleType))
    return { ...sale[slots], ...Object.fromEntries(own) }
  }
  changeSale({
    ...buyer,
    discounts: withOwn('discounts', ({ discount_type }, type) => ['2', '3'].includes(discount_type!) && !isTyped(type)),
    coupons: withOwn('coupons', ({ user_id }, type) => isPersonal(user_id) && !couponSlots.read(type).coupon_code),
  })
  pos.show_buyer()
  pos.label_discounts()
  if (buyer.member) pos.addmyidfn(buyer.foundBy)
  else pos.update_cart()
  pos.updateAmount()
}

const idOf = (buyer?: Buyer): string => String(buyer?.member?.user_id ?? '')

/** Removes the returned goods from the cart. Staff may be asked first, also about money that would go back. */
async function leaveReturn(question?: Words): Promise<boolean> {
  const left = without(currentCart(), isReturn)
  const isAgreed = async () => (hasGoods(left) || !pos.warn_of_taken_money()) && (!question || agreed(t(...question)))
  if (!(await mayBecome(left, isAgreed))) return false
  const { returnedBy, beforeReturn: { buyer, lines = [] } = {} } = sale
  const before = idOf(buyer)
  // An order without a member leaves the sale to the one who is there.
  const since = returnedBy || before
  // Meanwhile staff may have removed the member, or chosen a third one, who stays.
  const isTheirs = [since, before].includes(memberId())
  pos.remove_return_product()
  // The earlier customer is still here if the cart has some of their lines, or if they had none yet.
  const isThere = !lines.length || lines.some((key) => key in currentCart())
  // They have left the sale if the order's member took it over, or if it ended with the last goods.
  const hasLeft = since !== before || !hasGoods(currentCart())
  if (buyer && isTheirs && isThere && hasLeft) restoreBuyer(buyer)
  return true
}

const switchQuestion: Words = [
  '你是否切換退換貨訂單,會清空之前的退換貨商品？',
  'If you switch the return and exchange order, will the previous return and exchange products be cleared?',
]

/** Begins a return of the open order, or goes on with the one in the cart. */
export async function on_return_product_click(button: HTMLElement): Promise<void> {
  const meant = () => (button.id === 'return_product' ? shownOrder() : running)
  const known = meant()
  if (!known) return openReturned()
  // Once staff have gone on to the products, the dialog would take what they scan there for returned goods.
  const [isMeant, isHere] = [still(meant), still(() => document.body.dataset.panel)]
  const chosen = await orderNow(known)
  if (!chosen || !isMeant() || !isHere()) return
  const other = runningReturn()
  if (!(await mayComeBack(chosen))) return
  if (other && other !== chosen.id && !(await leaveReturn(switchQuestion))) return
  open(chosen)
}

const rowAround = (control: Element) =>
  rows.find(({ key }) => key === control.closest<HTMLElement>('[data-key]')?.dataset.key)

/** Whether a line was ticked when staff touched its checkbox: a quantity that they had just typed ticks it before the click. */
let wasTicked = false

export function on_select_return_product_checkbox_click(box: HTMLElement, event?: Event): void {
  const chosen = rowAround(box)
  if (!chosen) return
  chosen.ticked = !((event as UIEvent)?.detail ? wasTicked : chosen.ticked)
  if (chosen.ticked) chosen.quantity ||= chosen.left
  redraw(chosen)
}

/** Sets how many pieces are returned, and ticks the line. With none, or with an emptied number, it isn't returned. */
function setQuantity(control: Element, quantity: unknown): void {
  const chosen = rowAround(control)
  if (!chosen) return
  chosen.ticked = Number(quantity) >= 1
  chosen.quantity = chosen.ticked ? withinLeft(quantity, chosen.left) : 0
  redraw(chosen)
}

function stepQuantity(button: HTMLElement): void {
  const { quantity } = rowAround(button)!
  setQuantity(button, Math.max(Math.min(1, quantity), quantity + Number(button.dataset.step)))
}

/** Scrolls to a line. A tap meant for what lay there before is dropped. */
function bringUp(row: Returnable): void {
  const dialog = el('orderproductModal')
  const before = dialog.scrollTop
  el('order_product_html').children[rows.indexOf(row)]!.scrollIntoView({ block: 'nearest' })
  if (dialog.scrollTop !== before) noteMove('#order_product_html')
}

/** Options and price tell lines of the same product apart. */
const distinct = ({ line }: Returnable): Html =>
  html`<br>${productTitle({ ...line, sub_name: line.item_subname })} ${present(line.super_option_text) && line.super_option_text} $${line.item_price}`

/**
 * Ticks one piece more of the goods with a scanned barcode. It must not be sold behind the dialog: the customer would
 * pay for it out of the refund. One product may stand on several lines, with other options or at another price.
 */
export function tick_returned(code: string): void {
  const same = rows.filter(({ line }) => [line.sub_barcode, line.sub_sku].includes(code))
  if (same.length > 1) {
    for (const row of [...same].reverse()) bringUp(row)
    const [zh, en] = [
      '這些商品的條碼相同，請勾選退回的一件：',
      'These have the same code. Tick the one that came back:',
    ]
    toast.info(html`${t(zh, en)}${same.map(distinct)}`, 8000)
    return
  }
  // If staff are typing this line's quantity, the scanned piece is added to it.
  if (same.includes(rowAround(document.activeElement!)!)) endText()
  const chosen = same.find(({ ticked, quantity, left }) => !ticked || quantity < left)
  if (!chosen) {
    const zh = `此訂單沒有更多可退換的 ${code}`
    toast.error(t(zh, `This order has no more items to return with the code ${code}`), 4000)
    return
  }
  chosen.quantity = chosen.ticked ? chosen.quantity + 1 : 1
  chosen.ticked = true
  redraw(chosen)
  bringUp(chosen)
}

const isReturn = (_: unknown, key: string) => key.includes('B-')

/** Asks staff if the goods count other than what was paid for them, or if only the receipt can tell that. */
async function mayRefund(refund: number, { paid, isCertain }: ReturnType<typeof paidFor>): Promise<boolean> {
  if (isCertain && refund === paid) return true
  const [back, price] = [`$${Math.abs(refund).toFixed(2)}`, `$${paid.toFixed(2)}`]
  const [zh, en] = isCertain
    ? [`顧客為這些商品付了 ${price}`, `The customer paid ${price} for these goods`]
    : [`${unclear[0]}顧客可能付了 ${price}`, `${unclear[1]} The customer probably paid ${price}`]
  // The fee may be higher than the prices.
  const [change, changeEn] = refund < 0 ? ['增加', 'up'] : ['減少', 'down']
  const question = t(
    `${zh}，退換貨會令總額${change} ${back}。繼續？`,
    `${en}, and their return brings the total ${changeEn} by ${back}. Continue?`,
  )
  return agreedAllTheSame(question, aboutOrder(order?.id))
}

/** The customer whose sale ended as staff unticked all returned goods. If they tick some before the dialog closes, it goes on. */
let unticked: Buyer | undefined

/** Staff have ticked nothing. If a return is in the cart, its goods leave. The dialog stays open, so that staff can tick others. */
async function removeReturned(): Promise<void> {
  if (!runningReturn()) {
    toast.error(t('請選擇要退換的商品', 'Tick the items to return'), 3000)
    return
  }
  const buyer = currentBuyer()
  if (!(await leaveReturn())) return
  if (!hasGoods(currentCart())) unticked = buyer
  toast.success(t('購物車內的退換商品已移除', 'The returned items were removed from the cart'), 3000)
}

/** Gives the sale back to its customer, whose goods were all unticked. */
function resumeSale(): void {
  if (unticked && !hasGoods(currentCart()) && ['', idOf(unticked)].includes(memberId())) {
    changeSale(unticked)
    pos.show_buyer()
    pos.label_discounts()
  }
  unticked = undefined
}

/**
 * Puts the ticked goods into the cart as a return, in place of those of before. Goods that are sold in exchange can be added
 * before or after.
 */
export async function return_product_add(): Promise<void> {
  const chosen = rows.filter(({ ticked }) => ticked)
  const otherFee = el('other_fee').value.trim() || '0'
  if (!order || !chosen.length) return removeReturned()
  const { id, member } = order
  if (!Number.isFinite(Number(otherFee))) {
    toast.error(t('其它費用必須是數字', 'The other fees must be a number'), 3000)
    correct(el('other_fee'))
    return
  }
  // Some older sales screens have no field for the fee, so the lines need the prices that were really paid.
  const priced = el('other_fee').isConnected ? chosen : atPaidPrice(order, chosen)
  const returned = Object.fromEntries(priced.map((one) => [one.key, returnLine(one, member)]))
  const due = sumCents([...Object.values(returned).map(({ item_subtotal }) => item_subtotal), otherFee])
  const refund = -amount(rounded(due, cutsFractionsOf('orders')))
  const isSame = still(() => JSON.stringify(rows))
  if (!(await mayRefund(refund, paidForTicked(order)))) return
  // Goods that were scanned during the question change the refund.
  if (!isSame()) return return_product_add()
  const withReturns = (cart: Cart): Cart => ({ ...without(cart, isReturn), ...returned })
  if (!(await mayBecome(withReturns(currentCart())))) return
  pos.forget_change()
  // If the cart has neither goods nor a member, the member who returns the goods also buys what is scanned next.
  const lines = Object.keys(without(currentCart(), (line, key) => isGift(line) || isReturn(line, key)))
  const isSomebodys = !!memberId() || lines.length > 0
  // Later, the member may be here only because of the order.
  const isEarlier = !runningReturn() || memberId() !== member
  if (isSomebodys && isEarlier && !sale.beforeReturn) changeSale({ beforeReturn: { buyer: currentBuyer(), lines } })
  resumeSale()
  running = order
  together(() => {
    changeSale({ returnOf: id, returnedBy: member, otherFee })
    changeCart(withReturns)
  })
  if (member) pos.addmyidfn(member)
  modal.close('orderproductModal')
  panels.toCart()
  pos.update_cart()
}

/** Whether the return in the cart is still possible: another till may have refunded the goods meanwhile. */
export async function check_return(): Promise<boolean> {
  const id = runningReturn()
  if (!id || unplacedOrder()) return true
  const now = await loadOrder(id)
  if (!now || !(await mayComeBack(now))) return false
  const left = returnables(now.lines, {})
  const isLeft = ([key, { item_qty }]: [string, Cart[string]]) =>
    item_qty >= 0 || left.some((row) => row.key === key && row.left >= -item_qty)
  if (Object.entries(currentCart()).every(isLeft)) return true
  warn(
    '部分商品剛在另一部收銀機退回，請重新選擇。',
    'Some of these items were just returned at another till. Please choose again.',
  )
  open(now)
  return false
}

export const on_cancel_return_product_click = (): Promise<boolean> =>
  leaveReturn(['是否要退出退換貨模式？', 'Do you want to exit return/exchange mode?'])

const useSuggestion = ({ dataset }: HTMLElement) => {
  el('other_fee').value = dataset.other_fee ?? '0'
}

export const returnsRows: Row[] = [
  ['click', '.return_product', on_return_product_click],
  ['click', '.select_return_product_checkbox', on_select_return_product_checkbox_click],
  ['pointerdown', '.select_return_product_checkbox', (box) => (wasTicked = !!rowAround(box)?.ticked)],
  ['change', '.return_qty', (field) => setQuantity(field, field.value)],
  ['click', '.return_step', stepQuantity],
  ['click', '#other_fee_use', useSuggestion],
  ['click', '#return_product_btn', return_product_add],
  ['click', '.cancel_return_product', on_cancel_return_product_click],
]
