/*
 * Parks a cart whose code stands in the list twice, and checks that the service's record lands on
 * the later copy alone.
 */
import { expect, it, vi } from 'vitest'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { keptByService } from './cart.ts'
import { cleancart } from './held-carts.ts'

it('keeps what a cart cost when it was first parked, though it was opened and parked again at another price', async () => {
  vi.spyOn(keptByService, 'cleancart').mockImplementation(() => {})
  vi.spyOn(service, 'post').mockResolvedValue({ ok: true, status: 200, my_cart: 'typed price' } as never)
  const first = { sale_code: 'abc123', record: 'list price' }
  store.set('savecartlist', [first, { sale_code: 'abc123' }] as never)
  cleancart(1)
  // `lastIndexOf` finds position 1, so entry 0 keeps 'list price'. The record arrives after
  // `cleancart` has returned, hence the wait.
  await vi.waitFor(() => expect(store.get('savecartlist')).toEqual([first, { ...first, record: 'typed price' }]))
})
