import { updateAmount as current } from '../../checkout/amounts.ts'
import { rules } from '../../checkout/totals.ts'

export const older: typeof rules = {
  ...rules,
  /** A coupon takes a percentage or an amount off the whole. */
  couponAmount: (coupon, base, lines) => (coupon.discount_type === '2' ? 0 : rules.couponAmount(coupon, base, lines)),
  /** A coupon takes no more off than the discount leaves of the goods that it is for. */
  capDiscounts(discount, coupon, total, couponBase) {
    const kept = Math.min(discount, total)
    return [kept, Math.max(0, Math.min(coupon, couponBase - kept))]
  },
}

export const updateAmount: typeof current = (coupon_notice_type = 0, rule = older) => current(coupon_notice_type, rule)
