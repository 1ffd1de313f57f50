import { mayPayAgain, refundsCredit } from '../charges/charge-notices.ts'
import { countedPayments, isOfGivenUp, isOnlyOnTerminal, mayBeReturned } from '../charges/ledger.ts'
import { beginTyping } from '../input/keyboard-mode.ts'
import { lastOf } from '../lib/lists.ts'
import { amount, cents, now_currency_price, plainAmount, sumAmounts } from '../lib/money.ts'
import { isCovered } from '../lib/page/covers.ts'
import { replaceText } from '../lib/page/fields.ts'
import { type Html, html, icon, lines, put, putChanged } from '../lib/page/html.ts'
import { all, el, markChosen, reveal, show } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { productName } from '../products/names.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { isMoreAgreed } from '../sale/code.ts'
import { lacksPoints, paidWithPoints, tooFewPoints } from '../sale/points.ts'
import { thisSale } from '../sale/reset.ts'
import { changeSale, memberId, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { couponSlots, isPersonal, saleTypes } from '../sale/slots.ts'
import type { UnplacedOrder } from '../sale/types.ts'
import { unplacedOrder } from '../sale/unplaced.ts'
import { cutsFractionsOf } from '../settings/preferences.ts'
import { sumPayments } from '../terminal/replies.ts'
import { paymentName } from '../terminal/results.ts'
import type { Change } from './change-due.ts'
import { english } from './method-names.ts'
import { goodsIn } from './order.ts'
import * as pay from './payment.ts'
import { rounded } from './totals.ts'

/** A payment that was taken already. A tap on it begins its refund. */
const chip = (kind: string, id: string, number: string, paid: string, type = ''): Html =>
  html`<button class="chip ${kind}" id="${id}${number}" data-id="${number}" data-payment_type="${type}">
    ${type ? paymentName(type, number) : [both('現金券 ', 'Voucher '), number]} <b class="num">${now_currency_price(paid)}</b>${icon('close')}
  </button>`

function showTaken(): void {
  const credits = Object.entries(store.get('voucher_array'))
  const terminals = Object.entries(store.get('use_macaupass_ecr_payment_array'))
  put(el('voucher_order_no_text'), html`${credits.map(([no, paid]) => chip('voucher_list', 'vc', no, paid))}`)
  const ofType = ([type, list]: [string, Record<string, string>]) =>
    Object.entries(list).map(([no, paid]) => chip('use_macaupass_ecr_list', 'mpecr', no, paid, type))
  put(el('usemacaupassecr_order_no_text'), html`${terminals.map(ofType)}`)
}

/**
 * The amount that was typed. Empty if it is exactly what is due: the total may still change, and the customer then pays
 * the new one.
 */
function received(): string {
  const typed = el('payamtinput').value
  return cents(typed) === cents(pay.open(sale.payment)) ? '' : typed
}

/** Shows the ways to pay that fit the typed amount: more than is due can only be cash with change. */
function offerMethods(): void {
  const more = pay.overpays(sale.payment, received())
  const methods = el('cart_payment_option')
  methods.classList.toggle('change-only', more)
  for (const withChange of all('div.cashbtn', methods)) reveal(withChange, more)
  const picked = lastOf(Object.keys(sale.payment.given))
  let cost = '0'
  for (const method of all('.paylist', methods)) {
    const selected = method.getAttribute('datatext') === picked
    markChosen(method, selected)
    if (selected) cost = method.dataset.payment_cost || '0'
  }
  el('payment_cost').value = cost
  const preset = received() || 'all'
  for (const one of all('.moplist', el('checkout'))) markChosen(one, one.getAttribute('moptext') === preset)
}

/** Whether the cart has goods for members, but no member. */
const lacksMember = (): boolean =>
  !memberId() && Object.values(currentCart()).some((line) => line.item_qty > 0 && paidWithPoints(line))

/**
 * Whether the cart has a member's coupon, but not that member. The service would refuse the order, an offline one at its upload.
 */
const lacksOwner = (): boolean =>
  saleTypes
    .map(couponSlots.read)
    .some(({ coupon_status, user_id }) => coupon_status === '1' && isPersonal(user_id) && user_id !== memberId())

/** Tells staff if the goods need a member or more points. The service would refuse the order, however it is paid. */
function lacksBuyer(): Words | undefined {
  if (lacksMember()) return ['請先加入以積分換購的會員', 'Add the member who pays with points first']
  if (lacksPoints()) return tooFewPoints
  if (lacksOwner()) return ['請先加入優惠券所屬的會員', 'Add the member who owns the coupon first']
  return undefined
}

/** The amount by which credit has overpaid, on a screen that can't refund it. Other payments are refunded first. */
export const keptTooMuch = (): number =>
  pay.isOvertaken(sale.payment) && !pay.hasGivenByHand(sale.payment) && !currentSums().returns && !refundsCredit()
    ? -pay.due(sale.payment)
    : 0

/** Staff pay back themselves what they took themselves. The ✕ of any other payment is its refund. */
const refundFirst = (): Words =>
  pay.hasGivenByHand(sale.payment)
    ? ['請先全數退回自行收取的款項，再按其 ✕', 'First pay back all that you took yourself, then tap its ✕']
    : [
        '請按付款單號旁的 ✕，並按該處所示全數退回',
        'Tap the ✕ beside the payment’s number, and refund all of it as it says there',
      ]

/** Whether the customer gets money back for returned goods, and has also paid for new ones that were removed since. */
const hasBothToRefund = (): boolean =>
  pay.due(sale.payment) < 0 && currentSums().returns && pay.hasGivenByHand(sale.payment)

/** What has to be done before the order can be placed; undefined if it is ready. */
export function missing(): Html | undefined {
  if (!hasGoods(currentCart())) return both('未有商品', 'No products')
  if (mayBeReturned()) return both('請先確認退款結果', 'Answer the notice about the refund first')
  if (unplacedOrder()) return undefined
  // Staff gave up this payment's order. If it was placed after all, the payment must not be refunded, only removed here.
  if (countedPayments().some(isOfGivenUp))
    return both('請先撤銷上一張單的付款', 'Remove the last order’s payment first')
  if (isOnlyOnTerminal()) return both('請先將終端機已收的款項計入付款', 'Count the terminal payment first')
  const buyer = lacksBuyer()
  if (buyer) return both(...buyer)
  if (pay.isPaid(sale.payment)) return undefined
  // The customer has paid too much. Staff pick a method for a refund only if goods are returned.
  if (pay.due(sale.payment) < 0 && !currentSums().returns)
    return isMoreAgreed() || keptTooMuch() ? undefined : both(...refundFirst())
  if (hasBothToRefund()) return both(...refundFirst())
  return both('請選擇支付方式', 'Please select payment method')
}

/** The payment as a text for the customer display. */
export const paymentInWords = (): string => pay.paymentText(sale.payment)

/** The goods of each order that isn't placed yet. Where an answer is missing, staff may find the order in the history. */
const ordersIn = ({ order, cart, notPlaced, refused = {} }: UnplacedOrder): Html[] =>
  pos.order_requests(order, cart).map(({ lines }) => {
    const goods = Object.values(lines).map((line) => html`<li>${productName(line)} × ${line.item_qty}</li>`)
    const found = both('已在訂單履歷找到此訂單', 'The order is in the history')
    const mayBeThere = !notPlaced && !(goodsIn(lines) in refused) && hasGoods(lines)
    return html`<div>
      <ul>${goods}</ul>
      ${mayBeThere && html`<button class="order_is_there" data-goods="${goodsIn(lines)}">${found}</button>`}
    </div>`
  })

/** The ways to pay may still be scrolled from the last sale, and so may the notice of an unplaced order. */
function scrollToTop(): void {
  for (const part of all('#checkout > .content, #checkout > .notice')) part.scrollTop = 0
}

function draw(): void {
  const { payment } = sale
  const paidWith = pay
    .handedOver(payment)
    .map(
      ([way, amount], i) =>
        html`${i > 0 && ' · '}<span>${both(way, english(way))} ${now_currency_price(amount)}</span>`,
    )
  putChanged(el('setpayment'), html`${paidWith}`)
  putChanged(el('checkoutprice'), plainAmount(payment.total))
  const due = pay.due(payment)
  // Before anything is paid, only the total is shown.
  const rest = Object.keys(payment.given).length ? due : 0
  const back = Math.max(-due, refund())
  const change = pay.changeOf(payment)
  const amounts = { still_due: rest, to_refund: back, returnmoney: change }
  for (const [id, amount] of Object.entries(amounts)) {
    putChanged(el(id), now_currency_price(amount))
    reveal(el(id).closest('p'), amount > 0)
  }
  // The total is the largest figure until the rest or the change takes its place.
  const isNext = !rest && !back && !change
  el('checkoutprice').closest('p')?.classList.toggle('said', !isNext)
  reveal(el('checkoutprice').closest('p'), Number(payment.total) >= 0)
  // Amounts of $100,000 and more need smaller figures.
  el('checkout').classList.toggle('large-sums', Math.max(Number(payment.total), back, change) >= 100_000)
  const lacking = missing()
  putChanged(el('paylist_select'), lacking ?? html``)
  show('#paylist_select', !!lacking)
  show('#gogocheckoutbtn', !lacking)
  show('#gogocheckoutbtn_offline', !lacking)
  const refused = unplacedOrder()
  el('checkout').classList.toggle('paid-before', !!refused)
  el('checkout').classList.toggle('paid-back', back > 0)
  const before = el('refused_reason').textContent
  putChanged(el('refused_reason'), lines(refused?.reason ?? ''))
  if (el('refused_reason').textContent !== before) scrollToTop()
  putChanged(el('refused_goods'), html`${refused && ordersIn(refused)}`)
  showTaken()
  offerMethods()
}

/** The refund for returned goods, once staff have picked its method. It isn't paid out yet. */
const refund = (): number => -sumAmounts(Object.values(pay.paidBack(sale.payment)))

/** The cash that was received, and the money that the customer gets back. */
export function cashGiven(): Change {
  const { payment } = sale
  if (refund() > 0) return { received: 0, change: refund(), refundedBy: Object.keys(pay.paidBack(payment)) }
  if (isMoreAgreed() && pay.due(payment) < 0 && !keptTooMuch())
    return { received: sumAmounts(Object.values(payment.given)), change: -pay.due(payment), refundedBy: [] }
  return { received: pay.cashIn(payment), change: pay.changeOf(payment) }
}

/** The payment as this page has shown it. After a reload it has shown none, and the field for the amount is empty. */
let shown: pay.Payment | undefined

function keep(payment: pay.Payment): void {
  shown = payment
  changeSale({ payment })
  store.set('pay_array', pay.counted(payment))
}

/** What the page itself has put into the field for the amount. */
let proposed = ''
/** How often staff have typed or tapped another amount. */
let typings = 0

/**
 * Fills the field for the amount with the received cash, or with the rest that another method has to pay. What staff have typed
 * stays there until it is used.
 */
function propose(payment: pay.Payment, isUsed: boolean): void {
  const field = el('payamtinput')
  if (!isUsed && ![proposed, ''].includes(field.value)) return
  const due = pay.due(payment)
  const left = Object.keys(payment.given).length && due > 0 ? pay.shortText(due) : ''
  proposed = pay.changeOf(payment) ? String(pay.cashIn(payment)) : left
  replaceText(field, proposed)
}

/** Keeps a changed payment. `isUsed`: it contains the typed amount, so the field is free for the next one. */
function accept(payment: pay.Payment, isUsed = true): void {
  keep(payment)
  propose(payment, isUsed)
  pos.mirror_cart()
}

/** The control with the focus. Staff may type elsewhere while an answer is awaited: then the focus stays there. */
const focused = () => document.activeElement

/** Once nothing is left to pay, the amount field loses the focus: the next scanned barcode would replace the received cash. */
function leaveCounted(): void {
  const field = el('payamtinput')
  const isUntouched = focused() === field && field.value === proposed
  if (isUntouched && stillDue() <= 0 && pay.hasGivenByHand(sale.payment)) el('checkout').focus()
}

/**
 * What the sold goods cost, in cents, without the refund for returned ones. That refund is rounded as if the goods were returned
 * alone.
 */
function costOfGoods(): number {
  const { sold, net } = currentSums()
  const back = cents(net.subtotal) - cents(sold.subtotal) + cents(sale.totals?.otherFee)
  return Math.max(0, cents(sale.totals?.grand) - rounded(back, cutsFractionsOf('orders')))
}

/** What the terminal has taken. Nobody can refund a coupon, so it pays no more than the goods cost. */
function paidAtTerminal(): number {
  const payments = store.get('use_macaupass_ecr_payment_array')
  const { simplepay_coupon = {} } = payments
  const unused = Math.max(0, cents(sumPayments({ simplepay_coupon })) - costOfGoods())
  return amount(cents(sumPayments(payments)) - unused)
}

/** Updates the payment to the new total and to the money that was taken, and shows it. */
export function show_payment(): void {
  // While an order is on its way, staff still read the change here. What they scan now is for the next customer.
  if (unplacedOrder() && document.body.matches('.submitting')) return
  const money = {
    [pay.credit]: sumAmounts(Object.values(store.get('voucher_array'))),
    [pay.terminal]: paidAtTerminal(),
  }
  const next = pay.fold(sale.payment, sale.totals?.grand ?? '', money)
  if (JSON.stringify(next) !== JSON.stringify(shown)) accept(next, false)
  draw()
  leaveCounted()
}

/** Once a part is paid, the amount field gets the focus: staff may type how much the next method pays. */
function goOn(event?: Event): void {
  if (stillDue() > 0 && el('payamtinput').value && !isCovered()) beginTyping('payamtinput', event)
}

/** Shows the amounts in grey while they may still change. */
export const dim_unsettled_amounts = (): void =>
  saleWork.watch((isUnderWay) => el('checkout').classList.toggle('settling', isUnderWay))

/** Updates the checkout as it opens, and after a payment was taken or refunded elsewhere. */
export async function gocheckoutbtn(_?: HTMLElement, event?: Event): Promise<void> {
  scrollToTop()
  const isHere = still(focused)
  await saleWork.done()
  pos.show_payment()
  if (isHere()) {
    if (!el('checkout').contains(focused())) el('checkout').focus()
    goOn(event)
  }
  pos.check_macaupass_login()
}

/** The most that the next method may pay. Once nothing is left to pay, it can still replace the method that was picked last. */
export const amount_due = (): number => pay.open(sale.payment)

/**
 * The amount that staff have typed for the next method; 0 if it pays the whole rest. It is also 0 if there is change, when the
 * field holds the received cash.
 */
export function typedPart(): number {
  const typed = Number.parseFloat(el('payamtinput').value)
  return typed < pos.amount_due() && !pay.changeOf(sale.payment) ? typed : 0
}

export const stillDue = (): number => pay.due(sale.payment)

const nothingDue: Words = ['沒有需要支付的金額', 'Nothing is left to pay']

/** Whether credit or the terminal may take money now. If not, staff are told why. */
export function mayTakeMoney(isDue: boolean): boolean {
  const lacking = lacksBuyer() ?? (isDue ? undefined : nothingDue)
  if (lacking) toast.error(t(...lacking), 3000)
  return !lacking
}

/** Uses a newly typed amount. If the method that was picked last can't pay that much, staff have to pick again. */
function receive(): void {
  const next = pay.retyped(sale.payment, el('payamtinput').value)
  if (next !== sale.payment) {
    // The new amount counts as typed, even if the page had proposed the same.
    proposed = ''
    keep(next)
    pos.updateAmount()
  }
  offerMethods()
}

function on_payamtinput_change(field: HTMLInputElement, event: Event): void {
  if ((event as InputEvent).isComposing) return
  // The field also sends `change` when staff leave it.
  if (event.type === 'input') typings++
  const amount = pay.amountText(field.value)
  if (amount !== field.value) field.value = amount
  receive()
}

/** The amount in the field is selected, so a letter would replace it. */
function keepLettersOut(_: HTMLElement, event: Event): void {
  if (/^\p{L}+$/u.test((event as InputEvent).data ?? '')) event.preventDefault()
}

function on_payamtinput_click(field: HTMLInputElement): void {
  field.value = ''
  offerMethods()
}

function on_moplist_click(preset: HTMLElement): void {
  typings++
  const amount = preset.getAttribute('moptext')!
  el('payamtinput').value = amount === 'all' ? '' : amount
  receive()
}

/** Pays an amount by one method, or the whole rest if `paid` is empty. `isInField`: staff haven't typed a newer amount. */
export function payWith(method: string, paid: string, isInField = true): void {
  const { exceeded, ...next } = pay.pick(sale.payment, method, paid)
  toast.clearErrors()
  if (exceeded) toast.error(t('金額超過總數', 'Amount exceeds total '), 1000)
  accept(next, isInField)
  pos.updateAmount()
  if (!isInField) receive()
}

/**
 * Removes a method that staff have picked, but the customer hasn't paid with: credit or the terminal has paid instead, or its
 * answer is still missing.
 */
export function dropPickedMethod(): void {
  accept(pay.onlyReceived(sale.payment))
  pos.show_payment()
}

/** The last method that was tapped for this sale, and when. */
let last: { method: HTMLElement; at: number } | undefined

export async function on_clickpaylist_click(method: HTMLElement, event: Event): Promise<void> {
  const { timeStamp: at, detail } = event as UIEvent
  const isAgain = detail > 0 && last?.method === method && at - last.at < 400
  last = { method, at }
  // The second tap of a double tap would pay the whole rest with this method. Tablets don't report double taps.
  if (isAgain) return
  const [isOpen, isHere] = [still(thisSale), still(focused)]
  // While this payment waits, staff may type the next amount, even the same one.
  const [paid, isInField] = [received(), still(() => typings)]
  await saleWork.settled()
  if (!isOpen()) return
  if (pay.isOvertaken(sale.payment) && !currentSums().returns) {
    toast.error(t('已超出訂單金額', 'Order amount exceeded '), 1000)
    return
  }
  // What was paid for removed goods is refunded first, and the returned goods after that.
  if (hasBothToRefund()) return toast.error(t(...refundFirst()), 3000)
  // Here credit or the terminal has paid everything. If the goods cost nothing, a coupon redeemed at the terminal pays nothing,
  // and staff still have to pick a method.
  if (!pay.open(sale.payment) && countedPayments().length && Object.keys(sale.payment.given).length) {
    accept(sale.payment)
    return toast.error(t(...nothingDue), 1000)
  }
  if (!(await mayPayAgain(paid))) return
  payWith(method.getAttribute('datatext')!, paid, isInField())
  if (!isHere()) return
  if (missing()) goOn(event)
  else el(isOffline() ? 'gogocheckoutbtn_offline' : 'gogocheckoutbtn').focus()
}

/** Removes the picked methods. What credit or the terminal has paid stays until it is refunded. */
export function reset_payment(): void {
  last = undefined
  accept(pay.reset(sale.payment))
}

function on_setpayment_click(): void {
  pos.reset_payment()
  pos.gocheckoutbtn()
}

/** When staff leave the checkout, forgets an amount that they typed before there was anything to pay. */
function forgetEarlyAmount(): void {
  const field = el('payamtinput')
  if (field.value && !field.offsetParent && !cents(shown?.total)) field.value = ''
}

export const checkoutRows: Row[] = [
  ['opened', 'body', forgetEarlyAmount],
  ['closed', '#voucher_payModal, #macaupass_ecr_payModal', () => goOn()],
  ['closed', 'dialog', leaveCounted],
  ['click', '#gocheckout', op.gocheckoutbtn],
  ['click', '#payamtinput', on_payamtinput_click],
  ['beforeinput', '#payamtinput', keepLettersOut],
  ['input change', '#payamtinput', on_payamtinput_change],
  ['click', '.moplist', on_moplist_click],
  ['click', '.clickpaylist', on_clickpaylist_click],
  ['click', '#setpayment', on_setpayment_click],
]
