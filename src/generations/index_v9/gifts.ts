import { index_v10 } from '../../index_v10.ts'
import { listed } from '../../lib/lists.ts'
import { cents } from '../../lib/money.ts'
import { type Reply, service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { readPrice } from '../../products/prices.ts'
import { towardsRule } from '../../promotions/gift-rules.ts'
import type { GiftStock, Gifts } from '../../promotions/gifts.ts'
import { currentCart } from '../../sale/cart.ts'
import { memberId } from '../../sale/sale.ts'
import type { GiftRule } from '../../sale/types.ts'

const { operations } = index_v10

/** The rules that the cart has reached, by their ids. */
const reached = new Map<string, GiftRule>()

/** This screen lacks rules that count pieces (kinds 3 and up). With a threshold of 0, a rule gives its gifts with every sale. */
export function update_cart_reply_each_gift_rule(rule: GiftRule): boolean {
  const threshold = readPrice(rule.buyup)
  if (Number(rule.set_type) > 2 || threshold === undefined) return false
  const isReached = cents(towardsRule(rule, currentCart())) >= threshold
  if (isReached) pos.add_store_discount_product(rule, 1)
  return isReached
}

/** Each rule gives its gifts only once, however much is in the cart. */
export function add_store_discount_product(rule: GiftRule): void {
  reached.set(String(rule.id), rule)
  operations.add_store_discount_product(rule, 1)
}

const ask = ({ id, get_products, obj_user, use_times }: GiftRule) =>
  service.post<{ store_product_stock_list: GiftStock[] }>(
    'add_store_discount_product',
    {
      get_products: listed(get_products),
      now_domain: location.hostname,
      user_id: memberId(),
      obj_user,
      use_times,
      dp_id: id,
      store_id: store.get('store_id'),
    },
    { quiet: true },
  )

/** The older service is asked about each rule by itself. One that it refuses gives nothing, and the others still do. */
export async function ask_for_gifts(sets: Record<string, number>): Promise<Reply<Gifts>> {
  const rules = Object.keys(sets).map((id) => reached.get(id)!)
  const replies = await Promise.all(rules.map(ask))
  const byId = <T>(value: (rule: GiftRule, i: number) => T) =>
    Object.fromEntries(rules.map((rule, i) => [rule.id, value(rule, i)]))
  return {
    status: 300,
    ok: true,
    lost: replies.some(({ lost }) => lost),
    store_product_stock_list: byId((_, i) => (replies[i]!.ok ? listed(replies[i]!.store_product_stock_list) : [])),
    get_products: byId(({ get_products }) => listed(get_products)),
    store_discount_product_list: byId((rule) => rule),
    evenShort: true,
  }
}
