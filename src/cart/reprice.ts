import { isOn } from '../lib/lists.ts'
import { amount, cents, numeric } from '../lib/money.ts'
import { isSpecial, listPrice, type PriceList, readPrice, redemption } from '../products/prices.ts'
import { changed, changedValues, isGift } from '../sale/cart.ts'
import type { Cart, CartLine, Numeric, SaleType, StockRecord } from '../sale/types.ts'
import { type PointRules, withQuantity } from './cart-line.ts'

/** A lower price from a certain quantity on. `dc_type` 0: the unit price; 1: percent off; 2: an amount off. */
export interface Tier {
  item_id: string
  min_qty: Numeric
  dc_type: Numeric
  dc_val: Numeric
}

interface Pricing {
  list: PriceList
  tiers: readonly Tier[]
  /** The level discount of the member on a sale type; undefined for a walk-in customer. */
  levelRate?: (type: SaleType) => number
  /** Unit prices are cut to whole dollars. */
  wholeDollars: boolean
  points: PointRules
}

/**
 * How many units of each product the cart has. With `sold`, gifts and returned goods don't count: quantity prices go by
 * this.
 */
export function itemUnits(cart: Cart, sold = true): Record<string, number> {
  const total: Record<string, number> = {}
  for (const line of Object.values(cart)) {
    const { item_id, item_qty } = line
    if (!sold || (item_qty > 0 && !isGift(line))) total[item_id] = (total[item_id] ?? 0) + item_qty
  }
  return total
}

/** A quantity price, in cents like all prices below. Only an older sales screen needs `_item` for it. */
function tierPrice(price: number, { dc_type, dc_val }: Tier, _item: StockRecord): number {
  if (Number(dc_type) === 0) return cents(dc_val)
  // The factor has two decimals, so that 12.5 % off takes 12 %: all tills of a shop have to ask the same price.
  if (Number(dc_type) === 1) return Math.round(price * amount(100 - numeric(dc_val)))
  // An amount off may be more than the price, which is then below 0: staff see that the shop's list is wrong.
  return Number(dc_type) === 2 ? cents(amount(price) - numeric(dc_val)) : price
}

/** The product's price for members, if it has one. Levels with a discount have a price of their own. */
function memberPrice(item: StockRecord, levelRate: (type: SaleType) => number): number {
  const level = levelRate(String(item.item_type) as SaleType) > 0
  return readPrice(level ? item.member_lv_price : item.member_price) ?? Number.POSITIVE_INFINITY
}

/** Whether a unit has a special price, for which some discounts don't count. A quantity price may be one, too. */
const specialPrice = (line: CartLine, item: StockRecord, list: PriceList, isTier: boolean): Numeric =>
  isTier && isOn(line.super_wholesale_price) ? 1 : isSpecial(item, list)

/** The rules that older sales screens replace. */
export const priceRules = { tierPrice, memberPrice, specialPrice }

/**
 * The price of one unit before options: on the price list, and for this customer. And whether it is a special price.
 */
function unitPrice(
  line: CartLine,
  item: StockRecord,
  { list, levelRate }: Pricing,
  rules: typeof priceRules,
  tier?: Tier,
) {
  const onList = listPrice(item, list)
  if (onList === undefined) return undefined
  const listed = cents(onList)
  // A quantity price may be meant for another list, on which the product costs more.
  const price = tier && !line.price_change ? Math.min(listed, rules.tierPrice(listed, tier, item)) : listed
  const forMember = levelRate ? rules.memberPrice(item, levelRate) : price
  const isTier = price < listed && forMember >= price
  const special = rules.specialPrice(line, item, list, isTier)
  return { listed, price: Math.min(price, forMember), special }
}

/** A redemption is neither at a special price nor at a regular one. */
function redeemed(line: CartLine) {
  const price = cents(redemption(line, line.now_step).price)
  return { listed: price, price, special: '' }
}

function repriced(
  line: CartLine,
  item: StockRecord | undefined,
  pricing: Pricing,
  rules: typeof priceRules,
  tier?: Tier,
): CartLine {
  const found = isOn(line.pt_use_val) ? redeemed(line) : item && unitPrice(line, item, pricing, rules, tier)
  // If prices are no longer rounded, a typed price gets its cents back.
  const before = line.price_change ? cents(line.nowprice) : found?.price
  let price = before === undefined ? cents(line.item_price) : before + cents(line.super_option_total)
  if (pricing.wholeDollars) price = 100 * Math.trunc(price / 100)
  const now = {
    ...line,
    nowprice: found && !line.price_change ? amount(found.listed) : line.nowprice,
    super_price: found ? found.special : line.super_price,
    item_price: amount(price),
    item_subtotal: amount(price * line.item_qty),
  }
  // The points that the line earns go by its list price, or a typed one. Without the product in the catalogue, they stay as they are.
  return changed(line, item ? withQuantity(now, line.item_qty, item.pt_get, pricing.points) : now)
}

/** Works out the price of each line from the catalogue. Returned lines, add-ons and gifts keep their price. */
export function reprice(
  cart: Cart,
  items: Pick<ReadonlyMap<string, StockRecord>, 'get'>,
  pricing: Pricing,
  rules = priceRules,
): Cart {
  const units = itemUnits(cart)
  const tierOf = ({ item_id }: CartLine) =>
    pricing.tiers.find(
      ({ min_qty, dc_val, ...tier }) =>
        tier.item_id === item_id && Number(min_qty) <= units[item_id]! && readPrice(dc_val) !== undefined,
    )
  return changedValues(cart, (line) => {
    const fixed = line.item_qty <= 0 || isOn(line.addon_product) || isGift(line)
    return fixed ? line : repriced(line, items.get(line.stock_id), pricing, rules, tierOf(line))
  })
}
