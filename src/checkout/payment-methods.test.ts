/*
 * Checks which buttons and options show_payment_methods makes from the store's lists, and how
 * labels turn into English. The first test fills the store and compares the labels in page order;
 * the second needs a store without `addon_payment_way_v2`.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { all } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { english } from './method-names.ts'
import { show_payment_methods } from './payment-methods.ts'

const shown = (area: string) =>
  all(`${area} button`)
    .filter((button) => !button.parentElement!.hidden)
    .map((button) => button.getAttribute('datatext'))

it('offers what the store takes, each where it may be used', () => {
  put(
    document.body,
    html`<div id="cart_payment_option"></div><div id="voucher_payment_option"></div><select class="payway_select"></select>`,
  )
  store.set('payout_way', { 現金支付: 'cash.jpg', 永亨信用卡禮品換購: 'gift.jpg' })
  // The odd entries must not break the list: '<b>' has to stay text, '{}' is no number and so
  // costs 0, and null brings neither picture nor cost.
  store.set('addon_payment_way_v2', {
    分期: { payment_img: 'i.svg', payment_cost: '3' },
    '<b>': { payment_img: 'i.svg', payment_cost: '{}' },
    轉帳: null,
  })
  // The voucher button appears only if the store gives this number back as the text '1'.
  store.set('set_ecash', 1)
  show_payment_methods()
  const own = ['現金支付', '永亨信用卡禮品換購', '分期', '<b>', '轉帳']
  expect(shown('#cart_payment_option')).toEqual([...own, '貨到支付', '購物禮券', '現金購物禮券'])
  expect(shown('#voucher_payment_option')).toEqual(['現金支付', '分期', '<b>', '轉帳'])
  expect(all<HTMLOptionElement>('option').map(({ value }) => value)).toEqual([...own, '購物禮券'])
  // The 3 stands fourth because the hidden change button follows cash.
  expect(
    all('.clickpaylist')
      .map(({ dataset }) => dataset.payment_cost)
      .join(),
  ).toBe('0,0,0,3,0,0,0,0')
})

it("asks for a new sign-in where the store's list is missing", () => {
  const gologin = vi.fn()
  Object.assign(pos, { gologin })
  show_payment_methods()
  expect(gologin).toHaveBeenCalledOnce()
})

it.each([
  ['現金支付', 'Cash'],
  ['現金支付 + 信用卡', 'Cash + Credit card'],
  ['信用卡+中銀分期', 'Credit card+中銀分期'],
])('names %s in English', (label, name) => {
  expect(english(label)).toBe(name)
})
