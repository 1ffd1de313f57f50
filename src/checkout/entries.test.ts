/*
 * Checks how typed or scanned text is read before a discount, coupon or sign-up uses it, with one
 * table of cases for each function.
 */
import { expect, it } from 'vitest'
import { checkMember } from '../members/new-member.ts'
import { hasUsesLeft } from '../promotions/coupon-list.ts'
import { type Coupon, readCouponQr } from '../promotions/coupons.ts'
import { typedAmount } from '../promotions/discounts.ts'

// Numbers are brought to one decimal and kept from 0 to 100, while empty text and "10%" give no
// amount instead of 0.
it.each([
  ['12.34', 12.3],
  ['150', 100],
  ['-5', 0],
  ['', undefined],
  ['10%', undefined],
])('a percentage typed as "%s" is %s', (text, percent) => {
  expect(typedAmount(text, 100)).toBe(percent)
})

// A product barcode and `null` also parse as JSON, so parsing alone doesn't make a coupon.
it.each([
  ['{"code":"TEA10","token":"T1"}', { code: 'TEA10', token: 'T1' }],
  ['{"code":"TEA10"}', { code: 'TEA10', token: '' }],
  ['4891234567890', undefined],
  ['TEA10', undefined],
  ['null', undefined],
])('the code %s is a coupon: %j', (text, qr) => {
  expect(readCouponQr(text)).toEqual(qr)
})

// The counts are texts, and an empty limit leaves no uses.
it.each([
  ['1', '2', true],
  ['2', '2', false],
  ['0', '', false],
])('a coupon used %s of %s times can be used: %s', (total_coupon_time, coupon_time, usable) => {
  expect(hasUsesLeft({ total_coupon_time, coupon_time } as Coupon)).toBe(usable)
})

// `wrong` and `goesOn` are separate: 28001234 is marked wrong, yet sign-up goes on. Without SMS, a
// phone number alone isn't enough.
it.each([
  ['1', '853', '66001234', '', undefined, true],
  ['1', '853', '28001234', '', 'tel_no_mem', true],
  ['1', '852', '6600123', '', 'tel_no_mem', false],
  ['1', '86', '13800001234', '', undefined, true],
  ['1', '853', '', 'a@b.test', undefined, true],
  ['1', '853', '', '', 'user_mail', false],
  ['0', '853', '66001234', '', 'user_mail', false],
  ['0', '853', '1', 'a@b.test', undefined, true],
])(
  'sign-up by phone %s, +%s %s, e-mail "%s": wrong %s, goes on %s',
  (sms, tel_area, tel_no, user_mail, wrong, goesOn) => {
    expect(checkMember({ tel_area, tel_no, user_mail }, sms === '1')).toEqual({ ...(wrong && { wrong }), goesOn })
  },
)
