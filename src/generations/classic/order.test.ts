/*
 * Feeds one discount at a time through `order_requests` and checks the kind that the request
 * carries; `disval` has to pass unchanged. A '3', or a kind with a value of 0, becomes '2', while
 * an empty kind stays empty even though its value is 0 too.
 */
import { expect, it } from 'vitest'
import { order_requests } from './order.ts'

it.each([
  ['none, after a sale that had one', '0', '0', '2'],
  ['a member’s', '3', '10', '2'],
  ['a member’s that staff have chosen', '2', '10', '2'],
  ['a typed percentage', '0', '10', '0'],
  ['a typed amount', '1', '5', '1'],
  ['one that a coupon has replaced', '', 0, ''],
])('tells the kind of a discount in the older words: %s', (_, discount_type, disval, told) => {
  const [request] = order_requests({ discount_info_array: { 0: { discount_type, disval } } }, {})
  expect(request!.fields.discount_info_array).toEqual({ 0: { discount_type: told, disval } })
})
