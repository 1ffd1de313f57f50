import { priceRules } from '../../cart/reprice.ts'
import { pos } from '../../pos.ts'
import { currentCart } from '../../sale/cart.ts'
import { paidWithPoints } from '../../sale/points.ts'

/** Members have no prices of their own, and a special price is one of the price list: whose goods they are came later. */
export const rules: typeof priceRules = {
  ...priceRules,
  memberPrice: () => Number.POSITIVE_INFINITY,
  specialPrice: (item, list) => item[`super_shopprice${list || '0'}`],
}

/**
 * So a parked cart keeps its prices when its member comes. If they come late, what they pay for with points may have been
 * priced without them.
 */
export function price_for_member(): void {
  if (Object.values(currentCart()).some((line) => paidWithPoints(line) && line.item_price > 0)) pos.update_cart()
}
