import { lastOf } from '../../lib/lists.ts'
import { inTurn } from '../../lib/one-at-a-time.ts'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import type { HeldCart } from '../../sale/types.ts'
import { opensetcart as open } from '../earliest/held-carts.ts'
import { keptByService, load_cart } from './cart.ts'

/** A parked cart, with the record from which the service can restore it. */
type Recorded = HeldCart & { record?: unknown }

/** Adds the record to the cart that was just parked. */
async function recordCart(): Promise<void> {
  const code = lastOf(store.get('savecartlist'))?.sale_code
  const { my_cart: record } = await service.post('savecart_pos', {}, { quiet: true })
  const list = store.get('savecartlist')
  // A cart that was opened and parked again may be there twice.
  const parked = list.map((held) => held?.sale_code).lastIndexOf(code)
  store.set('savecartlist', list.map((held, at) => (at === parked ? { ...held, record } : held)) as Recorded[])
}

/** When a cart is parked, the screen is free right away. Meanwhile the service records its own cart, and then empties it. */
export function cleancart(type?: 0 | 1): void {
  if (type) inTurn(recordCart, 'cart')
  keptByService.cleancart(type)
}

export function opensetcart(kvalue: number): void {
  const { record } = (store.get('savecartlist')[kvalue] ?? {}) as Recorded
  // The service restores its cart, and `open` shows the same goods on the screen.
  if (record) load_cart(record)
  open(kvalue)
}
