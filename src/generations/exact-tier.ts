import { priceRules } from '../cart/reprice.ts'

/** Quantity prices that are exact to the cent, where the current screen cuts the fraction of a percentage off. */
export const exactTier: typeof priceRules.tierPrice = (price, tier, item) =>
  Number(tier.dc_type) === 1
    ? Math.round((price * (100 - Number(tier.dc_val))) / 100)
    : priceRules.tierPrice(price, tier, item)
