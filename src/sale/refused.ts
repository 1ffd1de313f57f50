import { store } from '../lib/store.ts'
import type { RefusedOrder } from './types.ts'

/**
 * What was refused after the rest of its sale had been accepted. It is paid already, so trying again sends the same
 * lines and amounts once more, as long as these goods are in the cart. What has come to them since waits for its own
 * sale. Gifts come and go with each look at the cart; what was sold doesn't.
 */
export function refusedOrder(): RefusedOrder | undefined {
  const refused = store.get('refused_order')
  const cart = store.see('show_cart_data')
  const sold = Object.entries(refused.cart).filter(([, { discount_product }]) => Number(discount_product) !== 1)
  const isThere = sold.every(([key, { item_qty }]) => Math.abs(cart[key]?.item_qty ?? 0) >= Math.abs(item_qty))
  return sold.length && isThere ? refused : undefined
}
