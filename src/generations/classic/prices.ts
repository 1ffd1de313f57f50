import { priceRules } from '../../cart/reprice.ts'

/** Members have no prices of their own, and a special price is one of the price list: whose goods they are came later. */
export const rules: typeof priceRules = {
  ...priceRules,
  memberPrice: () => Number.POSITIVE_INFINITY,
  specialPrice: (item, list) => item[`super_shopprice${list || '0'}`],
}
