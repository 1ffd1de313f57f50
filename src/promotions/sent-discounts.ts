import type { Fields } from '../lib/service/service.ts'
import { giveLevel } from '../members/level.ts'
import { pos } from '../pos.ts'
import { clearCoupon, couponSlots, discountSlots, saleTypes } from '../sale/slots.ts'

/** The discounts and coupons went with an order. What else is in the cart must not have them again. */
export function dropDiscounts(): void {
  for (const type of saleTypes) {
    giveLevel(type)
    clearCoupon(type)
  }
}

/**
 * Some goods of an order were accepted without its discounts, so the others have all that was taken off the whole. By
 * themselves they would get less: a percentage counts for fewer goods, and a coupon may need more.
 */
export function keepDiscounts({ discount_info_array, coupon_discount_info_array }: Fields): void {
  for (const type of saleTypes) {
    const { discount_type, discount_amount } = (discount_info_array as Record<string, Fields>)[type] ?? {}
    const isPercent = discount_type === '0' && Number(discount_amount) > 0
    if (isPercent) discountSlots.write(type, { discount_type: 1, 'discount-percent': String(discount_amount) })
    const { coupon_code } = (coupon_discount_info_array as Record<string, Fields>)[type] ?? {}
    if (coupon_code) couponSlots.write(type, { coupon_buyup: 0 })
  }
  pos.label_discounts()
}
