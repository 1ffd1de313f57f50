/*
 * Passes coupon answers through `readCoupons` and checks which coupons remain, both in a list and
 * for a single scanned one.
 */
import { expect, it } from 'vitest'
import { hasUsesLeft } from '../../promotions/coupon-list.ts'
import type { Coupon } from '../../promotions/coupons.ts'
import { readCoupons } from './coupons.ts'

const [percent, cash, ofEach] = ['0', '1', '2'].map((coupon_type) => ({ coupon_type }) as Coupon)

it('offers and takes no coupon that would take nothing off', () => {
  const { shop_coupon_list } = readCoupons({ shop_coupon_list: [percent!, cash!, ofEach!] })
  // Listed coupons come back as copies with defaults filled in, so they are matched by their
  // fields. A scanned coupon that counts is handed on as the same object, hence `toBe` below.
  expect(shop_coupon_list).toMatchObject([percent, cash])
  expect(readCoupons({ coupon_detail: ofEach! }).coupon_detail).toBeUndefined()
  expect(readCoupons({ coupon_detail: cash! }).coupon_detail).toBe(cash)
})

it('offers a coupon of which the service tells no limit, but none that is used up', () => {
  // Its own values win over the defaults: 1 use of 1 is used up, while the filled-in total of 0
  // means no limit.
  const usedUp = { ...cash!, coupon_time: 1, total_coupon_time: '1' }
  const { shop_coupon_list } = readCoupons({ shop_coupon_list: [percent!, usedUp] })
  expect(shop_coupon_list.map(hasUsesLeft)).toEqual([true, false])
})
