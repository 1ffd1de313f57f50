import { rules as older } from '../classic/prices.ts'
import { exactTier } from '../exact-tier.ts'

export const rules: typeof older = {
  ...older,
  tierPrice: exactTier,
  /** What members pay for with points costs no money. For the rest they pay the usual price. */
  memberPrice: ({ item_type }) => (Number(item_type) === 100 ? 0 : Number.POSITIVE_INFINITY),
}
