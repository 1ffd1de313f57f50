import type { OrderLine } from '../../orders/order.ts'
import { changedValues } from '../../sale/cart.ts'
import { order_requests as classic } from './order.ts'

/** Before the seventh generation a line told the points of all its pieces together, and for a return not below 0. */
export const order_requests: typeof classic = (order, cart) => {
  const cart_list = changedValues(cart, (line) => ({
    ...line,
    item_pt: Math.abs(line.item_pt),
    item_ptu: Math.abs(line.item_ptu_total),
  }))
  return classic(order, cart).map((one) => ({ ...one, fields: { ...one.fields, cart_list } }))
}

/** A past order tells them in the same way, but a return needs the points of one piece. */
export function readPoints({ order_product }: { order_product?: Record<string, OrderLine> | null }): void {
  for (const line of Object.values(order_product ?? {})) line.item_ptu = Number(line.item_ptu) / Number(line.item_qty)
}
