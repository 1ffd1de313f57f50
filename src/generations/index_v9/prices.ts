import { priceRules } from '../../cart/reprice.ts'
import { cents } from '../../lib/money.ts'
import { older } from '../classic/totals.ts'

/** Quantity prices start from the web price, whatever the price list, and are exact to the cent. */
export const rules: typeof priceRules = {
  tierPrice(_, tier, item) {
    const web = cents(item.now_price)
    const isPercent = Number(tier.dc_type) === 1
    return isPercent ? Math.round((web * (100 - Number(tier.dc_val))) / 100) : priceRules.tierPrice(web, tier, item)
  },
  memberPrice: () => Number.POSITIVE_INFINITY,
}

/** A coupon for some products is for all their variants. */
export const sums: typeof older = {
  ...older,
  couponBase: (coupon, sums, lines) => older.couponBase(coupon, sums, lines, (item_id) => String(item_id)),
}
