import type { records } from '../lib/keys.ts'
import { store } from '../lib/store.ts'

/**
 * What was refused after the rest of its sale had been accepted. It is paid already, so trying again sends the same
 * amounts once more, as long as exactly these lines are in the cart.
 */
export function refusedOrder(): (typeof records)['refused_order'] | undefined {
  const refused = store.get('refused_order')
  const [lines, cart] = [refused.cart, store.get('show_cart_data')].map((cart) =>
    Object.entries(cart)
      .map(([key, { item_qty }]) => `${key} ${item_qty}`)
      .sort()
      .join(),
  )
  return lines && lines === cart ? refused : undefined
}
