import { listed } from '../../lib/lists.ts'
import type { Coupon } from '../../promotions/coupons.ts'

interface Coupons {
  shop_coupon_list?: Coupon[]
  coupon_detail?: Coupon
}

/** A coupon that takes a percentage off each piece is for later screens: here it would take nothing off. */
const counts = ({ coupon_type }: Coupon): boolean => Number(coupon_type) !== 2

/** Fills in what most older services leave out: their coupons can still be used, and have no threshold in pieces. */
const completed = (coupon: Coupon): Coupon => ({
  ...{ coupon_time: 1, total_coupon_time: 0, coupon_buyup_type: 0 },
  ...coupon,
})

/** Offers no coupon that wouldn't count, and says of a scanned one that it can't be used. */
export function readCoupons<Answer extends Coupons>(answer: Answer): Answer {
  const { shop_coupon_list, coupon_detail } = answer
  if (shop_coupon_list)
    return { ...answer, shop_coupon_list: listed<Coupon>(shop_coupon_list).filter(counts).map(completed) }
  return coupon_detail && !counts(coupon_detail) ? { ...answer, coupon_detail: undefined } : answer
}
