/*
 * Taps the orders' button with and without a refused order whose cart is the one on the screen,
 * and compares what is asked with the date in `list.since`.
 */
import { expect, it } from 'vitest'
import { store } from '../../lib/store/store.ts'
import { list } from '../../orders/list/list.ts'
import { openOrders } from '../../orders/orders-fixture.ts'
import type { Cart } from '../../sale/types.ts'
import { beginWithProcessing, on_order_history_btn_click } from './orders.ts'

it('lists the orders in processing, unless an order in the cart may have been placed', () => {
  const { requests } = openOrders()
  // The tap asks for the orders in processing only while `since` is undefined, so this has to come
  // first.
  beginWithProcessing()
  on_order_history_btn_click()
  expect([requests('getshoporderlist').map(({ gettype }) => gettype), list.since]).toEqual([['0'], undefined])
  const cart = { 'A-1': { item_qty: 1 } } as unknown as Cart
  store.set('show_cart_data', cart)
  store.set('refused_order', { reason: '', order: {}, paidBy: '', cart, sentOn: '2000-12-31' })
  on_order_history_btn_click()
  expect([requests('getshoporderlist').length, list.since]).toEqual([1, '2000-12-31'])
})
