/*
 * Checks how the service's answer becomes gift lines, and whether chosen sets fit what the cart
 * has earned. Both functions work on their arguments alone, so plain objects are enough and
 * nothing is mocked.
 */
import { describe, expect, it } from 'vitest'
import type { GiftRule } from '../sale/types.ts'
import { type GiftStock, giftLines, pickerMet } from './gifts.ts'

const rule = (fields: Partial<GiftRule>) => ({ id: '7', parents_id: '1', item_type: '0', ...fields }) as GiftRule
const stock = (item_qty: number, oversale = 0) => ({ id: '9', item_qty, oversale }) as GiftStock

describe('gift lines', () => {
  const gifts = (item_qty: number, qty: number, oversale = 0) => ({
    store_product_stock_list: { 7: [stock(item_qty, oversale)] },
    get_products: {
      7: [
        { stock_id: '9', qty },
        { stock_id: '10', qty },
      ],
    },
    store_discount_product_list: { 7: rule({}) },
  })

  // The numbers are stock, pieces per set, sets, pieces held by the goods, oversale and the
  // expected quantity. With 3 held and 2 given, 5 exceeds the stock of 4, so there is no line
  // unless oversale is on.
  it.each([
    ['a rule reached 3 times that gives 2', 99, 2, '3', 0, 0, 6],
    ['4 in stock, 3 in the cart, 2 given', 4, 2, '1', 3, 0, undefined],
    ['the same product, sold beyond its stock', 4, 2, '1', 3, 1, 2],
    ['5 in stock, 5 given', 5, 5, '1', 0, 0, 5],
    ['5 in stock, 6 given', 5, 6, '1', 0, 0, undefined],
    ['no set chosen', 5, 1, '0', 0, 0, undefined],
  ])('%s', (_, inStock, qty, sets, held, oversale, given) => {
    expect(giftLines(gifts(inStock, qty, oversale), { 7: sets }, { 9: held }).d_9?.item_qty).toBe(given)
  })

  it('of one product that two rules give are one line, in the name of the later rule', () => {
    const head = {
      store_product_stock_list: { 7: [stock(9)], 8: [stock(9)] },
      get_products: { 7: [{ stock_id: 9, qty: 1 }], 8: [{ stock_id: 9, qty: 2 }] },
    }
    const lines = giftLines(
      { ...head, store_discount_product_list: { 7: rule({}), 8: rule({ id: '8', parents_id: '7' }) } },
      { 7: 1, 8: 1 },
      {},
    )
    expect(Object.keys(lines)).toEqual(['d_9'])
    // The quantities add up, 1 + 2 = 3, while the other fields come from rule 8, which is handled
    // last.
    expect(lines.d_9).toMatchObject({ item_qty: 3, dp_id: '8', parents_id: '7', discount_product: 1, item_subtotal: 0 })
  })
})

it.each([
  [['1', '1'], 100, true],
  [['2', '1'], 100, false],
  [['', '0'], 100, false],
  [['-1', '1'], 100, false],
  [['1', '1.5'], 1000, false],
  [['1', '0'], '50', true],
])('sets %j of 50 and 30 out of %s: %s', ([first, second], progress, met) => {
  const rows = [
    { sets: first!, buyup: '50' },
    { sets: second!, buyup: 30 },
  ]
  expect(pickerMet(rows, progress)).toBe(met)
})
