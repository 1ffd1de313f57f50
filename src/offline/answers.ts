import type { Known } from '../cart/cart-line.ts'
import { listed, parsed } from '../lib/lists.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { type Fields, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { itemOf, items } from '../products/items.ts'
import type { GiftStock, Gifts } from '../promotions/gifts.ts'
import { memberId, sale } from '../sale/sale.ts'
import type { GiftRule, Numeric, StockRecord } from '../sale/types.ts'

/** Without a network, the device itself answers the cart's requests, from the catalogue that it has downloaded last. */

/** An answer that changes nothing, and that staff aren't told of. */
const nothing = { over: true }

const record = (id: unknown): StockRecord | undefined => itemOf(String(id))

/** Answers about a product that is added, or whose line changes. */
function addtocart_offline({ stock_id, chk_package_item }: Fields): Known | typeof nothing {
  const item = record(String(stock_id).split('_')[0])
  if (!item) return nothing
  return {
    store_product_stock_list: [item],
    vela_product_list: [item],
    store_product_stock_package_list: Object.keys(chk_package_item ?? {}).flatMap((id) => record(id) ?? []),
  }
}

/** Answers with the gift rules. Only the service knows quantity prices, members' prices and the stock. */
const update_cart_offline = () => ({ store_discount_product_list: store.get('store_discount_product_list') })

const asGift = (item: StockRecord): GiftStock => ({
  ...item,
  itemsub_skucode: item.sub_sku,
  super_price: item.super_shopprice0,
})

/** Answers with the gifts that the cart has earned. */
function add_discount_product_offline({ discount_product_list }: Fields): Gifts {
  const granted = store.get('store_discount_product_list').filter(({ id }) => id in (discount_product_list as object))
  const byRule = <T>(value: (rule: GiftRule) => T) => Object.fromEntries(granted.map((rule) => [rule.id, value(rule)]))
  const products = byRule((rule) => listed<{ stock_id: Numeric; qty: Numeric }>(rule.get_products))
  return {
    get_products: products,
    store_product_stock_list: byRule(({ id }) =>
      [...new Set(products[id]!.map(({ stock_id }) => String(stock_id)))].flatMap((stock_id) => {
        const item = record(stock_id)
        return item ? asGift(item) : []
      }),
    ),
    store_discount_product_list: byRule((rule) => rule),
  }
}

/** Answers with the gifts among which the customer can choose. */
const get_discount_product_offline = ({ parents_id }: Fields) => ({
  store_discount_product_list: store
    .get('store_discount_product_list')
    .filter((rule) => [rule.id, rule.parents_id].includes(String(parents_id))),
})

function show_super_option_offline({ stock_id }: Fields) {
  const item = record(stock_id)
  if (!parsed(item?.super_option_json)) return { status: -1, ok: false, refused: true }
  return { vela_product_list: item, store_product_stock_list: item }
}

interface Part {
  item_id: Numeric
  product_stock_id: Numeric
  sub_id: Numeric
}

/** The variants of a package's part. A fixed one is found by `sub_id`, because its stock id may be another warehouse's. */
function variants(part: Part): StockRecord[] {
  const own = [...items.main.values()].filter(({ item_id }) => item_id === String(part.item_id))
  return Number(part.product_stock_id) ? own.filter(({ sub_id }) => sub_id === String(part.sub_id)) : own
}

function show_packack_item_offline({ item_id }: Fields) {
  const item = [...items.main.values()].find((one) => one.item_id === item_id)
  const offered: Record<string, Record<string, StockRecord>> = {}
  for (const part of listed<Part>(item?.package_items)) {
    const found = variants(part).map((variant) => [variant.id, variant])
    offered[part.item_id] = { ...offered[part.item_id], ...Object.fromEntries(found) }
  }
  return { vela_product_list: item, package_product: offered }
}

/** Members can't be looked up offline. For a return, the member's id from the old order is enough to take back the points. */
const addmyidfn_offline = ({ search }: Fields) => {
  if (!search || search !== sale.returnedBy) return nothing
  return memberId() === search ? sale.member! : { user_id: search, lv_off0: 0, now_pt: 0, total_sum: '0.00' }
}

/** The answers by command. All other commands need the service; staff are told if it can't be reached. */
const answers: Record<string, (fields: Fields) => object> = {
  get_wholesale_price: addtocart_offline,
  update_cart: update_cart_offline,
  add_store_discount_product: add_discount_product_offline,
  get_discount_product: get_discount_product_offline,
  show_super_option: show_super_option_offline,
  show_packack_item: show_packack_item_offline,
  nqrc_myid: addmyidfn_offline,
  get_drawer: () => (store.has('drawers') ? { pos_drawer_list: store.get('drawers') } : nothing),
  // These can wait for the network.
  search_product2: () => nothing,
  download_tmp: () => nothing,
  upload_tmp: () => nothing,
  use_macaupass_ecr: () => nothing,
  update_COUPONSNAME: () => nothing,
}

/** While staff sell offline, the device answers what it can. */
export function answer_on_device(): void {
  service.onDevice = (todo, fields) => (isOffline() && todo in answers ? answers[todo]!(fields) : undefined)
}
