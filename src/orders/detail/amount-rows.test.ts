/*
 * Checks the rows by the text that staff read: each case draws a partial order, strips the markup
 * and compares the lines in their order on screen.
 */
import { expect, it } from 'vitest'
import { store } from '../../lib/store/store.ts'
import type { OrderAmounts } from '../order.ts'
import { amountRows } from './amount-rows.ts'

/**
 * The end of the label cell becomes a space before the other tags go, or label and amount would
 * run together. Spaces after a dollar sign are dropped.
 */
const read = (order: Partial<OrderAmounts>) =>
  amountRows(order as OrderAmounts).map(({ markup }) =>
    markup
      .replace('</th>', ' ')
      .replace(/<[^>]*>/g, '')
      .replace(/\$ +/g, '$'),
  )

it('lists the amounts of an order as the receipt does, and leaves out discounts and fees of 0', () => {
  store.set('getToken', 'T')
  store.set('clang', '_en')
  expect(read({ total_price: '1,234.50', shipping_fee: null as never })).toEqual([
    'Delivery fee $0.00',
    'Total $1,234.50',
  ])
  // A negative `qc_discount` keeps its minus sign in the brackets, while a `payment_fee` of -5
  // reads ($5.00).
  expect(
    read({
      ...{ vip_discount: 5, vip_lvname: 'Gold', vip_offer: 10, coupon_discount: '7', coupon_code: 'TEA' },
      ...{ qc_discount: -3, payment_fee: -5, plastic_bag_charge: 1, pos_discount: 2, other_fee: -10 },
      ...{ shipping_fee: 20, discount_shipping_fee: 4, total_price: 100, voucher_val: 30, discard_floor: 0.4 },
    }),
  ).toEqual([
    'Gold(10% OFF) ($5.00)',
    'Coupon(TEA) ($7.00)',
    'Additional charges ($-3.00)',
    'Plastic bag charges ($1.00)',
    'Payment processing fee ($5.00)',
    'Discounts ($2.00)',
    'Other expenses $-10.00',
    'Delivery fee $20.00',
    'Delivery fee discount ($4.00)',
    'Total $100.00',
    'Use voucher ($30.00)',
    'Adjustment (-$0.40)',
  ])
  // With the signs swapped, both fields get their other label. `slice` cuts off the delivery fee
  // and total, which are there for every order.
  expect(read({ payment_fee: 5, qc_discount: 3 }).slice(0, 2)).toEqual([
    'Discounts ($3.00)',
    'Payment procedure exemption ($5.00)',
  ])
})
