import type { StockRecord } from '../../src/sale/types.ts'
import { openProduct } from '../devices/display.ts'
import { products } from '../products/catalogue.ts'
import { tiers } from '../products/offers.ts'
import type { Shop } from '../shop.ts'
import { shops } from '../store.ts'

/** What lies in a shop's warehouse, the variants of each product together: the earliest screens call them its styles. */
const variants = (shop: Shop, shop_id: unknown): Map<string, StockRecord[]> =>
  products(shop, (shops.find((one) => one.shop_id === shop_id) ?? shops[0]!).warehouse_id)

/** The earliest sales screens have one price for all variants of a product, and 0 if a price list has no price for it. */
function styled(records: StockRecord[]) {
  const [first] = records
  const isOne = records.length === 1
  const price = (listed: unknown) => (listed === '-1' ? '0' : listed)
  return {
    ...openProduct(records),
    ...(isOne && { item_style: JSON.stringify({ '': first!.item_qty }) }),
    // A product's only style may have no name.
    ...(isOne && !first!.sub_name && { lt_item_style: JSON.stringify({ '': first!.sub_barcode }) }),
    item_sku2: first!.sub_sku,
    item_o_price: first!.item_o_price,
    nowprice: first!.now_price,
    shop_price: price(first!.shop_price0),
    shop_price1: price(first!.shop_price1),
    shop_price2: price(first!.shop_price2),
    super_shopprice: first!.super_shopprice0,
    super_shopprice1: first!.super_shopprice1,
    super_shopprice2: first!.super_shopprice2,
    super_price: first!.super_shopprice0,
    pt_get: first!.pt_get,
    pt_use: first!.pt_use,
    item_type: first!.item_type,
    soldout: Number(first!.item_qty) > 0 ? 0 : 1,
    issetcost: first!.issetcost,
  }
}

export const styledOf = (shop: Shop, item_id: string): object => styled(variants(shop, '').get(item_id)!)

export const styledProducts = (shop: Shop): ReturnType<typeof styled>[] => [...variants(shop, '').values()].map(styled)

/** The stock of a style, by its name. */
export function stockOf(shop: Shop, shop_id: unknown, item_id: string, style: unknown): StockRecord | undefined {
  const records = variants(shop, shop_id).get(item_id) ?? []
  return records.length === 1 && !style ? records[0] : records.find(({ sub_name }) => sub_name === style)
}

/** The stock of a code: `T101-` with the style's name, which may be empty, or `T104` for a product without styles. */
export function stockOfCode(shop: Shop, code: string): StockRecord | undefined {
  const [, item_id = '', style] = /^T(\d+)(?:-(.*))?$/.exec(code) ?? []
  const stock = stockOf(shop, '', item_id, style)
  const hasStyles = !!stock && !!styled(variants(shop, '').get(item_id)!).lt_item_style
  return hasStyles === (style !== undefined) ? stock : undefined
}

/** The stock that an order of the earliest screens names: `i101s1` is the second style of product 101. */
export function stockAt(shop: Shop, shop_id: unknown, key: string): StockRecord | undefined {
  const [, item_id = '', place] = /^i(\d+)(?:s(\d+))?$/.exec(key) ?? []
  const records = variants(shop, shop_id).get(item_id)
  const names = records && Object.keys(JSON.parse(styled(records).lt_item_style || '{}'))
  return stockOf(shop, shop_id, item_id, place && (names?.[Number(place)] ?? 'none'))
}

/** The unit price for a quantity of a product, whatever its styles; 0 if no quantity price applies. */
export function priceOf(shop: Shop, item_id: unknown, qty: number): number {
  const tier = tiers.find((one) => one.item_id === item_id && Number(one.min_qty) <= qty)
  const price = Number(variants(shop, '').get(String(item_id))?.[0]?.shop_price0)
  if (!tier || Number.isNaN(price)) return 0
  const value = Number(tier.dc_val)
  return { '0': value, '1': (price * (100 - value)) / 100, '2': price - value }[tier.dc_type]!
}
