import { alone, inTurn } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { agreed, agreedAllTheSame } from '../lib/page/sure.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { runBatch, tellAccount } from '../lib/service/batch.ts'
import { waiting } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { type Options, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { isSharedWithOthers } from '../returns/paid-for.ts'
import { sale } from '../sale/sale.ts'
import { actor } from './action.ts'
import { unchanged } from './detail/order-now.ts'
import { reprint } from './detail/reprint.ts'
import { type ShownOrder, shownOrder } from './detail/shown-order.ts'
import { type Listed, orderNumber, whichOrders } from './list/order-row.ts'
import { areStillTicked, tickedOrders } from './list/ticks.ts'
import { hasReturns } from './order.ts'
import { amountDue, isOpen, openPayment } from './paid.ts'
import { toComplete } from './statuses.ts'
import { allow, type Supervisor } from './supervisor.ts'

interface Change {
  todo: 'order_order_status_pos' | 'order_order_status_pos2'
  order_id: string
  value: string
  /** The payment method, if staff have chosen one. */
  payment?: { updatepayway: string | 0 }
}

/** Changes the status of one order. If that needs a supervisor's code, the question for the code shows `what`. */
async function change(
  { todo, order_id, value, payment }: Change,
  what: string,
  supervisor: Supervisor,
  options: Options = { quiet: true },
): Promise<Reply> {
  const { staff_email, sale_shop } = actor()
  const fields = { order_id, value, my_id: store.get('my_id'), staff_email }
  const first = await service.post(todo, { ...fields, sale_shop, ...payment }, options)
  return first.status === 500 ? allow(order_id, value, what, supervisor, payment) : first
}

function isAgreed(what: string, online: boolean, ...notes: (Words | false)[]): Promise<boolean> {
  const shown = notes.filter((note) => !!note)
  const [zh, en] = [0, 1].map((language) => shown.map((note) => `\n\n${note[language]}`).join(''))
  const ask = shown.length ? agreedAllTheSame : agreed
  return ask(
    t(
      `你是否要更改訂單狀態？${online ? ' (線上訂單)' : ''}\n${what}${zh}`,
      `Do you want to change the order status?${online ? ' (Online order)' : ''}\n${what}${en}`,
    ),
  )
}
const returnedBefore: Words = [
  '注意：此訂單已有商品退回，取消後只有其餘商品會退回。如需退款，請不要取消，改用「退換貨」。',
  'Note: some of its items were returned already. Only the others are returned now. If the customer has to get money back, do not cancel: use “Return or exchange”.',
]
const returnedNow: Words = [
  '注意：購物車內正在退換此訂單的商品。取消後所有商品和積分會退回，不能再退換貨。',
  'Note: some of its items are being returned in the cart. Cancelling returns all items and points, so that return is no longer possible.',
]
const paidTogether: Words = [
  '注意：此訂單與其他訂單一同付款，折扣可能只記在其中一張。如需退款，請不要取消，改用「退換貨」。',
  'Note: this order was paid together with others, and only one of them may have the discounts. If the customer has to get money back, do not cancel: use “Return or exchange”.',
]
const paidBefore: Words = [
  '取消後，請查看是否需要退款給顧客。',
  'After cancelling, check whether the customer has to get money back.',
]
const paidNow: Words = [
  '完成後會當作已付清，請先在「支付狀態」收款。',
  'Completing it marks it as paid, so take the rest first, under “Payment status”.',
]
const done = ['狀態已成功更改!', 'Status changed successfully!'] as const
const printsReceipts = () => el('sel_eco').value !== '1'

/** What staff read of the money before they cancel an order. */
function noteOnMoney(order: ShownOrder): Words {
  if (hasReturns(order.lines)) return returnedBefore
  const { isConnected, hidden } = el('return_product')
  // An order that is paid in part has the amounts of one that was paid together with others.
  return !isOpen(order) && isSharedWithOthers(order) && isConnected && !hidden ? paidTogether : paidBefore
}

/** What is to change, such as “3 orders → Completed”. */
const whatBecomes = (ids: readonly string[], choice: string): string =>
  `${whichOrders(ids)} → ${el<HTMLSelectElement>(choice).selectedOptions[0]!.text}`

async function changeShown(): Promise<void> {
  const shown = shownOrder()
  if (!shown) return
  const value = el('ordertype').value
  const unpaid = value === toComplete && shown.unpaid
  el('updatepayway').classList.toggle('shipping_area_red', unpaid)
  if (unpaid) {
    toast.warning(t('您尚未更改支付方式!', 'You have not changed the payment method yet!'), 3000)
    return
  }
  const what = whatBecomes([shown.id], 'ordertype')
  const order = await unchanged(shown)
  if (!order) return
  const notes: Record<string, (Words | false)[]> = {
    C: sale.returnOf === order.id ? [returnedNow, paidBefore] : [noteOnMoney(order)],
    [toComplete]: [openPayment(order, paidNow)],
  }
  if (!(await isAgreed(what, order.online, ...(notes[value] ?? [])))) return
  await alone(async () => {
    const supervisor: Supervisor = { allowed: new Set() }
    const request = { todo: 'order_order_status_pos', order_id: order.id, value } as const
    const reply = await change(request, what, supervisor, waiting())
    if (reply.ok) toast.success(t(...done), 1000)
    else if (!supervisor.gone) explain(reply)
    if (reply.over) return
    pos.redraw_order(order.id)
    // Completing an order prints its receipt. If a supervisor had to allow the completion, staff print it themselves.
    if (reply.ok && value === toComplete && !supervisor.allowed.size && printsReceipts()) reprint(order.id)
  })
}

/** The requests to change several orders. Only unpaid orders get the payment method. */
const bulkPlan = (orders: readonly Listed[], value: string, method: string): Change[] =>
  orders.map((order) => ({
    todo: 'order_order_status_pos2',
    order_id: String(order.order_id),
    value,
    payment: { updatepayway: value === toComplete && amountDue(order).way !== 'OK' ? method : 0 },
  }))

async function changeTicked(): Promise<void> {
  if (!tickedOrders().length) {
    modal.close('edit_status')
    dialog.alert(t('請選取訂單!', 'Please select an order!'))
    return
  }
  if (!(await areStillTicked())) return
  const value = el('pl_ordertype').value
  const plan = bulkPlan(tickedOrders(), value, el('pl_pay_way').value)
  const ids = plan.map(({ order_id }) => order_id)
  const whatOf = (open: readonly string[]) => whatBecomes(open, 'pl_ordertype')
  const notes = value === 'C' ? [ids.includes(sale.returnOf) && returnedNow, paidBefore] : []
  if (!(await isAgreed(whatOf(ids), false, ...notes))) return
  const supervisor: Supervisor = { allowed: new Set() }
  const account = await runBatch(
    plan,
    (at, of) => t(`正在更改狀態中...(${at}/${of})`, `Changing status...(${at}/${of})`),
    async (one) => {
      // A supervisor's code is used for the orders after this one, too.
      const reply = await change(one, whatOf(ids.slice(plan.indexOf(one))), supervisor)
      // If nobody types a code, every further order would be refused, so `lost` ends the batch.
      return supervisor.gone ? { ...reply, lost: true } : reply
    },
  )
  if (!account) return
  modal.close('edit_status')
  pos.reload_orders(account.done.map(({ order_id }) => order_id))
  tellAccount(account, ({ order_id }) => orderNumber(order_id), done)
  if (value !== toComplete || !printsReceipts()) return
  // The next change needn't wait for the receipts.
  inTurn(async () => {
    for (const { order_id } of account.done) if (!supervisor.allowed.has(order_id)) await reprint(order_id)
  }, 'reprints')
}

/** While one change of status is under way, further taps do nothing. */
const withoutRepeats = (work: () => Promise<void>) => (): Promise<void> => alone(work, 'status')

export const on_chgordertype_click = withoutRepeats(changeShown)

export const on_pl_chgorderstatus_click = withoutRepeats(changeTicked)

export const changeStatusRows: Row[] = [
  ['click', '#chgordertype', on_chgordertype_click],
  ['click', '#pl_chgorderstatus', on_pl_chgorderstatus_click],
  // Another status may need a payment method, or none.
  ['change closed', '#edit_status', op.show_ticked_orders],
]
