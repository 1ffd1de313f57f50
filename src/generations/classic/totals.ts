import { updateAmount as current } from '../../checkout/amounts.ts'
import { rules } from '../../checkout/totals.ts'
import { present } from '../../lib/lists.ts'

export const older: typeof rules = {
  ...rules,
  /** Where the service doesn't name the goods that a coupon is for, it is for all of them. */
  couponBase(coupon, ...goods) {
    const isForAll = coupon.with_sale === '2' && !present(coupon.item_id_json)
    return rules.couponBase(isForAll ? { ...coupon, with_sale: '1' } : coupon, ...goods)
  },
  /** A coupon takes a percentage or an amount off the whole. */
  couponAmount: (coupon, base, lines) => (coupon.discount_type === '2' ? 0 : rules.couponAmount(coupon, base, lines)),
  /** A coupon takes no more off than the discount leaves of the goods that it is for. */
  capDiscounts(discount, coupon, total, couponBase) {
    const kept = Math.min(discount, total)
    return [kept, Math.max(0, Math.min(coupon, couponBase - kept))]
  },
}

export const updateAmount: typeof current = (coupon_notice_type = 0, rule = older) => current(coupon_notice_type, rule)
