import type { priceRules } from '../../cart/reprice.ts'
import { cents } from '../../lib/money.ts'
import { older } from '../classic/totals.ts'

/** Quantity prices start from the web price, whatever the price list, and are exact to the cent. */
export const rules: typeof priceRules = {
  tierPrice(price, { dc_type, dc_val }, { now_price }) {
    if (Number(dc_type) === 0) return cents(dc_val)
    if (Number(dc_type) === 1) return Math.round((cents(now_price) * (100 - Number(dc_val))) / 100)
    return Number(dc_type) === 2 ? cents(now_price) - cents(dc_val) : price
  },
  memberPrice: () => Number.POSITIVE_INFINITY,
}

/** A coupon for some products is for all their variants. */
export const sums: typeof older = {
  ...older,
  couponBase: (coupon, sums, lines) => older.couponBase(coupon, sums, lines, (item_id) => String(item_id)),
}
