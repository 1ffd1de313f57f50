/*
 * Shows how an order was paid, and lets staff change the method, refund the order or set another
 * payment date. For methods and refunds, a button names an entry of `actions`; `change` loads the
 * order again, asks staff, and sends that entry's fields with `act`. These runs go through `alone`
 * under one key, 'payment'. The date change takes a shorter path of its own, without loading the
 * order again.
 */
import { ownDrawer } from '../../backoffice/drawer.ts'
import { english } from '../../checkout/method-names.ts'
import { amount, cents, now_currency_price } from '../../lib/money.ts'
import { alone } from '../../lib/one-at-a-time.ts'
import { fromService, reasonFromService } from '../../lib/page/foreign.ts'
import { html, put } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { all, el } from '../../lib/page/page.ts'
import { agreed, agreedAllTheSame } from '../../lib/page/sure.ts'
import { both, option, t, type Words } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import type { Fields } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { pos, type Row } from '../../pos.ts'
import { isSharedWithOthers } from '../../returns/paid-for.ts'
import { sale } from '../../sale/sale.ts'
import { shopNames } from '../../settings/shops.ts'
import { act, actor } from '../action.ts'
import { aboutOrder } from '../list/order-row.ts'
import type { OrderDetail } from '../order.ts'
import { hasReturns } from '../order.ts'
import { openPayment } from '../paid.ts'
import { unchanged } from './order-now.ts'
import { type ShownOrder, shownOrder } from './shown-order.ts'

/**
 * What differs between the commands that `change` carries out. `asks` and `fields` get the same
 * value of `#updatepayway`, though an entry may ignore it, as the voucher refund does.
 */
interface PaymentAction {
  asks: (method: string) => Words
  fields: (method: string) => Fields
  says: Words
  /**
   * Runs in the callback given to `act`, after the success message.
   */
  next?: () => void
  /** The whole order is paid back. */
  refunds?: true
}

const changed: Words = ['成功! 支付方式已成功更改!', 'Success! Payment method has been changed successfully!']
const asksToChange = (method: string): Words => [
  `你是否要更支付方式為${method}？`,
  `Change the payment method to ${english(method)}?`,
]
const settledBefore: Words = [
  '注意：這會退回整張訂單的金額，但部分商品之前已退換，當時已結清。請取消，並以其他方式只退其餘款項，例如「退換貨」。',
  'Note: this refunds the whole order, but some of its items were returned before, and settled then. Cancel, and refund only the rest in another way, such as “Return or exchange”.',
]
const settledNext: Words = [
  '注意：購物車內正在退換此訂單的商品，結帳時會再次退款。',
  'Note: some items of this order are being returned in the cart. Placing that order refunds them again.',
]
const paidTogether: Words = [
  '注意：此訂單與其他訂單一同付款，折扣只記在其中一張，顧客付的可能不是此金額。請核對收據；如不相符，請改用「退換貨」退款。',
  'Note: this order was paid together with others, and only one of them has the discounts. The customer may have paid another amount: check the receipt. If it differs, refund with “Return or exchange” instead.',
]
const notPaid: Words = ['請核對顧客已付多少。', 'Check how much the customer has paid.']
/** Warnings before a refund, if the customer may have paid less, or got money back with a return. */
const notesOn = (order: ShownOrder): Words[] =>
  [
    openPayment(order, notPaid),
    isSharedWithOthers(order) && paidTogether,
    hasReturns(order.lines) && settledBefore,
    sale.returnOf === order.id && settledNext,
  ].filter((note) => !!note)
/**
 * A function rather than a fixed object, so that the staff member's details are read when the
 * request is built, not when the module loads.
 */
const newMethod = (updatepayway: string): Fields => ({ updatepayway, ...actor(), my_id: store.get('my_id') })

/** The actions on an order's payment, by their commands. */
const actions = {
  refundpayway: {
    asks: (method) => [`你是否要使用${method}方式進行退款嗎？`, `Refund by ${english(method)}?`],
    // Called only once staff have agreed. `drawer_id` is read from the page then, which relies on
    // `change` having awaited `ownDrawer` first. Without a list of shops, the name is sent empty.
    fields: (updatepayway) => ({
      updatepayway,
      ...actor(),
      shop_name: shopNames()?.[0] ?? '',
      drawer_id: el('drawer_id').value,
      staffmail: store.get('my_email'),
      shop_id: store.get('shop_id'),
      my_id: store.get('my_id'),
    }),
    says: changed,
    refunds: true,
  },
  chgpayway: { asks: asksToChange, fields: newMethod, says: changed },
  /** The customer pays at the counter, so the drawer opens. */
  chgpayway2: { asks: asksToChange, fields: newMethod, says: changed, next: () => pos.open_drawer() },
  refund_voucher: {
    asks: () => ['你是否要以購物金全額退款？', 'Refund the full amount to the member’s voucher?'],
    fields: () => ({
      my_id: store.get('my_id'),
      shop_id: store.get('shop_id'),
      shop_name: shopNames()?.[0] ?? '',
      staffmail: store.get('my_email'),
      ...actor(),
      sms_status: el('sms_status').value,
      email_status: el('email_status').value,
    }),
    says: ['以購物金形式全額退款成功!', 'The full amount was refunded to the member’s voucher!'],
    // The dialog closes only here, so if staff decline the question, this code leaves it open with
    // its choices.
    next: () => modal.close('refundvoucherModal'),
    refunds: true,
  },
} satisfies Record<string, PaymentAction>

/**
 * Shows the payment of an order. The service sends the methods and buttons only in Chinese, so their texts are
 * translated.
 */
export function drawPayment({ pay_way_text, payhtml }: OrderDetail): void {
  const paidBy = String(pay_way_text ?? '')
  // A text with `<` or `&` is taken as markup and goes through `fromService` whole. Plain text,
  // such as 現金, is shown with its English name instead.
  put(el('pay_way_text'), /[<&]/.test(paidBy) ? fromService(paidBy) : both(paidBy, english(paidBy)))
  put(el('payhtml'), fromService(payhtml))
  // The options are read back from the page, so this has to follow the drawing of `payhtml`. Only
  // their labels are redrawn: value and selection stay, because `change` sends the value to the
  // service.
  const methods = all<HTMLOptionElement>('#updatepayway option')
  const options = methods.map(({ value, text, selected }) => option(value, text, english(text), selected))
  put(el('updatepayway'), html`${options}`)
  el('updatepayway').setAttribute('aria-label', t('支付方式', 'Payment method'))
}

async function change(todo: keyof typeof actions): Promise<void> {
  // Taken before the first wait. If staff open another order meanwhile, `unchanged` sees that this
  // one is no longer on the screen and gives undefined, so nothing is sent.
  const shown = shownOrder()
  // `satisfies` keeps the exact type of each entry, and some lack `next` or `refunds`. The
  // annotation makes both readable as optional.
  const { asks, fields, says, next, refunds }: PaymentAction = actions[todo]
  // A refund is counted in a drawer, so the list of drawers has to be there.
  if (refunds) await ownDrawer()
  const order = shown && (await unchanged(shown))
  if (!order) return
  // Read once, before the question, so the method that staff agree to is the one that is sent,
  // even if the selection changes meanwhile.
  const method = el('updatepayway').value
  const notes = refunds ? notesOn(order) : []
  // What was paid is the total less what is still due, worked out in cents to avoid rounding
  // errors: 500 with 120 due shows 380. The amount serves only the question.
  const paid = amount(cents(order.amounts.total_price) - cents(order.due))
  const refund = html`<p class="money-back num">${now_currency_price(paid)}</p>
    ${notes.map((note) => html`<p>${t(...note)}</p>`)}`
  // Any note calls for the stronger confirmation. Changes of method have no notes, so they always
  // get the plain one.
  const ask = notes.length ? agreedAllTheSame : agreed
  if (!(await ask(html`<p>${t(...asks(method))}</p>${refunds && refund}`, aboutOrder(order.id)))) return
  // The cart may still show the last customer's change, and staff could hand it out again.
  pos.forget_change()
  // The key in `actions` is also the command sent to the service, so renaming a key changes the
  // request.
  await act(todo, { order_id: order.id, ...fields(method) }, () => {
    toast.success(t(...says), 1000)
    next?.()
  })
}

/** Changes the payment method of the order on the screen, or refunds it. */
export const change_payment = (todo: keyof typeof actions): Promise<void> => alone(() => change(todo), 'payment')

export async function on_chgpayday_click(): Promise<void> {
  const order = shownOrder()
  const paydate = el('paydate').value
  if (!paydate) return toast.error(t('請選擇到賬日', 'Please choose the arrival date'), 3000)
  const [zh, en] = [
    `你是否要更改支付完成日為${paydate}？`,
    `Do you want to change the payment completion date to ${paydate} ?`,
  ]
  // Without an order, the question isn't even asked. The order was taken before the wait, so the
  // date goes to the one named in the question, whatever is on the screen by then.
  if (!order || !(await agreed(t(zh, en), aboutOrder(order.id)))) return
  await act(
    'chgpayday',
    { order_id: order.id, paydate },
    () => toast.success(t('已成功更改日期', 'Date changed successfully'), 1000),
    ({ reason = '' }) => toast.error(reasonFromService(reason), 3000),
  )
}

/**
 * The voucher refund takes two clicks: `#refund_voucher_modal` only opens the dialog, and
 * `#refund_voucher` starts the refund.
 */
export const paymentRows: Row[] = [
  ['click', '#chgpayday', on_chgpayday_click],
  ['click', '#refundpayment', () => change_payment('refundpayway')],
  ['click', '#chgpayment', () => change_payment('chgpayway')],
  ['click', '#chgpayment2', () => change_payment('chgpayway2')],
  ['click', '#refund_voucher_modal', () => modal.open('refundvoucherModal')],
  ['click', '#refund_voucher', () => change_payment('refund_voucher')],
]
