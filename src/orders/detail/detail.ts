import { dayOf } from '../../lib/dates.ts'
import { listed, present } from '../../lib/lists.ts'
import { numeric } from '../../lib/money.ts'
import { isWaiting } from '../../lib/page/covers.ts'
import { emptyFields } from '../../lib/page/fields.ts'
import { fromService } from '../../lib/page/foreign.ts'
import { html, lines, put } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { all, el, hide, setText, show } from '../../lib/page/page.ts'
import { panels } from '../../lib/page/panels.ts'
import { both } from '../../lib/page/texts.ts'
import { explain } from '../../lib/service/explain.ts'
import { pos, type Row } from '../../pos.ts'
import { takeClickedOrder } from '../../sign-in/order-message.ts'
import { noteNumber, orderNumber } from '../list/order-row.ts'
import type { LegacyLine, OrderDetail, OrderLine } from '../order.ts'
import { lasting, orderStatus, paymentStatus, shipStatus, statusLabel, toComplete } from '../statuses.ts'
import { amountRows } from './amount-rows.ts'
import { showMessages } from './messages.ts'
import { fromOlder, orderLine } from './order-line.ts'
import { askForOrder, wholeOrder } from './order-now.ts'
import { drawPayment } from './payment.ts'
import { readPastOrder, setShownOrder, shownOrder } from './shown-order.ts'

function drawWho({ getstaff, usertypetext, cus_name, cus_email, comment }: OrderDetail): void {
  put(el('getstaff'), html`${present(getstaff) && html`${both('操作員', 'Staff')}: ${getstaff}`}`)
  const isMember = usertypetext === '[VELA會員]'
  put(
    el('member_status'),
    isMember ? html`<span class="label status green">${both('[會員]', '[Member]')}</span>` : fromService(usertypetext),
  )
  setText('#member_info', `${cus_name ?? ''}${cus_email ? `(${cus_email})` : ''}`)
  put(el('buycomment'), lines(comment ?? ''))
  show('#buycomment', present(comment))
}

function drawStates(detail: OrderDetail): void {
  const { order_status, payment_status, ship_status, vela_order_list } = detail
  put(el('order_status_text'), statusLabel(orderStatus, order_status, detail.order_status_text))
  put(el('payment_status_text'), statusLabel(paymentStatus, payment_status, detail.payment_status_text))
  put(el('ship_status_text'), statusLabel(shipStatus, ship_status, detail.ship_status_text))
  el('ordertype').value = order_status === 'D' ? toComplete : order_status
  show('#ordertype_area', !lasting.statuses.includes(order_status))
  show('#tr_setday', payment_status !== 'A')
  el('paydate').value = dayOf(detail.paydate)
  // The status of an order in a parcel locker is changed on the lockers' own page.
  show('#spchg', !(vela_order_list.order_status === 'B' && vela_order_list.ship_type === 'tolvane_location'))
}

function drawGoods({ order_product, vela_order_list }: OrderDetail, older: boolean): void {
  const goods = Object.values(order_product ?? {}) as (OrderLine | LegacyLine)[]
  const drawn = goods.map((line) => orderLine(older ? fromOlder(line as LegacyLine) : (line as OrderLine)))
  put(el('product_list'), html`${drawn}`)
  put(el('productlistfooter'), html`${amountRows(vela_order_list)}`)
}

function draw(id: string, detail: OrderDetail, older: boolean): void {
  if (detail.orderid_text) noteNumber(id, detail.orderid_text)
  setText('#orderid_text', detail.orderid_text)
  setText('.order_id_text', `(${detail.orderid_text})`)
  setText('#order_date', detail.order_date)
  drawWho(detail)
  drawStates(detail)
  drawGoods(detail, older)
  drawPayment(detail)
  // An order of returned goods was paid out by the shop, so there is nothing to refund.
  if (numeric(detail.vela_order_list.total_price) <= 0) hide('#refundpayment, #refund_voucher_modal')
  setText('#shiptype', detail.shiptype)
  put(el('shipaddress'), lines(detail.shipaddress ?? ''))
  showMessages(listed(detail.order_sms_list2))
  setShownOrder(readPastOrder(id, detail, older))
  pos.change_clang_active()
}

function mark(row: string): void {
  for (const one of all('.search-result-listo')) one.classList.toggle('open-chat', one.id === row)
}

let awaited = ''

/** The number of the order that staff have opened last, even while it is loading. */
export const lastOpened = (): string => awaited

/** Empties the fields of the last order: a half-written message must not be sent to the next customer. */
function leaveOrderBefore(id: string): void {
  if (id === awaited) return
  awaited = id
  for (const dialog of ['msgtextModal', 'refundvoucherModal', 'transfermodal', 'kavo_order']) modal.close(dialog)
  // After a lost answer, the dialogs still have the text for the last order.
  for (const dialog of ['msgtextModal', 'refundvoucherModal']) emptyFields(dialog)
}

/** Removes the last order from the screen while the next one is loading, so that no button acts on the wrong one. */
function awaitOrder(id: string): void {
  leaveOrderBefore(id)
  setShownOrder(undefined)
  setText('#orderid_text', orderNumber(id))
  setText('#order_date, #getstaff, #order_status_text, .order_id_text', '')
  show('.order_detail_area', false)
  show('#orderempty, #order_unread', false)
  panels.open('orderdetail')
}

/** Repeats the request for an order that couldn't be loaded. */
let again = (): unknown => undefined

async function open(id: string, older: boolean): Promise<void> {
  awaitOrder(id)
  again = () => (older ? view_older_order(id) : pos.viewhistory(id))
  const reply = await askForOrder(id, older, true)
  if (reply.status === 300) {
    show('#orderempty')
    return
  }
  if (!reply.ok || !reply.vela_order_list) {
    show('#order_unread', !reply.over)
    return explain(reply)
  }
  draw(id, ...wholeOrder(id, reply, older))
  show('.order_detail_area')
  el('order_body').scrollTop = 0
  if (!older) pos.star_display(reply.orderid_text ?? '')
}

/** Opens an order, from a list, a report or a push message. */
export async function viewhistory(poid: string): Promise<void> {
  mark(`COID${poid}`)
  await open(poid, false)
}

/** Opens the order of a push message. */
export function open_clicked_order(): void {
  const id = takeClickedOrder()
  if (!id) return
  // Close the dialogs above the order, unless one waits for an answer.
  if (!isWaiting()) modal.closeAll()
  pos.viewhistory(id)
}

/** Opens an order of the older layout. */
export async function view_older_order(id: string): Promise<void> {
  mark(id)
  await open(id, true)
}

/**
 * After an action, loads the list again, and the order if it is still on the screen. A status that staff have chosen there
 * stays chosen: some can only be set after a change of the payment method.
 */
export async function redraw_order(id: string): Promise<void> {
  pos.renew_behind()
  const order = shownOrder()
  if (order?.id !== id || !panels.isOpen('orderdetail')) return
  const [{ scrollTop }, { value }] = [el('order_body'), el('ordertype')]
  await (order.older ? view_older_order(id) : pos.viewhistory(id))
  el('order_body').scrollTop = scrollTop
  if (shownOrder()?.id === id && shownOrder()?.status === order.status) el('ordertype').value = value
}

export const detailRows: Row[] = [
  ['click', '.viewhistory', ({ id }) => pos.viewhistory(id.slice('COID'.length))],
  ['click', '#order_again', () => again()],
  ['click', '.viewhistory_old', ({ id }) => view_older_order(id)],
]
