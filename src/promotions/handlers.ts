/*
 * Joins the event rows of discounts, coupons and the gift dialog into one list, keeping the order
 * within each group.
 */
import type { Row } from '../pos.ts'
import { couponListRows } from './coupon-list.ts'
import { couponTypeRows } from './coupon-type.ts'
import { couponsRows } from './coupons.ts'
import { discountsRows } from './discounts.ts'
import { giftPickerRows } from './gift-picker.ts'

export const promotionsHandlers: Row[] = [
  ...discountsRows,
  ...couponsRows,
  ...couponListRows,
  ...couponTypeRows,
  ...giftPickerRows,
]
