import { expect, it } from 'vitest'
import { hasUsesLeft } from './coupon-list.ts'
import { type Coupon, readCouponQr } from './coupons.ts'

it.each([
  ['{"code":"TEA10","token":"T1"}', { code: 'TEA10', token: 'T1' }],
  ['{"code":"TEA10"}', { code: 'TEA10', token: '' }],
  ['4891234567890', undefined],
  ['TEA10', undefined],
  ['null', undefined],
])('the code %s is a coupon: %j', (text, qr) => {
  expect(readCouponQr(text)).toEqual(qr)
})

it.each([
  ['1', '2', true],
  ['2', '2', false],
  ['0', '', false],
])('a coupon used %s of %s times can be used: %s', (total_coupon_time, coupon_time, usable) => {
  expect(hasUsesLeft({ total_coupon_time, coupon_time } as Coupon)).toBe(usable)
})
