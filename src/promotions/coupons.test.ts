/*
 * Checks which scanned texts count as coupons, when a coupon has uses left, and when scanning one
 * adds its member to the sale. The last group runs the whole lookup on a page fixture and judges
 * it by the calls to a silenced `addmyidfn`.
 */
import { expect, it } from 'vitest'
import { el } from '../lib/page/page.ts'
import { showFragments, signInToShop, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { hasUsesLeft } from './coupon-list.ts'
import { type Coupon, get_coupon, readCouponQr } from './coupons.ts'
import { show_discount_html } from './discounts.ts'

// The barcode and `null` are valid JSON too, but have no `code`, so they are turned down like
// plain text.
it.each([
  ['{"code":"TEA10","token":"T1"}', { code: 'TEA10', token: 'T1' }],
  ['{"code":"TEA10"}', { code: 'TEA10', token: '' }],
  ['4891234567890', undefined],
  ['TEA10', undefined],
  ['null', undefined],
])('the code %s is a coupon: %j', (text, qr) => {
  expect(readCouponQr(text)).toEqual(qr)
})

// An empty limit parses to NaN, and 0 < NaN is false.
it.each([
  ['1', '2', true],
  ['2', '2', false],
  ['0', '', false],
])('a coupon used %s of %s times can be used: %s', (total_coupon_time, coupon_time, usable) => {
  expect(hasUsesLeft({ total_coupon_time, coupon_time } as Coupon)).toBe(usable)
})

// The last column lists the expected calls: one with the token, or none.
it.each([
  ["a member's own", 'GOLD50', '1', [['ctoken128']]],
  ["everybody's", 'TEA10', '1', []],
  ["everybody's, if staff choose the member's", 'TEA10', '0', [['ctoken128']]],
])('%s coupon brings who shows it into the sale: %s', async (_, code, chosen, joined) => {
  signInToShop()
  showFragments('promotions/dialogs', 'checkout/sums')
  const { addmyidfn, ...others } = silent('addmyidfn', 'updateAmount')
  Object.assign(pos, { addmyidfn, ...others })
  show_discount_html()
  el('discount_coupon_member').value = chosen
  await get_coupon(JSON.stringify({ code, token: 'ctoken128' }))
  expect(addmyidfn!.mock.calls).toEqual(joined)
})
