import { holding } from '../../cart/held-cart.ts'
import type { OrderLine } from '../../orders/order.ts'
import { changedValues } from '../../sale/cart.ts'
import type { Cart, CartLine } from '../../sale/types.ts'
import type { written } from './requests.ts'

/** Before the seventh generation a line told the points of all its pieces together, and for a return not below 0. */
const ofAllPieces = (line: CartLine): CartLine => ({
  ...line,
  item_pt: Math.abs(line.item_pt),
  item_ptu: Math.abs(line.item_ptu_total),
})

/** A past order tells them in the same way. */
export function readPoints({ order_product }: { order_product?: Record<string, OrderLine> | null }): void {
  for (const line of Object.values(order_product ?? {})) line.item_ptu = Number(line.item_ptu) / Number(line.item_qty)
}

/** And so does a parked cart, which may be opened on an older till. */
export const holdOlderLines = (): void => {
  holding.write = (cart: Cart) => changedValues(cart, ofAllPieces)
}

/** Writes the lines of a cart as these services read them. */
export function olderLines(write = (line: CartLine): object => line): typeof written {
  const all = (cart: unknown) =>
    changedValues(cart as Record<string, object>, (line) => write(ofAllPieces(line as CartLine)))
  return {
    check_stock: ({ show_cart_data }) => ({ show_cart_data: all(show_cart_data) }),
    checkout_pos_v4: ({ cart_list }) => ({ cart_list: all(cart_list) }),
  }
}
