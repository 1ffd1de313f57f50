import { listed } from '../../lib/lists.ts'
import type { Coupon } from '../../promotions/coupons.ts'

interface Coupons {
  shop_coupon_list?: Coupon[]
  coupon_detail?: Coupon
}

/** A coupon that takes a percentage off each piece is for later screens: here it would take nothing off. */
const counts = ({ coupon_type }: Coupon): boolean => Number(coupon_type) !== 2

/** Offers no coupon that wouldn't count, and says of a scanned one that it can't be used. */
export function readCoupons<Answer extends Coupons>(answer: Answer): Answer {
  const { shop_coupon_list, coupon_detail } = answer
  if (shop_coupon_list) return { ...answer, shop_coupon_list: listed<Coupon>(shop_coupon_list).filter(counts) }
  return coupon_detail && !counts(coupon_detail) ? { ...answer, coupon_detail: undefined } : answer
}
