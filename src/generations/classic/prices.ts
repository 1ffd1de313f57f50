import { priceRules } from '../../cart/reprice.ts'
import { present } from '../../lib/lists.ts'
import { isSpecial, marking } from '../../products/prices.ts'

/** A special price is one of the price list: whose goods they are came later. What has no mark is at a regular price. */
export const markByList = (): void =>
  void Object.assign(marking, {
    special(item, list) {
      const mark = item[`super_shopprice${list || '0'}`]
      return present(mark) ? mark : 0
    },
  } satisfies typeof marking)

/** Members have no prices of their own, and a quantity price is no special one. */
export const rules: typeof priceRules = {
  ...priceRules,
  memberPrice: () => Number.POSITIVE_INFINITY,
  specialPrice: (_, item, list) => isSpecial(item, list),
}
