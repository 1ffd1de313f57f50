import { giveLevel } from '../members/level.ts'
import { clearCoupon, saleTypes } from '../sale/slots.ts'

/** An order has used the typed discounts and the coupons. Goods that stay in the cart must not get them again. */
export function dropDiscounts(): void {
  for (const type of saleTypes) {
    giveLevel(type)
    clearCoupon(type)
  }
}
