/*
 * Checks that the checkout offers the installation's ways to pay whatever the sign-in names, while
 * the select for expenses takes the named ones if there are some.
 */
import { expect, it } from 'vitest'
import { settings } from '../../installation.ts'
import { html, put } from '../../lib/page/html.ts'
import { all } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { show_payment_methods } from './payment-ways.ts'

// An empty object names no way, so the select falls back to `settings.waysToPay`.
it.each([
  ['none', {}, settings.waysToPay],
  ['some', { 現金支付: '', 銀行轉帳: '' }, ['現金支付', '銀行轉帳']],
])('takes money in its own ways, and books expenses by those that the sign-in names: %s', (_, payout_way, booked) => {
  put(
    document.body,
    html`<div id="cart_payment_option"></div><div id="voucher_payment_option"></div><select class="payway_select"></select>`,
  )
  store.set('payout_way', payout_way)
  show_payment_methods()
  const offered = all('#cart_payment_option .clickpaylist').map((way) => way.getAttribute('datatext'))
  // Further ways may be offered here, whereas the select below must match exactly, order included.
  expect(offered).toEqual(expect.arrayContaining(settings.waysToPay))
  expect(all<HTMLOptionElement>('option').map(({ value }) => value)).toEqual(booked)
})
