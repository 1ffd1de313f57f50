/*
 * Checks `totals` first against fixed examples and then against random carts. A builder completes
 * a few partial lines and slot fields into full figures and sums them per sale type itself, so a
 * case has to name just the fields it is about. Fields that a case leaves out come from the slots'
 * own `read`, so the expected amounts also rest on what those return. The examples pin down
 * amounts, coupon outcomes and the rounding of the grand total, while the random carts check the
 * limits that have to hold for every combination.
 */
import fc from 'fast-check'
import { describe, expect, it } from 'vitest'
import { cents } from '../lib/money.ts'
import { type CouponSlot, couponSlots, type DiscountSlot, discountSlots, saleTypes } from '../sale/slots.ts'
import type { CartLine, SaleType } from '../sale/types.ts'
import { type Figures, type TypeSums, totals } from './totals.ts'

type Line = Partial<CartLine> & { item_subtotal: number }
const byType = <T>(make: (type: SaleType) => T) =>
  Object.fromEntries(saleTypes.map((type) => [type, make(type)])) as Record<SaleType, T>

/**
 * The given discount and coupon go to sale type '0' alone, and the other types keep what their
 * slots read. `rest` is spread last, so it can replace any figure computed here.
 */
function sale(
  given: readonly Line[],
  discount: Partial<DiscountSlot> = {},
  coupon: Partial<CouponSlot> = {},
  rest: Partial<Figures> = {},
): Figures {
  const lines = given.map((line) => ({ itemtype: 0, item_qty: 1, super_price: 0, ...line })) as CartLine[]
  const sums = (type: SaleType): TypeSums => {
    // Returned lines stay out of these sums but not out of `subtotal`. With lines of 100 and -90,
    // a discount of 20% is taken from 100 and gives 20, not 2.
    const counted = lines.filter((line) => String(line.itemtype) === type && line.item_subtotal >= 0)
    const regular = counted.filter((line) => Number(line.super_price) === 0)
    const add = (all: CartLine[], field: 'item_subtotal' | 'item_qty') => all.reduce((n, line) => n + line[field], 0)
    return {
      total: add(counted, 'item_subtotal'),
      qty: add(counted, 'item_qty'),
      regular: add(regular, 'item_subtotal'),
      regularQty: add(regular, 'item_qty'),
    }
  }
  // For the other types, `type === '0' && discount` is false, and spreading false adds no fields.
  return {
    subtotal: lines.reduce((all, line) => all + line.item_subtotal, 0),
    sums: byType(sums),
    lines,
    discounts: byType((type) => ({ ...discountSlots.read(type), ...(type === '0' && discount) })),
    coupons: byType((type) => ({ ...couponSlots.read(type), ...(type === '0' && coupon) })),
    otherFee: '0',
    cutsFraction: false,
    ...rest,
  }
}

/**
 * A rate applies to the regular prices if `discount_sp` is '1', and to everything if it is '0'.
 * With `discount_type` '3' it applies to the regular prices whatever `discount_sp` says.
 */
const percent = (rate: number, rest: Partial<DiscountSlot> = {}) => ({
  discount_type: '0',
  'discount-percent': String(rate),
  ...rest,
})
const cash = (value: number) => ({ discount_type: '1', 'discount-percent': String(value) })
/**
 * A `with_vip` of '0' makes the coupon exclusive, so that either it or the discount counts.
 * Against 20 in cash, a coupon of 20 ties and loses, while 20.1 wins. In an empty cart both are
 * capped to 0, so the coupon's uncapped amount decides, and it wins although it takes nothing off.
 */
const coupon = (value: number, rest: Partial<CouponSlot> = {}) => ({
  coupon_code: 'TEA',
  discount_type: '1',
  discount_val: String(value),
  ...rest,
})
/**
 * The total is 150, but 100 at regular prices, so 10% gives 15 or 10 depending on which sum the
 * discount uses.
 */
const mixed = [{ item_subtotal: 100 }, { item_subtotal: 50, super_price: 1 }]
/**
 * The unit price matters for coupons of type '2', which round per piece: 15% of 9.9 is 1.485,
 * rounded to 1 dollar, so three pieces give 3. Three pieces returned at 20 count as -9, and the
 * sum of -6 is raised to 0.
 */
const three = [{ item_subtotal: 29.7, item_price: 9.9, item_qty: 3 }]
const listed = { with_sale: '2', item_id_json: '[{"item_id":"7","sub_id":"1"}]' }
const seven = { item_id: '7', item_subid: '1' }
/**
 * The base is 60 - 60 = 0, yet two lines match, so the coupon counts instead of being missed. Its
 * cap is 60, as the returned line isn't in the sums.
 */
const exchanged = [60, -60].map((item_subtotal) => ({ item_subtotal, ...seven }))

// A threshold is met by equality: three pieces satisfy '3', while 29.7 in goods misses 29.8. The
// coupon for listed products belongs to type '0' but also counts the line of type 1, so its 10% is
// taken from 60 + 40. Including the gift of 30 would give 13.
describe('discounts and coupons', () => {
  it.each<[string, Figures, discount: number, coupon: number, outcome: string]>([
    ['percent of the regular prices', sale(mixed, percent(10, { discount_sp: '1' })), 10, 0, 'none'],
    ['percent of everything', sale(mixed, percent(10, { discount_sp: '0' })), 15, 0, 'none'],
    ['a level that came with its member', sale(mixed, percent(10, { discount_type: '3' })), 10, 0, 'none'],
    ['cash never exceeds the lines', sale([{ item_subtotal: 50 }], cash(80), coupon(5)), 50, 0, 'both'],
    ['the discount counts first', sale([{ item_subtotal: 50 }], cash(30), coupon(40)), 30, 20, 'both'],
    ['an exclusive coupon that ties loses', sale(mixed, cash(20), coupon(20, { with_vip: '0' })), 20, 0, 'lost'],
    ['a larger exclusive coupon wins', sale(mixed, cash(20), coupon(20.1, { with_vip: '0' })), 0, 20.1, 'won'],
    ['an exclusive coupon wins in an empty cart', sale([], {}, coupon(20, { with_vip: '0' })), 0, 0, 'won'],
    ['percent of each unit, in whole dollars', sale(three, {}, coupon(15, { discount_type: '2' })), 0, 3, 'both'],
    [
      'percent of each unit, with more returned than sold',
      sale([...three, { item_subtotal: -60, item_price: 20, item_qty: -3 }], {}, coupon(15, { discount_type: '2' })),
      0,
      0,
      'both',
    ],
    [
      'pieces reach the threshold',
      sale(three, {}, coupon(5, { coupon_buyup: '3', coupon_buyup_type: '1' })),
      0,
      5,
      'both',
    ],
    [
      'a threshold that the service leaves out',
      sale(three, {}, coupon(5, { coupon_buyup: 'null', coupon_buyup_type: '1' })),
      0,
      5,
      'both',
    ],
    ['money misses the threshold', sale(three, {}, coupon(5, { coupon_buyup: '29.8' })), 0, 0, 'missed'],
    [
      'a coupon for listed products of any sale type, but not as gifts',
      sale(
        [
          { item_subtotal: 60, ...seven },
          { item_subtotal: 40, itemtype: 1, ...seven },
          { item_subtotal: 30, discount_product: 1, ...seven },
        ],
        {},
        coupon(10, { discount_type: '0', ...listed }),
      ),
      0,
      10,
      'both',
    ],
    ['a coupon for goods that are not there', sale(mixed, cash(5), coupon(10, listed)), 5, 0, 'missed'],
    ['a coupon for goods as much returned as sold', sale(exchanged, {}, coupon(10, listed)), 0, 10, 'both'],
    [
      'returned lines lower no discount',
      sale([{ item_subtotal: 100 }, { item_subtotal: -90 }], percent(20)),
      20,
      0,
      'none',
    ],
  ])('%s', (_, given, discount, off, outcome) => {
    const result = totals(given)
    expect([result.discount['0'], result.coupon_discount['0'], result.outcomes['0']]).toEqual([discount, off, outcome])
  })
})

// Cutting off goes toward zero, so -12.34 becomes -12.0 and drops -0.34. A total of 0 drops '0',
// but a whole 100 drops '0.00'. For 33.3, the discount of 3.33 is first rounded to 3.3, which
// leaves exactly 30. A fee that is no number counts as 0.
it.each<[subtotal: number, cuts: boolean, discount: object, fee: string, grand: string, dropped: string]>([
  [0, false, {}, '', '0.0', '0'],
  [123.45, true, {}, '0', '123.0', '0.45'],
  [-12.34, true, {}, '0', '-12.0', '-0.34'],
  [100, true, {}, '0', '100.0', '0.00'],
  [0, true, {}, '0', '0.0', '0'],
  [33.3, true, percent(10), '0', '30.0', '0.00'],
  [100, false, {}, '3.5', '103.5', '0'],
  [100, false, {}, 'none', '100.0', '0'],
])('%f, cut off: %s, discount %o, fee %s: %s', (subtotal, cutsFraction, discount, otherFee, grand, dropped) => {
  const result = totals(sale([{ item_subtotal: subtotal }], discount, {}, { cutsFraction, otherFee }))
  expect([result.grand, result.dropped]).toEqual([grand, dropped])
})

describe('for any cart', () => {
  const pick = <T extends string>(...values: T[]) => fc.constantFrom(...values)
  const line = fc.record({
    itemtype: fc.integer({ min: 0, max: 3 }),
    item_price: fc.integer({ min: 0, max: 99999 }).map((tenths) => tenths / 10),
    item_qty: fc.integer({ min: -5, max: 20 }),
    super_price: fc.constantFrom(0, 1),
    item_id: pick('7', '8'),
    item_subid: fc.constant('1'),
  })
  // The product isn't rounded, so subtotals carry floating-point noise, such as 0.1 * 3 =
  // 0.30000000000000004, which `totals` has to absorb. The empty cart is among the possible ones.
  const lines = fc.array(
    line.map((one) => ({ ...one, item_subtotal: one.item_price * one.item_qty })),
    { maxLength: 12 },
  )
  // As a percentage this goes up to 500, so the cap is tested as well.
  const value = fc.integer({ min: 0, max: 5000 }).map((tenths) => String(tenths / 10))
  const discount = fc.record({
    discount_type: pick('0', '1', '2', '3'),
    'discount-percent': value,
    discount_sp: pick('0', '1'),
  })
  const anyCoupon = fc.record({
    coupon_code: pick('', 'TEA'),
    discount_type: pick('0', '1', '2'),
    discount_val: value,
    with_vip: pick('0', '1'),
    with_sale: pick('0', '1', '2'),
    item_id_json: fc.constant(listed.item_id_json),
    coupon_buyup: value,
    coupon_buyup_type: pick('0', '1'),
  })

  it('takes no more off than there is, in whole cents, whatever the order of the lines', () => {
    fc.assert(
      fc.property(lines, discount, anyCoupon, fc.boolean(), value, (cart, own, ticket, cutsFraction, otherFee) => {
        const given = sale(cart, own, ticket, { cutsFraction, otherFee })
        const result = totals(given)
        for (const type of saleTypes) {
          const [off, more] = [result.discount[type], result.coupon_discount[type]]
          expect(Math.min(off, more)).toBeGreaterThanOrEqual(0)
          // Compared in cents, because the sum of two decimal amounts can land just above the
          // total.
          expect(cents(off) + cents(more)).toBeLessThanOrEqual(cents(given.sums[type].total))
          // The string form reveals noise or an exponent that a numeric comparison would let
          // through.
          for (const one of [off, more]) expect(String(one)).toMatch(/^\d+(\.\d{1,2})?$/)
        }
        expect(result.grand).toMatch(/^-?\d+\.\d$/)
        // Adding in another order can change the last digits of a floating-point sum, and none of
        // that may reach the result.
        expect(totals(sale([...cart].reverse(), own, ticket, { cutsFraction, otherFee }))).toEqual(result)
      }),
    )
  })
})
