import { giveLevel } from '../members/level.ts'
import { clearCoupon, saleTypes } from '../sale/slots.ts'

/** The discounts and coupons went with an order. What else is in the cart must not have them again. */
export function dropDiscounts(): void {
  for (const type of saleTypes) {
    giveLevel(type)
    clearCoupon(type)
  }
}
