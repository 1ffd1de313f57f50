import { priceRules } from '../cart/reprice.ts'

/** Quantity prices with the exact percentage off, such as 12.5 %. The current screen takes off only 12 %. */
export const exactTier: typeof priceRules.tierPrice = (price, tier, item) =>
  Number(tier.dc_type) === 1
    ? Math.round((price * (100 - Number(tier.dc_val))) / 100)
    : priceRules.tierPrice(price, tier, item)
