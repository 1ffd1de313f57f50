/*
 * Checks the price rules, order lines, coupon sums and points that this screen lays over the
 * classic ones. Most functions are called directly with small lines. `webPrice` looks products up
 * in the shared `items.main`, so a test that needs it fills that map first. The last test sends
 * lines through the whole of `reprice`.
 */
import { expect, it } from 'vitest'
import { reprice } from '../../cart/reprice.ts'
import { items } from '../../products/items.ts'
import type { CouponSlot } from '../../sale/slots.ts'
import type { CartLine, StockRecord } from '../../sale/types.ts'
import { markByList } from '../classic/prices.ts'
import { rules, sums, webPrice, withWebPrice } from './prices.ts'

it.each([
  ['a price of its own', '0', '60', 6000],
  ['a percentage with a half', '1', '12.5', 7000],
  ['an amount', '2', '5', 7500],
])('a quantity price is %s, off the web price', (_, dc_type, dc_val, price) => {
  const tier = { item_id: '9', min_qty: 5, dc_type, dc_val }
  // The first argument, 6800, is ignored, and the price starts from 80. So 12.5 percent off leaves
  // 7000 cents, and 5 off leaves 7500; from 68 they would be 5950 and 6300.
  expect(rules.tierPrice(6800, tier, { now_price: '80' } as StockRecord)).toBe(price)
})

it('an order tells the web price, or the one that staff have typed, and leaves gifts and returned goods as they are', () => {
  items.main = new Map([['7', { now_price: '72' } as StockRecord]])
  const line = { stock_id: '7', nowprice: '68', price_change: 0 } as CartLine
  const cart = { 'A-7': line, 'A-7_1': { ...line, price_change: 1 }, d_7: { ...line, nowprice: 0 }, 'B-7': line }
  const told = Object.entries(cart).map(([key, one]) => withWebPrice(one, key).nowprice)
  // Only keys that begin with `A-` are changed. `A-7` gets the web price 72, while `A-7_1` keeps
  // 68 because its price was typed.
  expect(told).toEqual(['72', '68', 0, '68'])
})

it('a coupon counts all variants of a listed product once, and no gifts', () => {
  const coupon = { with_sale: '2', item_id_json: '[{"item_id":9,"sub_id":1},{"item_id":9,"sub_id":2}]' } as CouponSlot
  const lines = [
    { item_id: '9', item_subid: '3', item_subtotal: 50, item_qty: 2 },
    { item_id: '9', item_subid: '1', item_subtotal: 30, item_qty: 1 },
    { item_id: '8', item_subid: '1', item_subtotal: 70, item_qty: 1 },
    { item_id: '9', item_subid: '1', item_subtotal: 0, item_qty: 1, discount_product: 1 },
  ] as CartLine[]
  // The first two lines count: 50 + 30 is 8000 cents, and 2 + 1 is 3 pieces. Variant 3 counts
  // although the coupon names only 1 and 2, and naming the product twice doesn't double the sum.
  // The gift would have made it 4 pieces.
  expect(sums.couponBase(coupon, { total: 0, qty: 0, regular: 0, regularQty: 0 }, lines)).toEqual([8000, 3])
})

it('gives points by the web price, and ignores marks of the goods that only later screens know', () => {
  const item = { id: '7', item_id: '7', now_price: '72', shop_price0: '68', super_shopprice0: '0', pt_get: '-1' }
  const told = { ...item, cs_id: '3', super_wholesale_price: '1' } as StockRecord
  items.main = new Map([['7', told]])
  const line = { item_id: '7', stock_id: '7', item_qty: 1, super_wholesale_price: '1' } as CartLine
  const tiers = [{ item_id: '7', min_qty: 1, dc_type: 0, dc_val: '60' }]
  const points = { save_pt: 1, unit_price: 10, priceOf: webPrice }
  markByList()
  const priced = (one: CartLine) =>
    reprice({ 'A-7': one }, items.main, { list: '', tiers, wholeDollars: false, points }, rules)['A-7']
  // The quantity price brings the line to 60, but points come from the web price: 72 at 10 a point
  // gives 7, where 60 would give 6.
  expect(priced(line)).toMatchObject({ item_price: 60, item_pt_total: 7, super_price: '0' })
  // Staff typed this price while another price list was chosen, on which the product has a special price.
  const typed = { ...line, price_change: 1, nowprice: 50, super_price: '1' } as CartLine
  // The typed price wins over the quantity price of 60, and the line's own mark stays, though the
  // product itself would now give "0".
  expect(priced(typed)).toMatchObject({ item_price: 50, super_price: '1' })
  // An older till has parked the line without a mark.
  expect(priced({ ...typed, super_price: '' })).toMatchObject({ item_price: 50, super_price: '0' })
})
