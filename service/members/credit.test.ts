// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import type { Fields } from '../form.ts'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'

let shop: Shop
/**
 * The fields of a case are spread last, so a case can replace a default, such as `my_id` to pose
 * as another staff member.
 */
const ask = (todo: string, fields: Fields) =>
  answer(shop, { todo, txtToken: 'T', my_id: '101', shop_id: '1', staffmail: '', shop_name: '', ...fields })
/**
 * Reads the first kept member, 128, to whom the codes and the phone below belong.
 */
const credit = () => shop.kept.members[0]!.credit

// A new shop for each test, because payments change the credit and the numbering of receipts
// starts from what is kept.
beforeEach(() => {
  shop = new Shop()
  shop.kept.signedIn['cashier@shop.test'] = { getToken: 'T', myToken: 'M' }
})

const code = { qrcode: 'ctoken128', amount: '50.0' }
const phone = { checkout_tel: '66000128', use_voucher_area_code: '853', amount: '50.0', voucher_otp: '' }
/**
 * Top-ups spell the code `c_token128`, unlike the payment above.
 */
const sale = { qrcode: 'c_token128', voucher_id: '1', voucher_pay: '現金支付' }
it.each<[string, string, Fields, number, string]>([
  [
    'more than there is',
    'search_qrcode_v2',
    { ...code, amount: '300.1' },
    400,
    'Not enough on the voucher: $300.00 left',
  ],
  ['an amount with cents', 'search_qrcode_v2', { ...code, amount: '50.05' }, 999, 'no amount'],
  ["somebody's phone for a code", 'search_qrcode_v2', { ...code, qrcode: '66000128' }, 400, 'No member'],
  ['another staff member', 'search_qrcode_v2', { ...code, my_id: '100' }, 999, 'staff member'],
  ['another area', 'use_voucher_tel', { ...phone, use_voucher_area_code: '852' }, 400, 'No member has this phone'],
  ['a password that was never sent', 'use_voucher_tel', { ...phone, voucher_otp: '0128' }, 500, 'Wrong'],
  ['an unknown package', 'checkout_voucher_v2', { ...sale, voucher_id: '9' }, 999, 'not sold'],
  [
    'the terminal without its check',
    'checkout_voucher_v2',
    { ...sale, voucher_pay: '澳門通支付平台' },
    999,
    'not sold',
  ],
])('refuses %s', (_, todo, fields, status, reason) => {
  expect(ask(todo, fields)).toMatchObject({ status, msg: expect.stringContaining(reason) })
  // A refusal must not have moved any money.
  expect(credit()).toBe(300)
})

it('lets a one-time password count once, and gives a payment back once', () => {
  const told = { ...phone, voucher_otp: '0128' }
  // The first request has no password, so it only gets one sent. The second pays with it, and the
  // third finds it used up.
  expect([phone, told, told].map((fields) => ask('use_voucher_tel', fields).status)).toEqual([500, 300, 500])
  const back = () => ask('return_checkout_voucher', { voucher_id: 'V1001' }).status
  // The payment took 50 from 300. The first return restores it, and the second is refused, so the
  // credit ends at 300 and not 350.
  expect([back(), back(), credit()]).toEqual([300, 400, 300])
})
