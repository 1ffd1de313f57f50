import { priceRules } from '../../cart/reprice.ts'
import { present } from '../../lib/lists.ts'
import { isSpecial, marking } from '../../products/prices.ts'

/** Only the price list's own mark makes a price special, also for consignors' goods. Without a mark, it is regular. */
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
