import type { Cart, RefusedOrder } from '../catalogue/types.ts'
import { store } from '../lib/store.ts'

/** Gifts come and go with each look at the cart; what was sold doesn't. */
const sold = (cart: Cart): string =>
  Object.entries(cart)
    .filter(([, { discount_product }]) => Number(discount_product) !== 1)
    .map(([key, { item_qty }]) => `${key} ${item_qty}`)
    .sort()
    .join()

/**
 * What was refused after the rest of its sale had been accepted. It is paid already, so trying again sends the same
 * lines and amounts once more, as long as exactly these goods are in the cart.
 */
export function refusedOrder(): RefusedOrder | undefined {
  const refused = store.get('refused_order')
  return sold(refused.cart) && sold(refused.cart) === sold(store.get('show_cart_data')) ? refused : undefined
}
