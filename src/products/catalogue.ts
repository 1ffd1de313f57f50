import type { VoucherPackage } from '../credit/packages.ts'
import { isOn, listed, present } from '../lib/lists.ts'
import type { GiftRule, Numeric, StockRecord } from '../sale/types.ts'
import type { Shop, Warehouse } from '../stored.ts'
import type { AddonItem, ListName } from './items.ts'
import { type Packed, pack, placesIn } from './shelf.ts'

/** An add-on offer: products at a lower price for a cart that has reached a threshold. */
interface AddonOffer {
  id: string
  title: string
  /** JSON text: the stock records on offer, each with its price. */
  get_products: string
  max_qty: Numeric
  buyup: Numeric
  set_type: Numeric
  item_id_json: string
  item_type: Numeric
}

/** The service's answer about a warehouse and its products. */
export interface Catalogue {
  store_info: { kavo_default_item?: string }
  warehouse_id: string
  vela_warehouse_list: Warehouse[]
  vela_shop: Shop[]
  total_vela_product: Numeric
  product_list: StockRecord[]
  wholesale_price_list: { item_id: string }[]
  total_item_pt: Numeric
  item_pt_list: StockRecord[]
  store_addon_product_list: AddonOffer[]
  addon_stock_list: StockRecord[]
  total_store_voucher: Numeric
  store_voucher_list: VoucherPackage[]
  free_coupon_name: Record<string, string>
  store_discount_product_list: GiftRule[]
}

/** The long lists, prepared for the page. */
export interface Arranged {
  main: Packed
  points: Packed
  package_items: Record<string, unknown[]>
}

/** The products of all add-on offers, each with the price of its offer. */
export function offered({ store_addon_product_list, addon_stock_list }: Partial<Catalogue>): Map<string, AddonItem> {
  const records = new Map(listed(addon_stock_list).map((record) => [record.id, record]))
  const found = new Map<string, AddonItem>()
  for (const { id: ap_id, title, get_products, item_type, ...terms } of listed(store_addon_product_list)) {
    for (const { stock_id, price } of listed<{ stock_id: string; price: Numeric }>(get_products)) {
      const record = records.get(String(stock_id))
      if (!record) continue
      const tile_id = found.has(record.id) ? `${record.id}_${ap_id}` : record.id
      found.set(tile_id, {
        ...record,
        ...terms,
        ap_id,
        tile_id,
        title,
        addon_product_price: price,
        offer_item_type: item_type,
      })
    }
  }
  return found
}

/** The parts of each package, which other scripts read from the device. Our own code reads them from the product. */
function packageParts(products: readonly StockRecord[]): Record<string, unknown[]> {
  const parts: Record<string, unknown[]> = {}
  for (const { item_id, package_val, package_items } of products) {
    if (isOn(package_val)) parts[item_id] = listed(package_items)
  }
  return parts
}

const textOf = (answer: object) => new TextEncoder().encode(JSON.stringify(answer))

/** Prepares the long lists of an answer. That is slow, so a worker does it where one can run. */
export function arrange(answer: Partial<Catalogue>, json = textOf(answer)): Partial<Catalogue> & Arranged {
  const { product_list, item_pt_list, ...rest } = answer
  const places = placesIn(json)
  const packed = (list: unknown, items: StockRecord[], name: ListName, inAnswer?: number[]): Packed => {
    if (Array.isArray(list) && list.every(present)) return pack(items, name, json, inAnswer)
    // The service sent an object instead of a list, or a list with empty entries. The browser sorts an object's entries, and the
    // empty ones are left out, so the products no longer match the places in the text.
    const own = textOf({ items })
    return pack(items, name, own, placesIn(own).items)
  }
  const products = listed(product_list).slice(0, Number(rest.total_vela_product))
  const redeemable = listed(item_pt_list).slice(0, Number(rest.total_item_pt))
  return {
    ...rest,
    main: packed(product_list, products, 'main', places.product_list),
    points: packed(item_pt_list, redeemable, 'points', places.item_pt_list),
    package_items: packageParts(products),
  }
}
