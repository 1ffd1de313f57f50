import { inTurn } from '../../lib/one-at-a-time.ts'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import type { HeldCart } from '../../sale/types.ts'
import { opensetcart as open } from '../earliest/held-carts.ts'
import { keptByService, load_cart } from './cart.ts'

/** With the service's own record of the cart, from which it can restore it. */
type Recorded = HeldCart & { record?: unknown }

/** Adds the record to the cart that was just parked. */
async function recordCart(): Promise<void> {
  const code = store.get('savecartlist').at(-1)?.sale_code
  const { my_cart: record } = await service.post('savecart_pos', {}, { quiet: true })
  const list = store.get('savecartlist')
  // A cart that was opened and parked again may be there twice.
  const parked = list.findLastIndex((held) => held?.sale_code === code)
  store.set('savecartlist', list.map((held, at) => (at === parked ? { ...held, record } : held)) as Recorded[])
}

/** A parked cart leaves the screen at once, as the next customer's goods may follow. The service notes it, then empties it. */
export function cleancart(type?: 0 | 1): void {
  if (type) inTurn(recordCart, 'cart')
  keptByService.cleancart(type)
}

export function opensetcart(kvalue: number): void {
  const { record } = (store.get('savecartlist')[kvalue] ?? {}) as Recorded
  // Then the cart opens on the screen, too, and is the same as the service's.
  if (record) load_cart(record)
  open(kvalue)
}
