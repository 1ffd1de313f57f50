/*
 * Checks `amountDue` against a table: each row overrides some fields of one unpaid order and gives
 * the way to pay and the amount still due.
 */
import { expect, it } from 'vitest'
import type { OrderSummary } from './order.ts'
import { amountDue } from './paid.ts'

const order = { payment_status: 'A', checkout_price: '80.10', total_price: 100, order_type: 0 } as OrderSummary

// With a total of 100, a part payment of 80.10 leaves 19.9 for order type 3. A sum of 248.0 for a
// whole sale is capped at 100, and a total of -56.00 gives 0, not a negative amount.
it.each<[string, Partial<OrderSummary>, string, number]>([
  ['on delivery', { pay_way: 'dona' }, 'dona', 80.1],
  [
    'on delivery, after a deposit',
    { pay_way: 'dona', pay_array: '{"現金支付":"80.1","貨到支付":"19.9"}' },
    'dona',
    19.9,
  ],
  ['on delivery, paid by now', { pay_way: 'dona', payment_status: 'C' }, 'OK', 0],
  ['the rest of a purchase', { payment_status: 'P', order_type: '3' }, 'dona', 19.9],
  ['the rest of other goods', { payment_status: 'P' }, 'OK', 0],
  ['partly on delivery', { pay_way_text: '信用卡+貨到支付', pay_array: '{"貨到支付":"30.5"}' }, 'dona', 30.5],
  ['partly on delivery, nobody knows how much', { pay_way_text: '貨到支付', pay_array: 'null' }, 'OK', 0],
  ['one of two orders of a sale, on delivery', { pay_way: 'dona', pay_array: '{"貨到支付":"248.0"}' }, 'dona', 100],
  ['the one with the discounts of both', { pay_way: 'dona', total_price: '-56.00' }, 'dona', 0],
  ['by bank transfer', { pay_way: 'tt' }, 'tt', 80.1],
  ['by a transfer that is being looked at', { pay_way: 'tt', payment_status: 'B' }, 'OK', 0],
])('knows what is still to be collected: %s', (_, change, way, due) => {
  expect(amountDue({ ...order, ...change })).toEqual({ way, due })
})
