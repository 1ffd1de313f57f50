import { isOn } from '../../lib/lists.ts'
import { sumAmounts } from '../../lib/money.ts'
import { all, el, setText, show } from '../../lib/page/page.ts'
import { pos, type Row } from '../../pos.ts'
import { list } from './list.ts'
import { amountDue, isSelectable, type Listed } from './order-row.ts'

/** The ticked orders in the list's order, those that the filter hides too. */
export const tickedOrders = (): Listed[] =>
  list.entries.map(({ order }) => order).filter(({ order_id }) => list.ticked.has(String(order_id)))

/** What the ticked orders still have to bring in. */
function openPayments(orders: readonly Listed[]): { count: number; sum: number } {
  const open = orders.map(amountDue).filter(({ way }) => way !== 'OK')
  return { count: open.length, sum: sumAmounts(open.map(({ due }) => due)) }
}

/** A courier can be sent for orders that have no waybill yet, and whose waybill the service can make. */
export const mayHaveWaybills = (orders: readonly Listed[]): boolean =>
  orders.every(
    ({ ship_type, kavo_id, kavo_is_api }) => ship_type?.startsWith('kavo') && !Number(kavo_id) && isOn(kavo_is_api),
  )

/** Everything that follows from other ticks. */
export function show_ticked_orders(): void {
  const orders = tickedOrders()
  for (const box of all('.soarea')) {
    const ticked = list.ticked.has(box.dataset.oid!)
    box.classList.toggle('selectorderok', ticked)
    box.ariaChecked = String(ticked)
  }
  setText('.selectorder_total', orders.length)
  const { count, sum } = openPayments(orders)
  setText('.totaloffpayment', count)
  setText('.totaldonapay', sum.toFixed(1))
  show('.totaloffpayment_area', el('pl_ordertype').value === 'E' && count > 0)
  show('#kavo_order_info_area', mayHaveWaybills(orders))
  el('orderlist').classList.toggle('ticking', orders.length > 0)
}

export function on_selectorder_click({ dataset }: HTMLElement): void {
  const id = dataset.oid!
  if (!list.ticked.delete(id)) list.ticked.add(id)
  pos.show_ticked_orders()
}

/** Ticks all orders in sight, or takes their ticks away once they all have one. */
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
