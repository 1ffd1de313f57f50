import { isOn } from '../lib/lists.ts'
import { amount, cents } from '../lib/money.ts'
import { isSpecial, listPrice, type PriceList, redemption } from '../products/prices.ts'
import { changed, changedValues, isGift } from '../sale/cart.ts'
import type { Cart, CartLine, Numeric, SaleType, StockRecord } from '../sale/types.ts'

/** A lower price for those who buy more. `dc_type` 0: the unit price; 1: per cent off; 2: an amount off. */
export interface Tier {
  item_id: string
  min_qty: Numeric
  dc_type: Numeric
  dc_val: Numeric
}

export interface Pricing {
  list: PriceList
  tiers: readonly Tier[]
  /** What the attached member's level takes off a sale type; nothing for a walk-in customer. */
  levelRate?: (type: SaleType) => number
  /** Unit prices are cut to whole dollars. */
  wholeDollars: boolean
}

/** Units of each product. Those that decide on quantity tiers are the ones sold, with none taken off for a return. */
export function itemUnits(cart: Cart, sold = true): Record<string, number> {
  const total: Record<string, number> = {}
  for (const { item_id, item_qty } of Object.values(cart)) {
    if (!sold || item_qty > 0) total[item_id] = (total[item_id] ?? 0) + item_qty
  }
  return total
}

/** In cents, like all prices below. */
function tierPrice(price: number, { dc_type, dc_val }: Tier): number {
  if (Number(dc_type) === 0) return cents(dc_val)
  // Kept: the factor has two decimals, so that 12.5 % off takes 12 %.
  if (Number(dc_type) === 1) return Math.round(price * amount(100 - Number(dc_val)))
  return Number(dc_type) === 2 ? cents(amount(price) - Number(dc_val)) : price
}

/** What members pay, if the product has such a price: one for levels with a discount, one for the others. */
function memberPrice(item: StockRecord, levelRate: (type: SaleType) => number): number {
  const level = levelRate(String(item.item_type) as SaleType) > 0
  const price = level ? item.member_lv_price : item.member_price
  return ['', '-1', 'null', 'undefined'].includes(String(price)) ? Number.POSITIVE_INFINITY : cents(price)
}

/** The steps in which the generations of the sales screen differ. */
export const priceRules = { tierPrice, memberPrice }

/** A unit's price before options, and whether it is a special one. */
function unitPrice(
  line: CartLine,
  item: StockRecord,
  { list, levelRate }: Pricing,
  rules: typeof priceRules,
  tier?: Tier,
) {
  const special = isSpecial(item, list)
  const listed = cents(listPrice(item, list))
  const tiered = tier && !line.price_change
  const price = tiered ? rules.tierPrice(listed, tier) : listed
  const forMember = levelRate ? rules.memberPrice(item, levelRate) : price
  if (forMember < price) return { price: forMember, special }
  return { price, special: tiered && isOn(line.super_wholesale_price) ? 1 : special }
}

function repriced(
  line: CartLine,
  item: StockRecord | undefined,
  pricing: Pricing,
  rules: typeof priceRules,
  tier?: Tier,
): CartLine {
  // A redemption is neither at a special price nor at a regular one.
  const redeemed = isOn(line.pt_use_val) && { price: cents(redemption(line, line.now_step).price), special: '' }
  const found = redeemed || (item && unitPrice(line, item, pricing, rules, tier))
  // What the last rounding cut off a typed price is back if that is no longer wanted.
  const before = line.price_change ? cents(line.nowprice) : found?.price
  let price = before === undefined ? cents(line.item_price) : before + cents(line.super_option_total)
  if (pricing.wholeDollars) price = 100 * Math.trunc(price / 100)
  return changed(line, {
    super_price: found ? found.special : line.super_price,
    item_price: amount(price),
    item_subtotal: amount(price * line.item_qty),
  })
}

/** Prices every line that is sold from the catalogue. Returned lines, add-ons and gifts keep the price they came with. */
export function reprice(
  cart: Cart,
  items: ReadonlyMap<string, StockRecord>,
  pricing: Pricing,
  rules = priceRules,
): Cart {
  const units = itemUnits(cart)
  const tierOf = ({ item_id }: CartLine) =>
    pricing.tiers.find((tier) => tier.item_id === item_id && Number(tier.min_qty) <= units[item_id]!)
  return changedValues(cart, (line) => {
    const fixed = line.item_qty <= 0 || isOn(line.addon_product) || isGift(line)
    return fixed ? line : repriced(line, items.get(line.stock_id), pricing, rules, tierOf(line))
  })
}
