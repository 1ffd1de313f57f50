/*
 * Looks up gift rules and the stock that they give away. One request takes the ids of chosen rules
 * and returns three maps, all keyed by rule id: the gifts' stock, the gifts as the rule lists
 * them, and the rule. The other finds a group by its head: 11 yields rules 11 and 12, while 1
 * yields the heads of all groups.
 */
import type { Gifts } from '../../src/promotions/gifts.ts'
import { type Commands, command, refusal } from '../command.ts'
import type { Shop } from '../shop.ts'
import { stockRecord } from './catalogue.ts'
import { giftRules } from './offers.ts'

/** A stock record under the names that gifts have. */
function giftStock(shop: Shop, id: string) {
  // The id comes from a gift rule, so its product must be on the shelves with a first variant, as
  // 15091 is for 509. Without a record, reading `sub_sku` would throw.
  const record = stockRecord(shop, id)!
  return { ...record, itemsub_skucode: record.sub_sku, super_price: record.super_shopprice0 }
}

export const gifts: Commands = {
  add_store_discount_product: command('getToken now_domain user_id store_id', ({ fields, shop }) => {
    const reply: Gifts = { store_product_stock_list: {}, get_products: {}, store_discount_product_list: {} }
    // A form without the list gives empty maps and still status 300.
    for (const id of Object.keys(fields.discount_product_list ?? {})) {
      const rule = giftRules().find((rule) => rule.id === id)
      // One unknown id refuses the whole request, even if earlier rules were already filled in.
      if (!rule) return refusal(`There is no gift rule ${id}.`)
      const products: Gifts['get_products'][string] = JSON.parse(rule.get_products)
      reply.store_product_stock_list[id] = products.map(({ stock_id }) => giftStock(shop, String(stock_id)))
      reply.get_products[id] = products
      reply.store_discount_product_list[id] = rule
    }
    return { status: 300, ...reply }
  }),

  get_discount_product: command('getToken now_domain parents_id', ({ fields }) => ({
    status: 300,
    store_discount_product_list: giftRules().filter(({ id, parents_id }) =>
      [id, parents_id].includes(String(fields.parents_id)),
    ),
    store_product_stock_list: [],
  })),
}
