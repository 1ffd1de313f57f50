import type { priceRules } from '../../cart/reprice.ts'
import { cents } from '../../lib/money.ts'
import { older } from '../classic/totals.ts'
import { exactTier } from '../exact-tier.ts'

/** Quantity prices start from the web price, whatever the price list, and are exact to the cent. */
export const rules: typeof priceRules = {
  tierPrice: (_, tier, item) => exactTier(cents(item.now_price), tier, item),
  memberPrice: () => Number.POSITIVE_INFINITY,
}

/** A coupon for some products is for all their variants. */
export const sums: typeof older = {
  ...older,
  couponBase: (coupon, sums, lines) => older.couponBase(coupon, sums, lines, (item_id) => String(item_id)),
}
