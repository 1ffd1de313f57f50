import { present } from '../../lib/lists.ts'
import { cents } from '../../lib/money.ts'
import { items } from '../../products/items.ts'
import type { CartLine, Numeric } from '../../sale/types.ts'
import { rules as olderPrices } from '../classic/prices.ts'
import { older } from '../classic/totals.ts'
import { exactTier } from '../exact-tier.ts'

/**
 * Quantity prices start from the web price, whatever the price list, with the exact percentage off. When staff type a price, the
 * line keeps its mark as a special price or a regular one.
 */
export const rules: typeof olderPrices = {
  ...olderPrices,
  tierPrice: (_, tier, item) => exactTier(cents(item.now_price), tier, item),
  specialPrice: (line, ...about) =>
    line.price_change && present(line.super_price) ? line.super_price : olderPrices.specialPrice(line, ...about),
}

/** Points are counted from the web price, unless staff have typed another price. */
export const webPrice = ({ price_change, nowprice, stock_id }: CartLine): Numeric =>
  (price_change ? undefined : items.main.get(stock_id)?.now_price) ?? nowprice

/** An order tells the web price beside what the goods cost. Gifts and returned goods have none. */
export const withWebPrice = (line: CartLine, key: string): CartLine =>
  key.startsWith('A-') ? { ...line, nowprice: webPrice(line) } : line

/** A coupon for some products is for all their variants. */
export const sums: typeof older = {
  ...older,
  couponBase: (coupon, sums, lines) => older.couponBase(coupon, sums, lines, (item_id) => String(item_id)),
}
