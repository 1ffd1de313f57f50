/*
 * Checks the fee for goods that come back in one return or several. `order` builds a small order
 * from prices and quantities, and `fees` plays the returns one after another on the same line
 * objects. What carries over between them is `return_val`, so each case starts from an order of
 * its own.
 */
import { expect, it } from 'vitest'
import type { OrderAmounts, OrderLine } from '../orders/order.ts'
import { returnables } from './return-line.ts'
import { suggestedFee } from './suggested-fee.ts'

type Sold = [price: number, quantity: number, more?: Partial<OrderLine>]

const order = (sold: Sold[], amounts: Partial<OrderAmounts>) => ({
  amounts: amounts as OrderAmounts,
  lines: Object.fromEntries(
    sold.map(([item_price, item_qty, more], at) => [
      `A-${at}`,
      {
        item_price,
        item_qty,
        item_subtotal: item_price * item_qty,
        super_price: '0',
        return_val: 0,
        ...more,
      } as OrderLine,
    ]),
  ),
})

/** Takes the lines' pieces back in several returns, and gives the fee of each. */
function fees({ lines, amounts }: ReturnType<typeof order>, returns: number[][]): number[] {
  return returns.map((quantities) => {
    const rows = returnables(lines, {}).map((row) => {
      // The key ends in the line's index in `sold`, so `A-1` takes the second quantity. A line
      // without a quantity stays unticked.
      const quantity = quantities[Number(row.key.slice(2))] ?? 0
      return { ...row, quantity, ticked: quantity > 0 }
    })
    const fee = suggestedFee({ lines, amounts }, rows)
    // This has to follow the fee, which reads `return_val` as the pieces of earlier returns.
    for (const { line, quantity, ticked } of rows) if (ticked) line.return_val = Number(line.return_val) + quantity
    return fee
  })
}

/**
 * Only '0' marks a regular price, so neither 1 nor an empty mark shares in a member's level.
 */
const special = { super_price: 1 }
const redeemed = { super_price: '' }
const gift = { item_subtotal: 0 }

// For three pieces at 10 with a coupon of 10, 20 is paid. One piece is worth 6.66, cut to 6.60, so
// its fee is 3.40. Two are worth 13.30, so the second return gives back 6.70 and its fee is 3.30.
it.each<[string, Sold[], Partial<OrderAmounts>, returns: number[][], fees: number[]]>([
  ['no discount', [[33.3, 3]], {}, [[1], [2]], [0, 0]],
  ['a member’s level', [[68, 3]], { vip_discount: 20.4 }, [[1], [2]], [6.8, 13.6]],
  [
    'a level, special prices apart',
    [
      [100, 1],
      [100, 1, special],
    ],
    { vip_discount: 10 },
    [[0, 1], [1]],
    [0, 10],
  ],
  [
    'a level, what points were spent on apart',
    [
      [100, 1],
      [60, 1, redeemed],
    ],
    { vip_discount: 10 },
    [[1], [0, 1]],
    [10, 0],
  ],
  [
    'staff’s discount and a coupon',
    [
      [60, 1],
      [40, 1],
    ],
    { pos_discount: 10, coupon_discount: '10' },
    [[1], [0, 1]],
    [12, 8],
  ],
  [
    'a level and a coupon',
    [
      [100, 1],
      [100, 1],
    ],
    { vip_discount: 20, coupon_discount: 30 },
    [[1], [0, 1]],
    [25, 25],
  ],
  ['a third of ten cents', [[10, 3]], { coupon_discount: 10 }, [[1], [1], [1]], [3.4, 3.3, 3.3]],
  ['odd cents', [[9.99, 1]], { coupon_discount: 0.5 }, [[1]], [0.49]],
  [
    'a gift that has a price',
    [
      [50, 1],
      [20, 1, gift],
    ],
    {},
    [[0, 1], [1]],
    [20, 0],
  ],
  ['all of it for nothing', [[50, 2]], { pos_discount: 100 }, [[1], [1]], [50, 50]],
])('takes off what was never paid: %s', (_, sold, amounts, returns, expected) => {
  expect(fees(order(sold, amounts), returns)).toEqual(expected)
})
