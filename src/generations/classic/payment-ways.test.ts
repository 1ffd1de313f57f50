/*
 * Fills the two sign-in lists in the store, draws the ways to pay into a bare page, and compares
 * what the cart offers with what the expense select offers.
 */
import { expect, it } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import { all } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { show_payment_methods } from './payment-ways.ts'

it('takes credit where none is sold, and books expenses by the ways that the sign-in names alone', () => {
  put(
    document.body,
    html`<div id="cart_payment_option"></div><div id="voucher_payment_option"></div><select class="payway_select"></select>`,
  )
  store.set('payout_way', { 現金支付: '' })
  store.set('addon_payment_way', { 銀行轉帳: 'bank.png' })
  show_payment_methods()
  const ways = all('#cart_payment_option .paylist').map((way) => way.getAttribute('datatext'))
  // The cart may show more than these three, so only their presence is checked. 現金購物禮券 is in
  // neither stored list.
  expect(ways).toEqual(expect.arrayContaining(['現金支付', '銀行轉帳', '現金購物禮券']))
  // The exact comparison proves that 現金購物禮券 stays out of the select.
  expect(all<HTMLOptionElement>('option').map(({ value }) => value)).toEqual(['現金支付', '銀行轉帳'])
})
