/*
 * Checks the older rules for coupons beside discounts: first `capDiscounts` and `couponBase` by
 * themselves, then a whole sale through `totals`.
 */
import { expect, it } from 'vitest'
import { type Figures, totals } from '../../checkout/totals.ts'
import { type CouponSlot, couponSlots, discountSlots, saleTypes } from '../../sale/slots.ts'
import type { SaleType } from '../../sale/types.ts'
import { older } from './totals.ts'

// The numbers are discount, coupon, total and coupon base, then the discount and coupon that are
// kept. In the first row 10000 - 4000 leaves 6000, so the coupon of 8000 is cut to that. In the
// fourth, `with_sale` '0' counts from the base instead: 5000 - 1000 leaves 4000. In the last, the
// discount takes the whole 10000 and leaves the coupon 0.
it.each([
  ['takes what the discount leaves', '1', 4000, 8000, 10000, 10000, [4000, 6000]],
  ['for listed goods takes no more than they cost', '2', 0, 8000, 10000, 5000, [0, 5000]],
  ['for listed goods counts beside a discount on many others', '2', 22360, 3000, 223600, 22000, [22360, 3000]],
  ['for regular goods takes what the discount leaves of them', '0', 1000, 8000, 10000, 5000, [1000, 4000]],
  ['takes nothing back from a discount on everything', '2', 10000, 2000, 10000, 5000, [10000, 0]],
])('a coupon %s', (_, with_sale, discount, coupon, total, couponBase, kept) => {
  expect(older.capDiscounts(discount, coupon, total, couponBase, { with_sale } as CouponSlot)).toEqual(kept)
})

// Without `item_id_json`, kind '2' is treated as '1' and counts the total of 5000. With a list,
// the empty lines hold none of the goods, so there is no base.
it.each([
  ['regular goods alone', '0', '', 3000],
  ['listed ones, of which there are none', '2', '[{"item_id":9}]', undefined],
  ['all, where the service names none', '2', '', 5000],
])('a coupon counts %s', (_, with_sale, item_id_json, base) => {
  const sums = { total: 5000, qty: 2, regular: 3000, regularQty: 1 }
  expect(older.couponBase({ with_sale, item_id_json } as CouponSlot, sums, [])?.[0]).toBe(base)
})

it('keeps the discount where an exclusive coupon has no goods that it counts for', () => {
  // Gives each sale type an entry with the same value; below, only type '0' is then given goods
  // and a coupon of its own.
  const byType = <T>(value: T) => Object.fromEntries(saleTypes.map((type) => [type, value])) as Record<SaleType, T>
  const sums = { total: 380, qty: 10, regular: 0, regularQty: 0 }
  const coupon = { coupon_code: 'TEA', discount_type: '1', discount_val: '100', with_vip: '0', with_sale: '0' }
  const sale: Figures = {
    ...{ subtotal: 380, lines: [], otherFee: 0, cutsFraction: false },
    sums: { ...byType({ total: 0, qty: 0, regular: 0, regularQty: 0 }), '0': sums },
    discounts: byType({ ...discountSlots.read('0'), discount_type: '0', 'discount-percent': '20' }),
    coupons: { ...byType(couponSlots.read('0')), '0': { ...couponSlots.read('0'), ...coupon } },
  }
  // The coupon of 100 is for regular goods, which come to 0 here, so it is lost. The 20 percent
  // still comes off: 380 - 76 = 304.0.
  expect(totals(sale, older)).toMatchObject({ grand: '304.0', outcomes: { '0': 'lost' } })
})
