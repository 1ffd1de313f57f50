/*
 * Checks the sums of a cart and the points that follow from them. `line` fills in a plain line at
 * a regular price, and the result of `cartSums` goes on to `orderPoints` with different point
 * rules.
 */
import { expect, it } from 'vitest'
import { cartSums, orderPoints } from './cart-sums.ts'
import type { CartLine } from './types.ts'

const line = (item_qty: number, item_subtotal: number, more: Partial<CartLine> = {}) =>
  ({ item_qty, item_subtotal, item_subototal: item_subtotal, itemtype: '0', super_price: '0', ...more }) as CartLine

it('counts what is sold by sale type and price, and takes returns off the whole', () => {
  const sums = cartSums([
    line(3, 30.3, { item_subototal: 30, super_option_total: 2 }),
    line(1, 10.1, { itemtype: 1, super_price: 1 }),
    line(2, 0, { discount_product: 1 }),
    line(1, 50, { super_price: '', item_ptu_total: 80, item_pt_total: 5.3 }),
    line(-1, -30, { item_pt_total: -3.2 }),
    line(-1, 0),
  ])
  // Both lines with a quantity of -1 are left out, even the one whose subtotal is 0.
  expect(sums.sold).toEqual({
    qty: 7,
    subtotal: 90.4,
    regular: 30.3,
    subtotal_type: { 0: 80.3, 1: 10.1, 2: 0, 3: 0 },
    subnsptotal_type: { 0: 30.3, 1: 0, 2: 0, 3: 0 },
    item_qty_type: { 0: 6, 1: 1, 2: 0, 3: 0 },
    item_qty_nsp_type: { 0: 5, 1: 0, 2: 0, 3: 0 },
  })
  // The usual price is 30 + 3 × 2 + 10.10 + 50 = 96.10. With 90.40 charged, 5.70 is saved.
  expect(sums).toMatchObject({
    net: { subtotal: 60.4, regular: 0.3 },
    saving: 5.7,
    returns: true,
    pointsUsed: 80,
    pointsEarned: 2.1,
  })
})

// 95 at 10 a point gives 9, as a started point is dropped. A unit price of 0 must give 0, not a
// division by it.
it.each([
  [{ set_pt: '1', save_pt: '0', unit_price: '10' }, 9],
  [{ set_pt: '1', save_pt: '0', unit_price: '0' }, 0],
  [{ set_pt: '1', save_pt: '1', unit_price: '10' }, 4],
  [{ set_pt: '0', save_pt: '1', unit_price: '10' }, 0],
])('with %o an order earns %s points', (rules, points) => {
  expect(orderPoints(cartSums([line(1, 95, { item_pt_total: 4 })]), rules)).toBe(points)
})

// The member's points come from 95 - 60 = 35, the walk-in customer's from the full 95.
it('takes the points of returned goods from the member who got them, and none for those of a walk-in customer', () => {
  const rules = { set_pt: '1', save_pt: '0', unit_price: '10' }
  const exchange = cartSums([line(1, 95), line(-1, -60)])
  expect([orderPoints(exchange, rules, true), orderPoints(exchange, rules, false)]).toEqual([3, 9])
})
