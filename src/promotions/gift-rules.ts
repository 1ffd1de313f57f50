import { amount, cents } from '../lib/money.ts'
import { pos } from '../pos.ts'
import { currentCart, isGift } from '../sale/cart.ts'
import type { Cart, CartLine, GiftRule, SaleType } from '../sale/types.ts'
import { listedItems } from './gifts.ts'

/**
 * How much the cart has of what a rule counts: an amount or a number of pieces. undefined for an unknown kind of rule.
 */
export function towardsRule(
  rule: Pick<GiftRule, 'set_type' | 'item_type' | 'item_id_json'>,
  cart: Cart,
): number | undefined {
  const type = String(rule.item_type) as SaleType
  const counted = listedItems(rule)
  const times = (line: CartLine) => counted.filter(({ item_id }) => String(item_id) === String(line.item_id)).length
  const lines = Object.values(cart)
  const bought = lines.filter((line) => !isGift(line))
  const sum = (lines: CartLine[], value: (line: CartLine) => number) =>
    lines.reduce((all, line) => all + value(line), 0)
  switch (Number(rule.set_type)) {
    case 0:
      return amount(sum(lines, (line) => times(line) * cents(line.item_subtotal)))
    case 1:
      return pos.get_cart_type_total(type)
    case 2:
      return pos.get_cart_type_total(type, 'nsp')
    case 3:
      return sum(bought, ({ item_qty }) => Math.trunc(item_qty))
    case 4:
      return sum(bought, (line) => times(line) * Math.trunc(line.item_qty))
    default:
      return undefined
  }
}

/** Whether the cart has reached a rule. If so, asks for its gifts. */
export function update_cart_reply_each_gift_rule(rule: GiftRule): boolean {
  const threshold = cents(rule.buyup)
  const reached = cents(towardsRule(rule, currentCart()))
  if (threshold <= 0 || reached < threshold) return false
  pos.add_store_discount_product(rule, Math.floor(reached / threshold))
  return true
}
