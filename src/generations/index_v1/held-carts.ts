import { on_save_cart_click as hold } from '../../cart/held-carts.ts'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { saleWork } from '../../sale/sale-work.ts'
import type { HeldCart } from '../../sale/types.ts'
import { opensetcart as open } from '../earliest/held-carts.ts'
import { load_cart } from './cart.ts'

/** With the service's own record of the cart, from which it can restore it. */
type Recorded = HeldCart & { record?: unknown }

export async function on_save_cart_click(): Promise<void> {
  await saleWork.doneFirst()
  const before = store.get('savecartlist')
  const { my_cart: record } = await service.post('savecart_pos', {}, { busy: true, quiet: true })
  await hold()
  const [held, ...others] = [...store.get('savecartlist')].reverse()
  if (others.length === before.length)
    store.set('savecartlist', [...others.reverse(), { ...held!, record } as Recorded])
}

export function opensetcart(kvalue: number): void {
  const { record } = (store.get('savecartlist')[kvalue] ?? {}) as Recorded
  // The cart on the screen follows, and finds that the service has the same one.
  if (record) load_cart(record)
  open(kvalue)
}
