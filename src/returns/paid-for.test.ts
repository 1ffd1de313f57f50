/*
 * Checks what customers get back for goods that were sold with discounts. `order` builds an order
 * from short tuples, `returnables` turns its lines into rows, and `paidFor` or `atPaidPrice` works
 * out the money. Where a case has several returns, each adds its pieces to `return_val` of the
 * order's own lines, so the next one starts from there and their order matters. The last table is
 * about sales that became several orders, for which only a likely sum is known.
 */
import { expect, it } from 'vitest'
import { amount_round, sumAmounts } from '../lib/money.ts'
import type { OrderAmounts, OrderLine } from '../orders/order.ts'
import { atPaidPrice, paidFor } from './paid-for.ts'
import { returnables } from './return-line.ts'

type Sold = [price: number, quantity: number, more?: Partial<OrderLine>]

/**
 * The keys end in the line's position, which `fees` reads back. The spread of `amounts` comes
 * last, so a case that sets `checkout_price` to undefined does lose the default, which would
 * otherwise be the order's own total.
 */
const order = (sold: Sold[], amounts: Partial<OrderAmounts>) => ({
  amounts: { total_price: 0, checkout_price: amounts.total_price ?? 0, ...amounts } as OrderAmounts,
  lines: Object.fromEntries(
    sold.map(([item_price, item_qty, more], at) => [
      `A-${at}`,
      {
        item_price,
        item_qty,
        item_subtotal: item_price * item_qty,
        item_type: '0',
        super_price: '0',
        stock_id: String(at),
        return_val: 0,
        ...more,
      } as OrderLine,
    ]),
  ),
})

/** Takes the lines' pieces back in several returns, and gives the fee of each; '?' where the order doesn't tell it. */
function fees({ lines, amounts }: ReturnType<typeof order>, returns: number[][], cuts = false): (number | '?')[] {
  return returns.map((quantities) => {
    const rows = returnables(lines, {}).map((row) => {
      // `returnables` leaves out lines with no pieces left, so a row's index can't be used. With
      // `[[1], [0, 1]]`, a first line of one piece is gone by the second return and row `B-1`
      // comes first, but its key still leads to the second quantity.
      const quantity = quantities[Number(row.key.slice(2))] ?? 0
      return { ...row, quantity, ticked: quantity > 0 }
    })
    const { fee, isCertain } = paidFor({ lines, amounts }, rows, cuts)
    // The rows hold the order's own line objects, so this reaches the next `returnables` and
    // `paidFor`. Before `paidFor`, it would count the same pieces twice.
    for (const { line, quantity, ticked } of rows) if (ticked) line.return_val = Number(line.return_val) + quantity
    return isCertain ? fee : '?'
  })
}

const special = { super_price: 1 }
const redeemed = { super_price: '' }
const consigned = { cs_id: '7' }
/** What the customer paid for all orders of the sale. */
const paidInAll = (total: number) => ({ checkout_price: total, pay_array: JSON.stringify({ 現金支付: total }) })
const ahead = { item_type: '1' }
const gift = { item_subtotal: 0 }

// Each inner array of returns is one return, with a quantity for each line. Three pieces at $10
// less $10 show why sums are worked out for all returned pieces: $20 was paid, which gives 6.70,
// 13.30 and 20.00 after one, two and three pieces. The returns pay 6.70, 6.60 and 6.70, so the
// fees are 3.3, 3.4 and 3.3.
it.each<[string, Sold[], Partial<OrderAmounts>, returns: number[][], fees: (number | '?')[]]>([
  ['no discount', [[33.3, 3]], {}, [[1], [2]], [0, 0]],
  ['a member’s level', [[68, 3]], { vip_discount: 20.4 }, [[1], [2]], [6.8, 13.6]],
  [
    'a level, but not on special prices',
    [
      [100, 1],
      [100, 1, special],
    ],
    { vip_discount: 10 },
    [[0, 1], [1]],
    [0, 10],
  ],
  [
    'a level, but not on goods that points paid for',
    [
      [100, 1],
      [60, 1, redeemed],
    ],
    { vip_discount: 10 },
    [[1], [0, 1]],
    [10, 0],
  ],
  [
    'a level, where the service sends no marks but of special prices',
    [
      [110, 1, { super_price: undefined }],
      [60, 1, redeemed],
      [50, 1, special],
    ],
    { vip_discount: 17 },
    [[1], [0, 1], [0, 0, 1]],
    [11, 6, 0],
  ],
  [
    'prices that the till rounds',
    [
      [34.99, 1],
      [39.99, 1],
    ],
    {},
    [[1], [0, 1]],
    [0, 0],
  ],
  [
    'staff’s discount',
    [
      [60, 1],
      [40, 1],
    ],
    { pos_discount: 20 },
    [[1], [0, 1]],
    [12, 8],
  ],
  [
    'staff’s discount, which may have been for regular prices alone',
    [
      [68, 1],
      [180, 1, special],
    ],
    { pos_discount: 34 },
    [[1], [0, 1]],
    ['?', '?'],
  ],
  ['a level and a coupon', [[100, 2]], { vip_discount: 20, coupon_discount: 30 }, [[1], [1]], [25, 25]],
  [
    'a coupon, which may have been for one product alone',
    [
      [60, 1],
      [40, 1],
    ],
    { coupon_discount: '10' },
    [[1], [0, 1]],
    ['?', '?'],
  ],
  ['a third of ten cents', [[10, 3]], { coupon_discount: 10 }, [[1], [1], [1]], [3.3, 3.4, 3.3]],
  ['odd cents', [[9.99, 1]], { coupon_discount: 0.5 }, [[1]], [0.49]],
  [
    'odd cents that were paid online',
    [[73.8, 1]],
    { coupon_discount: 7.38, total_price: 66.42, ...paidInAll(66.42) },
    [[1]],
    [7.4],
  ],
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
  ['the whole price', [[50, 2]], { pos_discount: 100 }, [[1], [1]], [50, 50]],
  [
    'a level’s percentage for goods from stock, and another one for pre-sale goods',
    [
      [68, 1],
      [220, 2, ahead],
    ],
    { vip_offer: 10, vip_discount: 28.8 },
    [[1], [0, 1]],
    [6.8, 11],
  ],
  [
    'a discount on one of two sale types',
    [
      [68, 1],
      [220, 1, ahead],
    ],
    { pos_discount: 34 },
    [[1], [0, 1]],
    ['?', '?'],
  ],
  [
    'a discount on one of two sale types, when all comes back',
    [
      [68, 1],
      [220, 1, ahead],
    ],
    { pos_discount: 34 },
    [[1, 1]],
    [34],
  ],
  [
    'a consignor’s goods, and nobody knows what else was sold',
    [[180, 1, consigned]],
    { checkout_price: undefined },
    [[1]],
    ['?'],
  ],
  [
    'a consignor’s goods, sold with others',
    [[180, 1, consigned]],
    { total_price: 180, ...paidInAll(203) },
    [[1]],
    ['?'],
  ],
  [
    'a consignor’s goods, sold with others that cost less than was taken off',
    [[1680, 1, consigned]],
    { total_price: 1680, ...paidInAll(1573.2) },
    [[1]],
    ['?'],
  ],
  [
    'a consignor’s goods, sold alone',
    [[180, 1, consigned]],
    { pos_discount: 45, total_price: 135, ...paidInAll(135) },
    [[1]],
    [45],
  ],
  [
    'a discount that was about a consignor’s goods as well',
    [[68, 1]],
    { pos_discount: 45, total_price: 23, ...paidInAll(203) },
    [[1]],
    ['?'],
  ],
  [
    'a coupon, paid in part by a voucher that the payment doesn’t name',
    [[68, 1]],
    { coupon_discount: 6.8, total_price: 61.2, checkout_price: 11.2 },
    [[1]],
    [6.8],
  ],
  [
    'a discount that came after a coupon had paid the whole price',
    [[68, 1]],
    { pos_discount: 34, total_price: 34, ...paidInAll(68), checkout_price: 34 },
    [[1]],
    [34],
  ],
  [
    'a level, which never counts for a consignor’s goods',
    [[68, 1]],
    { vip_discount: 6.8, total_price: 61.2, ...paidInAll(241.2) },
    [[1]],
    [6.8],
  ],
])('takes off what was never paid: %s', (_, sold, amounts, returns, expected) => {
  expect(fees(order(sold, amounts), returns)).toEqual(expected)
})

const two = (one: number, other: number): Sold[] => [
  [one, 1],
  [other, 1],
]
// Goods of $143 less 14.3 and 0.7 cost $128. The first line's share is about $60.87, so $61 comes
// back and the fee is 7. The second gets the other $67, a fee of 8. Without the cut in the order,
// $128.70 was paid, and the limit of $128 keeps the second return from paying $68.
it.each<[string, Sold[], Partial<OrderAmounts>, fees: number[]]>([
  ['a level', two(68, 75), { vip_discount: 14.3, discard_floor: 0.7 }, [7, 8]],
  ['cents, of which the till would cut off too many', two(34.99, 39.99), { discard_floor: 0.98 }, [-0.01, 0]],
  ['cents that were paid', two(68, 75), { vip_discount: 14.3 }, [7, 8]],
])('pays back in several returns what was paid, in whole dollars: %s', (_, sold, amounts, off) => {
  expect(fees(order(sold, amounts), [[1], [0, 1]], true)).toEqual(off)
})

it('pays back on a screen without a fee what was paid, and no ten cents more in several returns', () => {
  const sold = order(
    [
      [130, 2],
      [9.9, 3, special],
    ],
    { vip_discount: 26, discard_floor: 0.7 },
  )
  const refunds = [
    [0, 1],
    [1, 1],
    [1, 1],
  ].map((quantities) => {
    const rows = returnables(sold.lines, {}).map((row, at) => ({ ...row, quantity: quantities[at]!, ticked: true }))
    // A row of 0 pieces would sort last and take the place of the one whose price makes up for the
    // rounding.
    const back = atPaidPrice(
      sold,
      rows.filter(({ quantity }) => quantity),
    )
    // `atPaidPrice` returns copies of the lines, so the count must go to `rows`, which hold the
    // order's own.
    for (const { line, quantity } of rows) line.return_val = Number(line.return_val) + quantity
    return amount_round(sumAmounts(back.map(({ line, quantity }) => Number(line.item_price) * quantity)))
  })
  // All pieces returned so far are worth 9.9, then 136.4, then 263, and each refund is the
  // difference.
  expect([refunds, sumAmounts(refunds)]).toEqual([[9.9, 126.5, 126.6], 263])
})

const apart = { total_price: 43.2, ...paidInAll(43.2), checkout_price: 223.2 }
// The 24.8 are 10 % of $248: this order's $68 and $180 in the sale's other orders. So 6.8 of them
// fall on the $68. A consignor's order of $180 in a sale of $124 is cut to 124.
it.each<[string, Sold, Partial<OrderAmounts>, number]>([
  ['10 % off', [68, 1], { pos_discount: 24.8, ...apart }, 61.2],
  ['10 % off, paid in part', [68, 1], { pos_discount: 24.8, ...apart, ...paidInAll(223.2), checkout_price: 20 }, 61.2],
  ['half the price', [68, 1], { pos_discount: 124, total_price: -56, checkout_price: 124 }, 34],
  ['at no more than was paid for all', [180, 1, consigned], { total_price: 180, checkout_price: 124 }, 124],
])(
  'knows what is likely for one of several orders of a sale, also once its payment was changed: %s',
  (_, sold, amounts, likely) => {
    // `paidFor` matches rows and paid sums by line object, so the rows must be made from the very
    // `lines` that it gets.
    const { lines, ...one } = order([sold], amounts)
    const rows = returnables(lines, {}).map((row) => ({ ...row, ticked: true }))
    expect(paidFor({ lines, ...one }, rows)).toMatchObject({ paid: likely, isCertain: false })
  },
)
