/*
 * Checks the one request that a cart becomes for the earliest services. The catalogue is filled
 * first, because the keys of the lines are counted from it. The same cart is then sent without a
 * discount, with the remains of one, and with one that counts.
 */
import { expect, it } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import type { Fields } from '../../lib/service/service.ts'
import { items } from '../../products/items.ts'
import type { Cart, CartLine, StockRecord } from '../../sale/types.ts'
import { order_requests } from './order.ts'

it('sends a cart with the field names of the earliest services', () => {
  put(document.body, html`<input id="inputemail">`)
  // The place in this map gives a style its number: `101(M)` comes second, so its key is `i101s1`.
  // The id `8` is the product's own, so its key is `i8`.
  items.main = new Map(['101(S)', '101(M)', '8'].map((id) => [id, {} as StockRecord]))
  const line = (more: Partial<CartLine>) => ({ itemtype: 0, item_qty: 1, ...more }) as CartLine
  const shirt = { stock_id: '101(M)', item_id: '101', item_name: 'Shirt', sub_name: 'M', sub_sku: 'T1' }
  const cart: Cart = {
    'A-101(M)': line({ ...shirt, price_change: 1, item_price_nochg: 30 }),
    'A-8': line({
      stock_id: '8',
      item_id: '8',
      item_name: 'Cup',
      sub_name: '',
      sub_sku: 'C8',
      item_ptu: 5,
      item_ptu_total: 10,
    }),
  }
  const tell = (discount_info_array: Fields) =>
    order_requests({ lv_name: '客戶', checkoutprice: 40, discount_info_array }, cart)[0]!.fields
  // With no discount at all `disval` falls back to 0, and that alone makes the type '2'.
  const none = tell({})
  expect(none).toMatchObject({ lv_name: '普通會員', checkoutprice: '40.0', discount_type: '2', disval: 0, discount: 0 })
  expect(none.cart_list).toEqual({
    i101s1: expect.objectContaining({ item_name: 'Shirt-M', item_code: 'T1-M', item_price_nochg: 30 }),
    i8: expect.objectContaining({ item_name: 'Cup', item_code: 'C8', item_ptu: 10 }),
  })
  // This is left of a discount that was removed.
  expect(tell({ 0: { discount_type: '0', disval: '0', discount_amount: 0 } })).toMatchObject({ discount_type: '2' })
  // Here `disval` isn't 0 and the type is 1, so the type is sent as it came, still a number.
  const typed = { discount_type: 1, disval: 5, discount_amount: 5 }
  expect(tell({ 0: typed })).toMatchObject({ discount_type: 1, disval: 5, discount: 5 })
})
