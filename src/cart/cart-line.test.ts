/*
 * Checks how a tapped product, the service's answer and the store's point rules become a cart
 * line: first the key that decides which line it joins, then the line's prices and points, and
 * last the parts of a package. The helpers build complete inputs around one stock record, so a
 * case names only what it changes. `added` gets undefined for a new line, or the held line when
 * more of the same is added.
 */
import { describe, expect, it } from 'vitest'
import type { AddonItem } from '../products/items.ts'
import type { CartLine, PackagePart, StockRecord } from '../sale/types.ts'
import { added, cartKey, type Known, packageParts, type Wanted } from './cart-line.ts'

const stock = {
  id: '1234',
  item_id: '9',
  shop_price0: '25',
  now_price: '27',
  item_o_price: '27',
  item_type: '0',
  cs_id: '0',
  pt_get: '-1',
  pt_use: '80',
  pt_use_status: '1',
  pt_use_pay: '50',
  pt_use_json: '{"step_pt":100,"step_amount":10,"pt_use_minpay":20}',
} as StockRecord
const wanted = (more: Partial<Wanted> = {}): Wanted => ({ item: stock, list: '', ...more })
const known = (more: Partial<Known> = {}): Known => ({
  store_product_stock_list: [stock],
  vela_product_list: [{}],
  ...more,
})
const rules = { save_pt: '1', unit_price: '10' }
const stepped = { ...stock, pt_use_status: '2' }
const addon = { ...stock, tile_id: '1234', ap_id: '61', addon_product_price: '9.9' } as unknown as AddonItem
const forMembers = { ...stock, item_type: '100', pt_get: undefined } as unknown as StockRecord
/**
 * Ids count up from 77, so cups(3, 1) is three of part 77 and one of part 78.
 */
const cups = (...units: number[]) => units.map((item_qty, i) => ({ stock_id: `${77 + i}`, item_qty })) as PackagePart[]

it.each<[string, Partial<Wanted>, PackagePart[], string]>([
  ['a sale', {}, [], 'A-1234'],
  ['a redemption', { redeemed: true }, [], 'pt-1234'],
  ['a step of a redemption', { redeemed: true, item: stepped, step: 3 }, [], 'pt3-1234'],
  ['an add-on', { addon }, [], 'ap-1234'],
  ['an add-on of a second offer', { addon: { ...addon, ap_id: '63', tile_id: '1234_63' } }, [], 'ap-1234_63'],
  ['options', { options: { key: ':01:12', text: '', total: 0 } }, [], 'A-1234:01:12'],
  ['a package, whose numbers a past order has as texts', {}, cups(2, 2), 'A-1234_77_78'],
  ['the same parts in other numbers', {}, cups(3, 1), 'A-1234_77_78x3x1'],
])('%s has its own key', (_, choice, parts, key) => {
  // The cart already holds the package with two of each part, written as texts. Numbers 2 and 2
  // must still match it and reuse its key, while 3 and 1 find the plain key taken by a different
  // package and append their quantities.
  const sold = cups(2, 2).map((part) => [part.stock_id, { ...part, item_qty: '2' }])
  const line = { package_items: Object.fromEntries(sold) }
  expect(cartKey(wanted(choice), parts, { 'A-1234_77_78': line as unknown as CartLine })).toBe(key)
})

// The plain key is free here, yet the longer one must win. Otherwise adding the same package again
// would open a second line beside its own.
it('finds the line of a package again when the one that had the plain key is gone', () => {
  const key = 'A-1234_77_78x3x1'
  expect(cartKey(wanted(), cups(3, 1), { [key]: {} as CartLine })).toBe(key)
})

describe('a product that is added', () => {
  it.each<[string, Partial<Wanted>, Partial<CartLine>]>([
    ['from the list', {}, { item_price: 25, item_pt_total: 2, item_ptu: 0 }],
    [
      'with options',
      { options: { key: ':01', text: '熱', total: 5 } },
      { nowprice: 25, item_price: 30, super_option_text: '熱' },
    ],
    ['for points', { redeemed: true }, { item_price: 50, item_ptu: 80, item_ptu_total: 80, pt_use_val: 1 }],
    ['as an add-on', { addon }, { item_price: 9.9, addon_product: 1, ap_id: '61', item_ptu: 0 }],
    ['for members, as an add-on', { addon, item: forMembers }, { item_price: 9.9, item_ptu: 80, item_pt: 0 }],
  ])('%s', (_, choice, expected) => {
    // Options raise item_price from 25 to 30 but leave nowprice at 25. An ordinary add-on costs no
    // points although its stock record has pt_use 80, while one for members does. The answer
    // carries the same type 0 record in both cases, so that difference comes from the tapped item.
    expect(added(undefined, 1, wanted(choice), known(), rules)).toMatchObject({ item_qty: 1, ...expected })
  })

  it('costs the points that the list of products for points says', () => {
    // The figure in the answer, 500, takes precedence over the 80 of pt_use, and the money part
    // stays at 50.
    const listed = { ...stock, product_pt_use: '500' }
    const line = added(undefined, 1, wanted({ redeemed: true }), known({ store_product_stock_list: [listed] }), rules)
    expect(line).toMatchObject({ item_price: 50, item_ptu: 500 })
  })

  it('at a step trades money for points', () => {
    const line = added(
      undefined,
      1,
      wanted({ redeemed: true, item: stepped, step: 2 }),
      known({ store_product_stock_list: [stepped] }),
      rules,
    )
    // A redemption without steps costs 50 and 80 points with these figures, so step 2 takes less
    // money and more points.
    expect(line).toMatchObject({ item_price: 30, item_ptu: 220, now_step: 2 })
  })

  it('joins its line, which keeps its prices and what staff have typed', () => {
    const first = added(undefined, 1, wanted(), known(), rules)
    const twice = added({ ...first, item_price: 22.5, arr_date: '週一' }, 1, wanted(), known(), rules)
    // The lowered price of 22.5 survives, giving 2 × 22.5 = 45, while item_subototal still uses 27
    // and gives 54. At 10 a point, 45 would earn only 4.5, so the 5 points show that the lowered
    // price doesn't reduce them here.
    expect(twice).toMatchObject({
      item_qty: 2,
      item_price: 22.5,
      item_subtotal: 45,
      item_subototal: 54,
      item_pt: 5,
      arr_date: '週一',
    })
    const byHand = added({ ...first, price_change: 1, nowprice: 20, item_price: 20 }, 1, wanted(), known(), rules)
    // A price set by hand also holds for the added piece: 2 × 20 = 40, not a return to 25.
    expect(byHand).toMatchObject({ nowprice: 20, item_subtotal: 40 })
    // The product's own arrival date replaces a typed remark.
    const dated = known({ vela_product_list: [{ arr_date: '2027-04-12' }] })
    expect(added({ ...first, arr_date: '週一' }, 1, wanted(), dated, rules).arr_date).toBe('2027-04-12')
  })

  it('earns nothing by price in a store without a price per point', () => {
    // Without a price per point there is nothing to divide by, and the result has to be 0 rather
    // than Infinity or NaN.
    expect(added(undefined, 1, wanted(), known(), { save_pt: '1', unit_price: '' }).item_pt).toBe(0)
  })

  it('earns unrounded points by what is paid on older sales screens', () => {
    const held = { ...added(undefined, 2, wanted(), known(), rules), item_price: 22.5 }
    // Two held and one added make 3 × 22.5 = 67.5, which at 10 a point is 6.75. With `exact` the
    // price paid counts and the fraction is kept.
    expect(added(held, 1, wanted(), known(), { ...rules, exact: true }).item_pt).toBe(6.75)
  })
})

it('builds a package in the service’s order, and not at all if a part is unknown', () => {
  // The two ids differ, so a part looked up by the wrong one wouldn't be found.
  const part = (id: string) => ({ ...stock, id, item_id: `i${id}` })
  const answer = known({
    vela_product_list: [{ package_items: '[{"item_id":"i78","setprice":"30"}]' }],
    store_product_stock_package_list: [part('78'), part('77')],
  })
  // An object lists keys like 77 and 78 in ascending order, so 78 can come first only by following
  // the answer. Part 77 has no entry in package_items and gets a setprice of 0.
  expect(packageParts({ 77: 4, 78: 1 }, answer)).toMatchObject([
    { stock_id: '78', item_qty: 1, setprice: '30' },
    { stock_id: '77', item_qty: 4, setprice: 0 },
  ])
  // One part missing from the answer voids the whole package. add() relies on undefined here to
  // tell staff, instead of selling an incomplete one.
  expect(packageParts({ 77: 4, 79: 1 }, answer)).toBeUndefined()
})
