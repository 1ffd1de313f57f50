/*
 * Builds random carts twice, once with the device answering and once with the service, and expects
 * them to be equal. Each run opens a new shop, replays the same steps and returns the cart without
 * the fields that only the service can fill.
 */
import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import { giftRules } from '../../service/products/offers.ts'
import { deliverAll, openShop } from '../cart/cart-fixture.ts'
import { append, html } from '../lib/page/html.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import * as promotions from '../promotions/index.ts'
import { currentCart } from '../sale/cart.ts'
import * as answers from './answers.ts'

/**
 * A step is a function, not a started action, so that one list can be replayed in both runs.
 */
type Step = () => unknown
const plain = ['11111', '11112', '11311', '12021', '12022', '15021', '15031']
const steps = fc.oneof(
  fc.record({ id: fc.constantFrom(...plain), quantity: fc.integer({ min: 1, max: 9 }) }).map(
    ({ id, quantity }): Step =>
      () =>
        pos.add_product(id, { quantity }),
  ),
  fc.constantFrom<Step>(
    () => pos.add_product('14011', { options: { key: ':01', text: '熱', total: 2.5 } }),
    () => pos.add_product('13011', { parts: { 12021: 3, 12011: 1, 12022: 1 } }),
    () => pos.addtocart('11111', 4, 0),
    () => pos.removecart('11111'),
    () => {
      store.set('setshop', 1)
      return pos.update_cart()
    },
  ),
)

/** The cart that some steps lead to, without what only the service knows: arrival dates, and how much is left. */
async function cartAfter(actions: readonly Step[], offline: boolean) {
  // Clears what the previous run stored, so that the second cart doesn't start from the first.
  localStorage.clear()
  openShop()
  append(document.body, html`<input id="offline_mode" value="${offline ? 1 : 0}"><input id="discard_floor" value="0">`)
  Object.assign(pos, promotions, answers)
  answers.answer_on_device()
  // The device takes its gift rules from the store, so they must be there before the first step.
  store.set(
    'store_discount_product_list',
    giftRules().filter(({ parents_id }) => parents_id === '1'),
  )
  for (const action of actions) {
    const done = action()
    // Requests are delivered before the step is awaited, and once more for those that it sends
    // later.
    await deliverAll()
    await done
    await deliverAll()
  }
  // Returning undefined makes JSON drop the key at any depth, so these fields can't make the carts
  // differ.
  return JSON.parse(JSON.stringify(currentCart()), (name, value) =>
    ['arr_date', 'stock_status', 'package_edit_date'].includes(name) ? undefined : value,
  )
}

it('builds the same cart without the service as with it', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(steps, { minLength: 1, maxLength: 8 }), async (actions) => {
      expect(await cartAfter(actions, true)).toEqual(await cartAfter(actions, false))
    }),
    { numRuns: 25 },
  )
}, 60_000)
