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
import type { OrderDetail, OrderLine, OrderSummary } from '../order.ts'
import { readPastOrder, type ShownOrder, shownOrder } from './shown-order.ts'

/**
 * An order from the service, together with returns that this device hasn't uploaded yet. If only the number is known,
 * it may have the older layout.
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

/** Asks the service for an order. It finds those of the older layout only without the store. */
export const askForOrder = (order_id: string, older: boolean, latest = false): Promise<Reply<OrderDetail>> =>
  service.post('getshoporder', older ? { order_id } : { order_id, store_id: store.get('store_id') }, {
    busy: true,
    latest,
  })

/** Loads an order by its number. If that fails, staff are told, and undefined comes back. */
export async function loadOrder(order_id: string, older = false): Promise<ShownOrder | undefined> {
  const reply = await askForOrder(order_id, older)
  if (reply.ok && reply.vela_order_list) return readPastOrder(order_id, ...wholeOrder(order_id, reply, older))
  explain(reply)
  return undefined
}

/** Loads the order again: another till may have refunded it since it was opened here. */
export const orderNow = async (order: ShownOrder): Promise<ShownOrder | undefined> =>
  isOffline() ? order : loadOrder(order.id, order.older)

/**
 * Adds to an order that is loading what its entry in the list tells of its payment. Without that, nobody knows whether its
 * discounts were for other orders, too.
 */
export async function withPayments(
  id: string,
  loading: ShownOrder | Promise<ShownOrder | undefined>,
): Promise<ShownOrder | undefined> {
  if (isOffline()) return loading
  const filters = { order_status: '', start_date: '', end_date: '', ship_tel: '', qrcode: '' }
  const fields = { orderid: id, gettype: -2, ...filters, store_id: store.get('store_id') }
  const options = { busy: true, quiet: true } as const
  const [order, { vela_order_list }] = await Promise.all([
    loading,
    service.post<{ vela_order_list: OrderSummary[] | null }>('getshoporderlist', fields, options),
  ])
  const [{ pay_array, checkout_price } = {}] = listed<Partial<OrderSummary>>(vela_order_list)
  return order && { ...order, amounts: { ...order.amounts, pay_array, checkout_price } }
}

/** What another till may have changed. */
const facts = ['payment', 'paidBy', 'status'] as const

/**
 * The order on the screen as it is now, before its money or its goods move. If another till has changed its payment or its
 * status, nothing may happen here: staff are told, and see the order as it is.
 */
export async function unchanged(shown: ShownOrder): Promise<ShownOrder | undefined> {
  const isGivenUp = modal.isGivenUp()
  const order = await orderNow(shown)
  // Staff may serve the next customer by now.
  if (!order || shownOrder() !== shown || isGivenUp() || !panels.isOpen('orderdetail')) return undefined
  if (facts.every((fact) => order[fact] === shown[fact])) return order
  modal.closeAll()
  const [zh, en] = [
    '此訂單的付款或狀態剛有變動，請再查看。',
    'The payment or status of this order has just changed. Please look at it again.',
  ]
  dialog.alert(t(zh, en), aboutOrder(order.id))
  pos.redraw_order(order.id)
  return undefined
}
