import type { priceRules } from '../../cart/reprice.ts'
import { exactTier } from '../exact-tier.ts'

export const rules: typeof priceRules = {
  tierPrice: exactTier,
  /** What members pay for with points costs no money. Everything else costs them what it costs others. */
  memberPrice: ({ item_type }) => (Number(item_type) === 100 ? 0 : Number.POSITIVE_INFINITY),
}
