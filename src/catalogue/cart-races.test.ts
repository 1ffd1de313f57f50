/*
 * Checks that the cart ends up right however late the service's answers arrive. Each random step
 * acts both on the real catalogue code and on a plain table of expected quantities. A stubbed
 * `fetch` answers from a shop in memory, but holds the reply back until `deliver` lets it through.
 * Once no reply is left, quantities and prices are compared.
 */
import * as fc from 'fast-check'
import { beforeEach, expect, it, vi } from 'vitest'
import { stock } from '../../service/catalogue.ts'
import { decode } from '../../service/form.ts'
import { answer } from '../../service/server.ts'
import { Shop } from '../../service/shop.ts'
import { html, put } from '../lib/html.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import * as catalogue from './index.ts'
import { items } from './items.ts'

/** Requests that the shop has answered and the page doesn't know of yet. */
let onTheirWay: (() => void)[]
let shop: Shop

beforeEach(() => {
  shop = new Shop()
  shop.kept.signedIn['cashier@shop.test'] = { getToken: 'T', myToken: 'M' }
  items.main = new Map(stock(shop, '11').map((record) => [record.id, { ...record, search_key: '' }]))
  put(document.body, html`<ul id="cartarea"></ul><input id="setshop"><input id="mem_id">`)
  Object.assign(pos, catalogue, {
    updateAmount: vi.fn(),
    reset_sale: vi.fn(),
    clean_meminfo: vi.fn(),
    add_store_discount_product: vi.fn(),
    show_discount_product_html: vi.fn(),
    show_on_customer_display: vi.fn(),
  })
  store.set('getToken', 'T')
  store.set('warehouse_id', '11')
  onTheirWay = []
  vi.stubGlobal('fetch', (_: string, { body }: { body: URLSearchParams }) => {
    // The shop answers at the moment of sending and the text is fixed here, so only the arrivals
    // are shuffled, not the order in which the shop sees the requests.
    const reply = JSON.stringify(answer(shop, decode(String(body))))
    return new Promise((arrive) => onTheirWay.push(() => arrive(new Response(reply))))
  })
})

/** Lets one of the answers arrive, and everything that follows from it happen. */
async function deliver(which: number): Promise<void> {
  // With three answers waiting, 5 picks index 2. With none, `Math.max` keeps the divisor at 1 and
  // nothing is removed.
  for (const arrive of onTheirWay.splice(which % Math.max(1, onTheirWay.length), 1)) arrive()
  // The timer fires after pending promise callbacks, so the page has reacted before the next step.
  await new Promise((done) => setTimeout(done))
}

type Quantities = Record<string, number>

const shown = (id: string) => store.get('show_cart_data')[`A-${id}`]?.item_qty

/** What a cashier does, and what it means for a cart that is never late. */
const actions = {
  tap: (id: string, n: number, cart: Quantities) => {
    cart[id] = (cart[id] ?? 0) + n
    for (let i = 0; i < n; i++) pos.addtocart(id)
  },
  type: (id: string, n: number, cart: Quantities) => {
    // Typing what a line holds already changes nothing, not even what is on its way.
    if (shown(id) !== n) cart[id] = n
    // The final 0 makes `n` the line's whole quantity, where a tap adds to it.
    pos.addtocart(id, n, 0)
  },
  remove: (id: string, _: number, cart: Quantities) => {
    delete cart[id]
    pos.removecart(id)
  },
  clear: (_id: string, _: number, cart: Quantities) => {
    // Emptied in place, because `run` compares with this same object at the end.
    for (const id in cart) delete cart[id]
    pos.cleancart()
  },
}

/** Two kinds of almond cookies, each $5 off from three boxes on, and a cup. */
const prices: Quantities = { '15011': 45, '15012': 49, '12022': 36 }

it('ends with the cart that a service without delay would give, in whatever order the answers come', async () => {
  const step = fc.record({
    action: fc.constantFrom<keyof typeof actions>('tap', 'tap', 'tap', 'type', 'remove', 'clear'),
    id: fc.constantFrom(...Object.keys(prices)),
    n: fc.integer({ min: 1, max: 4 }),
    answers: fc.array(fc.nat(20), { maxLength: 3 }),
  })
  const run = async (steps: (typeof step extends fc.Arbitrary<infer Step> ? Step : never)[], newestFirst: boolean) => {
    // `beforeEach` runs once for the whole property, so each generated case has to drop the cart
    // of the one before.
    store.remove('show_cart_data')
    const expected: Quantities = {}
    for (const { action, id, n, answers } of steps) {
      actions[action](id, n, expected)
      for (const which of answers) await deliver(which)
    }
    // An answer may set off further requests, so the length is read afresh each time.
    while (onTheirWay.length) await deliver(newestFirst ? onTheirWay.length - 1 : 0)

    const lines = Object.entries(store.get('show_cart_data'))
    expect(Object.fromEntries(lines.map(([key, { item_qty }]) => [key.slice(2), item_qty]))).toEqual(expected)
    // Both kinds count together: two of 15011 and one of 15012 make three, so they cost 40 and 44.
    // The cup stays at 36.
    const off = (expected['15011'] ?? 0) + (expected['15012'] ?? 0) >= 3 ? 5 : 0
    for (const [key, { item_price, item_qty, item_subtotal }] of lines) {
      const price = prices[key.slice(2)]! - (key === 'A-12022' ? 0 : off)
      expect([item_price, item_subtotal]).toEqual([price, price * item_qty])
    }
  }
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 1, maxLength: 12 }), fc.boolean(), run), { numRuns: 50 })
})
