import { listed } from '../../lib/lists.ts'
import { dialog } from '../../lib/page/dialog.ts'
import { modal } from '../../lib/page/modal.ts'
import { panels } from '../../lib/page/panels.ts'
import { t } from '../../lib/page/texts.ts'
import { explain } from '../../lib/service/explain.ts'
import { isOffline } from '../../lib/service/is-offline.ts'
import { type Reply, service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { withWaitingReturns } from '../../offline/returned.ts'
import { pos } from '../../pos.ts'
import { aboutOrder } from '../list/order-row.ts'
import { type OrderDetail, type OrderLine, type OrderSummary, returned } from '../order.ts'
import { amountDue, isOpen } from '../paid.ts'
import { readPastOrder, type ShownOrder, shownOrder } from './shown-order.ts'

/**
 * An order from the service, together with returns that this device hasn't uploaded yet. Without `older`, the lines show
 * which layout it has.
 */
export function wholeOrder(
  id: string,
  reply: Reply<OrderDetail>,
  older = false,
): [detail: OrderDetail, older: boolean] {
  const goods = (reply.order_product ?? {}) as Record<string, OrderLine>
  const isOlder = older || Object.values(goods).some((line) => 'item_style' in line && !('item_subname' in line))
  const order_product = isOlder ? reply.order_product : withWaitingReturns(id, goods)
  return [{ ...reply, order_product } as OrderDetail, isOlder]
}

/** Asks the service for an order. Orders of the older layout are found only without `store_id`. */
export const askForOrder = (order_id: string, older: boolean, latest = false): Promise<Reply<OrderDetail>> =>
  service.post('getshoporder', older ? { order_id } : { order_id, store_id: store.get('store_id') }, {
    busy: true,
    latest,
  })

/**
 * Loads an order by its number. Its entry in the list adds how much is still due, and the payments of the whole sale. If the
 * order can't be loaded, staff are told, and the result is undefined.
 */
export async function loadOrder(id: string, older = false): Promise<ShownOrder | undefined> {
  const filters = { order_status: '', start_date: '', end_date: '', ship_tel: '', qrcode: '' }
  const fields = { orderid: id, gettype: -2, ...filters, store_id: store.get('store_id') }
  const [reply, { vela_order_list }] = await Promise.all([
    askForOrder(id, older),
    service.post<{ vela_order_list: OrderSummary[] | null }>('getshoporderlist', fields, { busy: true, quiet: true }),
  ])
  if (!reply.ok || !reply.vela_order_list) {
    explain(reply)
    return undefined
  }
  const order = readPastOrder(id, ...wholeOrder(id, reply, older))
  const [entry] = listed(vela_order_list)
  if (!entry) return order
  const { pay_array, checkout_price } = entry
  const due = isOpen(order) ? amountDue(entry).due : 0
  return { ...order, due, amounts: { ...order.amounts, pay_array, checkout_price } }
}

/** Loads the order again: another till may have refunded it since it was opened here. */
export const orderNow = async (order: ShownOrder): Promise<ShownOrder | undefined> =>
  isOffline() ? order : loadOrder(order.id, order.older)

/** What another till may have changed: what was paid, where the parcel is, and what came back. */
const facts = ({ payment, paidBy, status, parcel, waybill, lines }: ShownOrder): string =>
  JSON.stringify([payment, paidBy, status, parcel, waybill, Object.values(lines).map(returned)])

/**
 * Loads the order on the screen again before staff refund, change or ship it. If another till has changed it, they see the new
 * state, and the result is undefined.
 */
export async function unchanged(shown: ShownOrder): Promise<ShownOrder | undefined> {
  const isGivenUp = modal.isGivenUp()
  const order = await orderNow(shown)
  // Staff may serve the next customer by now.
  if (!order || shownOrder() !== shown || isGivenUp() || !panels.isOpen('orderdetail')) return undefined
  if (facts(order) === facts(shown)) return order
  modal.closeAll()
  const [zh, en] = ['此訂單剛有變動，請再查看。', 'This order has just changed. Please look at it again.']
  dialog.alert(t(zh, en), aboutOrder(order.id))
  pos.redraw_order(order.id)
  return undefined
}
