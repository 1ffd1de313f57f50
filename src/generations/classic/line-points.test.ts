/*
 * Follows one line's points from a sale to a return: the sale is sent, read back as a past order,
 * and one piece of it is returned and sent again.
 */
import { expect, it } from 'vitest'
import type { OrderLine } from '../../orders/order.ts'
import { returnLine } from '../../returns/return-line.ts'
import { giving } from '../../sale/points.ts'
import type { Cart } from '../../sale/types.ts'
import { order_requests, readPoints } from './line-points.ts'

it('gives the points back that the returned pieces took', () => {
  giving.exact = true
  // Three pieces at 20 points each are sent as 60. `readPoints` divides 60 by 3 again, so one
  // returned piece is sent with 20, and with 4.5 / 3 = 1.5 points earned, both positive although
  // the quantity is -1.
  const sold = { 'A-9': { item_qty: 3, item_ptu: 20, item_ptu_total: 60, item_pt: 4.5 } } as unknown as Cart
  const sent = (cart: Cart) =>
    order_requests({ discount_info_array: {} }, cart)[0]!.fields.cart_list as Record<string, OrderLine>
  const order_product = sent(sold)
  expect(order_product['A-9']).toMatchObject({ item_ptu: 60, item_pt: 4.5 })
  readPoints({ order_product })
  const row = { key: 'B-9', line: order_product['A-9']!, left: 3, quantity: 1, ticked: true }
  expect(sent({ 'B-9': returnLine(row, '7') })['B-9']).toMatchObject({ item_qty: -1, item_ptu: 20, item_pt: 1.5 })
})
