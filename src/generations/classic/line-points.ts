import type { OrderLine } from '../../orders/order.ts'
import { changedValues } from '../../sale/cart.ts'
import { order_requests as classic } from './order.ts'

/** Before the seventh generation, a line told the points of all its pieces, and the same where they came back. */
export const order_requests: typeof classic = (order, cart) => {
  const cart_list = changedValues(cart, (line) => ({
    ...line,
    item_pt: Math.abs(line.item_pt),
    item_ptu: Math.abs(line.item_ptu_total),
  }))
  return classic(order, cart).map((one) => ({ ...one, fields: { ...one.fields, cart_list } }))
}

/** Past orders have them so too. What comes back of them is reckoned by the piece. */
export function readPoints({ order_product }: { order_product?: Record<string, OrderLine> | null }): void {
  for (const line of Object.values(order_product ?? {})) line.item_ptu = Number(line.item_ptu) / Number(line.item_qty)
}
