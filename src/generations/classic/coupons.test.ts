import { expect, it } from 'vitest'
import type { Coupon } from '../../promotions/coupons.ts'
import { readCoupons } from './coupons.ts'

it('offers and takes no coupon that would take nothing off', () => {
  const [percent, cash, ofEach] = ['0', '1', '2'].map((coupon_type) => ({ coupon_type }) as Coupon)
  expect(readCoupons({ shop_coupon_list: [percent!, cash!, ofEach!] })).toEqual({ shop_coupon_list: [percent, cash] })
  expect(readCoupons({ coupon_detail: ofEach! }).coupon_detail).toBeUndefined()
  expect(readCoupons({ coupon_detail: cash! }).coupon_detail).toBe(cash)
})
