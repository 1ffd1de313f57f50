/*
 * Plays random sequences of a cashier's actions while the service's answers come late, out of
 * order or not at all, and checks the cart that remains. Each function in `actions` does a step
 * twice: in a plain record of expected quantities, and in the real cart through `pos`. Requests
 * wait in `onTheirWay` until the test delivers them, so the test decides which answer overtakes
 * which. The last tests end the login at an awkward moment and look at what the cart holds
 * afterwards.
 */
import * as fc from 'fast-check'
import { beforeEach, expect, it, vi } from 'vitest'
import { page } from '../lib/page/leaving.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { changeCart, currentCart, replaceCart } from '../sale/cart.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { CartLine } from '../sale/types.ts'
import { endLogin } from '../sign-in/session.ts'
import { resume } from '../sign-in/unsettled.ts'
import { deliver, deliverAll, onTheirWay, openShop } from './cart-fixture.ts'

beforeEach(() => {
  openShop()
  // Hundreds of carts follow; nobody looks at them.
  pos.show_cart = vi.fn()
})

type Quantities = Record<string, number>

const shown = (id: string) => currentCart()[`A-${id}`]?.item_qty

/** What a cashier does. `cart` collects the quantities that are expected in the end. */
const actions = {
  // Each of the `n` taps is a request of its own, and they add up: with 2 expected and `n` 3, the
  // cart has to end with 5.
  tap: (id: string, n: number, cart: Quantities) => {
    cart[id] = (cart[id] ?? 0) + n
    for (let i = 0; i < n; i++) pos.addtocart(id)
  },
  // A typed quantity replaces what was there: after 5 tapped units, typing 2 leaves 2, even if
  // answers to the taps come later.
  type: (id: string, n: number, cart: Quantities) => {
    cart[id] = n
    pos.addtocart(id, n, 0)
  },
  // The plus button only works on a line that the cart shows already, so the model looks at the
  // cart before the taps, not at its own count.
  more: (id: string, n: number, cart: Quantities) => {
    if (shown(id)) cart[id]! += n
    for (let i = 0; i < n; i++) pos.step_quantity(`A-${id}`, 1)
  },
  // The last unit stays: at a shown quantity of 1, the model expects no change.
  less: (id: string, _: number, cart: Quantities) => {
    // The minus button does nothing for a product that is still on its way to the cart.
    if (shown(id)! > 1) cart[id]! -= 1
    pos.step_quantity(`A-${id}`, -1)
  },
  remove: (id: string, _: number, cart: Quantities) => {
    delete cart[id]
    pos.removecart(id)
  },
  // The keys are deleted one by one because `run` compares this same object in the end. A new
  // object wouldn't reach it.
  clear: (_id: string, _: number, cart: Quantities) => {
    for (const id in cart) delete cart[id]
    pos.cleancart()
  },
}

/** Two kinds of almond cookies, $5 cheaper each if three are bought, and a cup. */
const prices: Quantities = { '15011': 45, '15012': 49, '12022': 36 }

it('ends with the cart that a service without delay would give, in whatever order the answers come', async () => {
  const step = fc.record({
    action: fc.constantFrom<keyof typeof actions>('tap', 'tap', 'tap', 'type', 'more', 'less', 'remove', 'clear'),
    id: fc.constantFrom(...Object.keys(prices)),
    n: fc.integer({ min: 1, max: 4 }),
    answers: fc.array(fc.nat(20), { maxLength: 3 }),
  })
  const run = async (steps: (typeof step extends fc.Arbitrary<infer Step> ? Step : never)[], newestFirst: boolean) => {
    // `beforeEach` runs once for the whole property, not for each generated sequence, so every run
    // has to empty the cart itself.
    store.remove('show_cart_data')
    const expected: Quantities = {}
    for (const { action, id, n, answers } of steps) {
      actions[action](id, n, expected)
      // The remainder turns the random number into a valid position: 7 with 3 requests under way
      // delivers number 1. `Math.max` avoids a remainder by 0, which would be NaN.
      for (const which of answers) await deliver(which % Math.max(1, onTheirWay.length))
    }
    const settled = saleWork.done()
    // An answer may lead to another request, so this goes on until nothing is under way, from the
    // newest or the oldest end.
    do await deliver(newestFirst ? onTheirWay.length - 1 : 0)
    while (onTheirWay.length)
    await settled

    const lines = Object.entries(currentCart())
    expect(Object.fromEntries(lines.map(([key, { item_qty }]) => [key.slice(2), item_qty]))).toEqual(expected)
    // Both cookies count towards the same offer: 2 of 15011 and 1 of 15012 make 3, so they cost 40
    // and 44. The cup stays at 36.
    const off = (expected['15011'] ?? 0) + (expected['15012'] ?? 0) >= 3 ? 5 : 0
    for (const [key, { item_price, item_qty, item_subtotal }] of lines) {
      const price = prices[key.slice(2)]! - (key === 'A-12022' ? 0 : off)
      expect([item_price, item_subtotal]).toEqual([price, price * item_qty])
    }
  }
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 1, maxLength: 12 }), fc.boolean(), run), { numRuns: 50 })
}, 30_000)

it.each([
  ['the prices', 1],
  ['what is known of the product', 0],
])(
  'has the right price once somebody pays, though the answer with %s was lost, and asks nobody to try again',
  async (_, lost) => {
    pos.addtocart('15011')
    await deliverAll()
    pos.addtocart('15011', 3, 0)
    // Only the delivery whose number is `lost` fails. With 1, the first answer arrives and the
    // second is lost.
    for (let at = 0; onTheirWay.length; at++) await deliver(0, at === lost || undefined)
    expect(window.alert).not.toHaveBeenCalled()
    const settled = saleWork.done()
    await deliverAll()
    await settled
    expect(currentCart()['A-15011']).toMatchObject({ item_qty: 3, item_price: 40 })
  },
)

it('keeps what was tapped last before a sign-out in a cart that money was taken for', () => {
  vi.spyOn(location, 'replace').mockImplementation(() => {})
  store.set('voucher_array', { V1: '30.0' })
  replaceCart({ 'A-1': { item_qty: 1 } as CartLine })
  // The quantity goes from 1 to 2 so that the end of the test can tell the last tap from the state
  // before it.
  changeCart(() => ({ 'A-1': { item_qty: 2 } as CartLine }))
  endLogin([])
  // `location.replace` is mocked, so the test stays on the same page and has to reset this flag
  // itself before it goes on.
  page.storesNothing = false
  expect(currentCart()).toEqual({})
  resume('')
  expect(currentCart()).toEqual({ 'A-1': { item_qty: 2 } })
})

it('leaves nothing to the next cashier that was tapped before the sign-out and answered after it', async () => {
  vi.spyOn(location, 'replace').mockImplementation(() => {})
  pos.addtocart('15011')
  endLogin([])
  await deliverAll()
  page.storesNothing = false
  expect(currentCart()).toEqual({})
})
