import { expect, it } from 'vitest'
import { older } from './totals.ts'

it.each([
  ['takes what the discount leaves', 4000, 8000, 10000, 10000, [4000, 6000]],
  ['for some goods takes no more than they cost', 0, 8000, 10000, 5000, [0, 5000]],
  ['takes nothing back from a discount on everything', 10000, 2000, 10000, 5000, [10000, 0]],
])('a coupon %s', (_, discount, coupon, total, couponBase, kept) => {
  expect(older.capDiscounts(discount, coupon, total, couponBase)).toEqual(kept)
})
