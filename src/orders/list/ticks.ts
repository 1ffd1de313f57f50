import { isOn } from '../../lib/lists.ts'
import { sumAmounts } from '../../lib/money.ts'
import { modal } from '../../lib/page/modal.ts'
import { all, el, setText, show } from '../../lib/page/page.ts'
import { warn } from '../../lib/page/sure.ts'
import { still } from '../../lib/still.ts'
import { pos, type Row } from '../../pos.ts'
import { hasWaybill } from '../order.ts'
import { amountDue } from '../paid.ts'
import { toComplete } from '../statuses.ts'
import { list } from './list.ts'
import { isSelectable, type Listed } from './order-row.ts'

/** The ticked orders in the order of the list, including those that the filter hides. */
export const tickedOrders = (ticked: ReadonlySet<string> = list.ticked): Listed[] =>
  list.entries.map(({ order }) => order).filter(({ order_id }) => ticked.has(String(order_id)))

/** How many ticked orders aren't paid, and how much is due. */
function openPayments(orders: readonly Listed[]): { count: number; sum: number } {
  const open = orders.map(amountDue).filter(({ way }) => way !== 'OK')
  return { count: open.length, sum: sumAmounts(open.map(({ due }) => due)) }
}

/** Whether all orders can get a waybill: they have none yet, and the courier delivers them. */
export const mayHaveWaybills = (orders: readonly Listed[]): boolean =>
  orders.every((order) => order.ship_type?.startsWith('kavo') && !hasWaybill(order) && isOn(order.kavo_is_api))

/** What another till may have changed: what was paid, and where the parcel is. */
const facts = (order: Listed): string => {
  const { order_id, order_status, payment_status, ship_status } = order
  return [order_id, order_status, payment_status, ship_status, hasWaybill(order), amountDue(order).due].join()
}

/**
 * Loads the list again before staff change all ticked orders: it may have been open for an hour. If another till has changed
 * some of them, staff are told to look again, and the result is false.
 */
export async function areStillTicked(): Promise<boolean> {
  const isSame = still(() => tickedOrders().map(facts).sort().join())
  const isGivenUp = modal.isGivenUp()
  const isLoaded = await pos.reload_orders()
  if (isGivenUp()) return false
  if (isLoaded && isSame()) return true
  modal.closeAll()
  if (isLoaded)
    warn(
      '已選的訂單中，有些剛已付款、退款、取消或更改。請再查看。',
      'Some of the ticked orders were paid, refunded, cancelled or changed since. Please look at the list again.',
    )
  return false
}

/** Updates everything that depends on the ticks. */
export function show_ticked_orders(): void {
  const orders = tickedOrders()
  for (const box of all('.soarea')) {
    const ticked = list.ticked.has(box.dataset.oid!)
    box.classList.toggle('selectorderok', ticked)
    box.setAttribute('aria-checked', String(ticked))
  }
  setText('.selectorder_total', orders.length)
  const { count, sum } = openPayments(orders)
  setText('.totaloffpayment', count)
  setText('.totaldonapay', sum.toFixed(1))
  show('.totaloffpayment_area', el('pl_ordertype').value === toComplete && count > 0)
  show('#kavo_order_info_area', mayHaveWaybills(orders))
  el('orderlist').classList.toggle('ticking', orders.length > 0)
}

export function on_selectorder_click({ dataset }: HTMLElement): void {
  const id = dataset.oid!
  if (!list.ticked.delete(id)) list.ticked.add(id)
  pos.show_ticked_orders()
}

/** Ticks all orders of the filtered list. If they all are ticked, removes the ticks. */
function on_checktotal_click(): void {
  const ids = list.shown.filter(({ order }) => isSelectable(order)).map(({ order }) => String(order.order_id))
  const whole = ids.every((id) => list.ticked.has(id))
  for (const id of ids) {
    if (whole) list.ticked.delete(id)
    else list.ticked.add(id)
  }
  pos.show_ticked_orders()
}

function on_selectorder_total_click(): void {
  list.ticked.clear()
  pos.show_ticked_orders()
}

export const ticksRows: Row[] = [
  ['click', '.soarea', on_selectorder_click],
  ['click', '#checktotal', on_checktotal_click],
  ['click', '#untick_orders', on_selectorder_total_click],
]
