/*
 * Tests how `reprice` works out prices, special-price marks and points from small made-up carts.
 * The builders `item`, `line` and `tier` fill in a common base, so that each case states only what
 * differs from it. Most price cases go through `priced`, which supplies neutral pricing and picks
 * three values from the line under `A-1`; that line must therefore be in the cart. The last two
 * tables call `reprice` directly, because they look at points or at the whole cart.
 */
import { describe, expect, it } from 'vitest'
import type { PriceList } from '../products/prices.ts'
import type { Cart, CartLine, StockRecord } from '../sale/types.ts'
import { reprice, type Tier } from './reprice.ts'

/**
 * The base product costs 20 on list '' and 15 on list '1', where it is marked as special. On list
 * '2' its -1 stands for no price, so the web price of 22 applies.
 */
const item = (more: Partial<StockRecord> = {}) =>
  ({
    id: '1',
    shop_price0: '20',
    shop_price1: '15',
    shop_price2: '-1',
    now_price: '22',
    super_shopprice0: '0',
    super_shopprice1: '1',
    cs_id: '0',
    item_type: '0',
    member_price: '-1',
    member_lv_price: '',
    ...more,
  }) as StockRecord
/**
 * The old price of 7 differs from all of the base product's prices. A 7 in a result therefore
 * shows that the line kept its price.
 */
const line = (more: Partial<CartLine> = {}) =>
  ({ stock_id: '1', item_id: '9', item_qty: 1, item_price: 7, super_option_total: 0, ...more }) as CartLine
/**
 * The product id must be the one that `line` uses, or no tier would ever fit.
 */
const tier = (min_qty: number, dc_type: number, dc_val: string): Tier => ({ item_id: '9', min_qty, dc_type, dc_val })

const noPoints = { save_pt: '0', unit_price: '' }

/** Price, amount and special-price mark of the line under `A-1`. */
function priced(cart: Cart, record: StockRecord | undefined, pricing: Partial<Parameters<typeof reprice>[2]> = {}) {
  // Without a record the map is empty, as if the catalogue lacked the product.
  const items = new Map(record && [['1', record]])
  // The defaults mean a walk-in customer, no quantity prices and no rounding. `pricing` comes
  // last, so a case can replace each of them.
  const { item_price, item_subtotal, super_price } = reprice(cart, items, {
    list: '',
    tiers: [],
    wholeDollars: false,
    points: noPoints,
    ...pricing,
  })['A-1']!
  return [item_price, item_subtotal, super_price]
}

// The titles continue this text, as in "a line costs less by an amount".
describe('a line costs', () => {
  // The first tier that fits wins, so the larger quantity stands first: 5 pieces cost 10 % less,
  // 18 instead of 20, and 10 pieces cost 8 each.
  const tiers = [tier(10, 0, '8.00'), tier(5, 1, '10')]
  // Each case ends with the expected unit price, amount and mark. For 12.5 % off 100, the factor
  // 0.875 is rounded to 0.88, which gives 88. An amount of 0.333 off 19.99 leaves 19.657, so
  // 19.66. Three pieces at 10.1 must give 30.3, which plain multiplication of the decimals misses.
  // With 4.7 off 1, the price of -3.7 is cut to -3, not -4. The member's 9 beats the tier's 18, so
  // the tier's special mark no longer applies.
  it.each<[string, Partial<CartLine>, Partial<StockRecord>, Parameters<typeof priced>[2], unknown[]]>([
    ['what the list says, with its options', { item_qty: 3, super_option_total: 2.5 }, {}, {}, [22.5, 67.5, '0']],
    ['the web price where the list has none', {}, {}, { list: '2' }, [22, 22, undefined]],
    ['a special price on another list', {}, {}, { list: '1' }, [15, 15, '1']],
    ['a special price, always, when it is a consignor’s', {}, { cs_id: '7' }, {}, [20, 20, 1]],
    ['the first tier that fits', { item_qty: 12 }, {}, { tiers: [tier(5, 1, '10'), tier(10, 0, '8')] }, [18, 216, '0']],
    ['less by a factor of two decimals', {}, { shop_price0: '100' }, { tiers: [tier(1, 1, '12.5')] }, [88, 88, '0']],
    ['less by an amount', {}, { shop_price0: '19.99' }, { tiers: [tier(1, 2, '0.333')] }, [19.66, 19.66, '0']],
    ['no more than whole cents', { item_qty: 3 }, { shop_price0: '10.1' }, {}, [10.1, 30.3, '0']],
    ['the list’s price if a tier is higher', { item_qty: 5 }, {}, { tiers: [tier(1, 0, '21')] }, [20, 20 * 5, '0']],
    ['a special price by its tier', { item_qty: 5, super_wholesale_price: 1 }, {}, { tiers }, [18, 90, 1]],
    [
      'a member’s price if that is lower still, and then it isn’t special',
      { item_qty: 5, super_wholesale_price: 1 },
      { member_lv_price: '9', member_price: '12' },
      { tiers, levelRate: () => 5 },
      [9, 45, '0'],
    ],
    [
      'the price of members without a level',
      {},
      { member_lv_price: '9', member_price: '12' },
      { levelRate: () => 0 },
      [12, 12, '0'],
    ],
    ['the list’s price if a member’s is higher', {}, { member_price: '95' }, { levelRate: () => 0 }, [20, 20, '0']],
    [
      'what was typed, also after it was cut to whole dollars',
      { price_change: 1, nowprice: 12.5, item_price: 12, item_qty: 2 },
      {},
      { tiers: [tier(1, 0, '1')] },
      [12.5, 25, '0'],
    ],
    [
      'whole dollars, also when typed',
      { price_change: 1, nowprice: 12.5, item_price: 12.5 },
      {},
      { wholeDollars: true },
      [12, 12, '0'],
    ],
    [
      'whole dollars toward zero',
      {},
      { shop_price0: '1' },
      { tiers: [tier(1, 2, '4.7')], wholeDollars: true },
      [-3, -3, '0'],
    ],
    [
      'what its step says when it is paid with points',
      {
        pt_use_val: 1,
        pt_use_status: 2,
        pt_use_pay: 50,
        now_step: 2,
        pt_use_json: '{"step_amount":10}',
        super_option_total: 1,
      },
      {},
      { tiers: [tier(1, 0, '1')] },
      [31, 31, ''],
    ],
    ['thousands, as some write them', {}, { shop_price0: '1,234.00' }, {}, [1234, 1234, '0']],
    ['what it cost before where nobody can read its price', { super_price: 0 }, { shop_price0: 'N/A' }, {}, [7, 7, 0]],
    [
      'what the list says where a tier or a member’s price can’t be read',
      { item_qty: 10 },
      { member_price: 'N/A' },
      { tiers: [tier(5, 0, 'N/A'), tier(5, 1, ''), tier(10, 0, '8')], levelRate: () => 0 },
      [8, 80, '0'],
    ],
  ])('%s', (_, held, record, pricing, expected) => {
    expect(priced({ 'A-1': line(held) }, item(record), pricing)).toEqual(expected)
  })

  it('what it cost before when the catalogue lacks it', () => {
    // The unit price stays at 7, but the amount is still worked out anew: 2 × 7 = 14.
    expect(priced({ 'A-1': line({ item_qty: 2, super_price: 0 }) }, undefined)).toEqual([7, 14, 0])
  })

  it('less when other lines of the product add up to a tier, but not those taken back', () => {
    // Only 4 + 3 = 7 pieces count, enough for the tier from 5 on. With the 5 returned ones taken
    // off, 2 would be left and the price would stay at 20.
    const cart = { 'A-1': line({ item_qty: 4 }), 'A-2': line({ item_qty: 3 }), 'B-3': line({ item_qty: -5 }) }
    expect(priced(cart, item(), { tiers })[0]).toBe(18)
  })

  it('the same when one more piece was a gift', () => {
    // The gift would make it 5 pieces and reach the tier. Without it, 4 are too few.
    const cart = { 'A-1': line({ item_qty: 4 }), d_1: line({ item_qty: 1, discount_product: 1 }) }
    expect(priced(cart, item(), { tiers })[0]).toBe(20)
  })
})

// The expected points are one for each full 10 dollars of the line: 3 × 15 = 45 gives 4, 3 × 20 =
// 60 gives 6, and 3 × 5 = 15 gives 1. In the first two cases the old `nowprice` is out of date and
// would give 6 and 0, so the new list price must be in place before the points are counted.
it.each<[string, Partial<CartLine>, PriceList, points: number]>([
  ['the list that it is sold from', { nowprice: 20 }, '1', 4],
  ['today’s price, when it is bought again', { nowprice: 2, item_pt_total: 1 }, '', 6],
  ['the price that somebody typed', { nowprice: 5, price_change: 1 }, '', 1],
])('earns the points of %s', (_, held, list, points) => {
  const cart = { 'A-1': line({ item_qty: 3, ...held }) }
  const pricing = { list, tiers: [], wholeDollars: false, points: { save_pt: '1', unit_price: '10' } }
  const records = new Map([['1', item({ pt_get: '-1' })]])
  expect(reprice(cart, records, pricing)['A-1']).toMatchObject({ item_pt: points, item_pt_total: points })
})

it.each([{ item_qty: -1 }, { addon_product: 1 }, { discount_product: 1 }])('leaves %o as it came', (kind) => {
  // The amount of 5 fits neither the old price nor the catalogue's, so any repricing of the line
  // would show.
  const cart = { 'A-1': line({ ...kind, item_subtotal: 5 }) }
  expect(
    reprice(cart, new Map([['1', item()]]), { list: '', tiers: [], wholeDollars: true, points: noPoints }),
  ).toEqual(cart)
})
