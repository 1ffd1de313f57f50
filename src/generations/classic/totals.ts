import { add_up as current } from '../../checkout/amounts.ts'
import { rules } from '../../checkout/totals.ts'
import { present } from '../../lib/lists.ts'

export const older: typeof rules = {
  ...rules,
  /** Where the service doesn't name the goods that a coupon is for, it is for all of them. */
  couponBase(coupon, ...goods) {
    const isForAll = coupon.with_sale === '2' && !present(coupon.item_id_json)
    return rules.couponBase(isForAll ? { ...coupon, with_sale: '1' } : coupon, ...goods)
  },
  /** Older sales screens have no coupon that takes a percentage off each piece. */
  couponAmount: (coupon, base, lines) => (coupon.discount_type === '2' ? 0 : rules.couponAmount(coupon, base, lines)),
  /**
   * After the discount, a coupon takes off no more than is left: of the regular goods if it is only for those, or else of the
   * whole sale.
   */
  capDiscounts(discount, coupon, total, couponBase, { with_sale }) {
    const kept = Math.min(discount, total)
    const left = (with_sale === '0' ? couponBase : total) - kept
    return [kept, Math.max(0, Math.min(coupon, couponBase, left))]
  },
}

export const add_up: typeof current = (rule = older) => current(rule)
