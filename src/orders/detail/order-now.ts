import { explain } from '../../lib/service/explain.ts'
import { type Reply, service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { isOffline } from '../../offline/is-offline.ts'
import { withWaitingReturns } from '../../offline/returned.ts'
import type { OrderDetail, OrderLine } from '../order.ts'
import { readOrder, type ShownOrder } from './shown-order.ts'

/**
 * An order as the service tells it, with the returns that wait on this device. Whoever knows no more than its number
 * can't tell whether it has the older layout.
 */
export function wholeOrder(
  id: string,
  reply: Reply<OrderDetail>,
  older = false,
): [detail: OrderDetail, older: boolean] {
  const goods = (reply.order_product ?? {}) as Record<string, OrderLine>
  const isOlder = older || Object.values(goods).some((line) => !('stock_id' in line))
  const order_product = isOlder ? reply.order_product : withWaitingReturns(id, goods)
  return [{ ...reply, order_product } as OrderDetail, isOlder]
}

/**
 * The order as it is at this moment: another till may have paid its money back since it was opened here. Nothing if the
 * service doesn't tell, which staff learn.
 */
export async function orderNow(order: ShownOrder): Promise<ShownOrder | undefined> {
  if (isOffline()) return order
  const fields = { order_id: order.id, store_id: store.get('store_id') }
  const reply: Reply<OrderDetail> = await service.post('getshoporder', fields, { busy: true })
  if (reply.ok && reply.vela_order_list) return readOrder(order.id, ...wholeOrder(order.id, reply))
  explain(reply)
  return undefined
}
