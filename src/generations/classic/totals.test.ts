import { expect, it } from 'vitest'
import type { CouponSlot } from '../../sale/slots.ts'
import { older } from './totals.ts'

it.each([
  ['takes what the discount leaves', '1', 4000, 8000, 10000, 10000, [4000, 6000]],
  ['for listed goods takes no more than they cost', '2', 0, 8000, 10000, 5000, [0, 5000]],
  ['for listed goods counts beside a discount on many others', '2', 22360, 3000, 223600, 22000, [22360, 3000]],
  ['for regular goods takes what the discount leaves of them', '0', 1000, 8000, 10000, 5000, [1000, 4000]],
  ['takes nothing back from a discount on everything', '2', 10000, 2000, 10000, 5000, [10000, 0]],
])('a coupon %s', (_, with_sale, discount, coupon, total, couponBase, kept) => {
  expect(older.capDiscounts(discount, coupon, total, couponBase, { with_sale } as CouponSlot)).toEqual(kept)
})

it.each([
  ['regular goods alone', '0', '', 3000],
  ['listed ones, of which there are none', '2', '[{"item_id":9}]', undefined],
  ['all, where the service names none', '2', '', 5000],
])('a coupon counts %s', (_, with_sale, item_id_json, base) => {
  const sums = { total: 5000, qty: 2, regular: 3000, regularQty: 1 }
  expect(older.couponBase({ with_sale, item_id_json } as CouponSlot, sums, [])?.[0]).toBe(base)
})
