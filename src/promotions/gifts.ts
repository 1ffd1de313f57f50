import { listed } from '../lib/lists.ts'
import { cents } from '../lib/money.ts'
import type { Cart, CartLine, GiftRule, Numeric } from '../sale/types.ts'

export interface GiftStock {
  id: string
  item_id: string
  sub_id: string
  itemsub_skucode: string
  sub_barcode: string
  item_name: string
  item_name_en?: string
  sub_name: string
  sub_name_en: string
  item_o_price: Numeric
  main_photo: string
  item_qty: Numeric
  super_price: Numeric
  oversale: Numeric
}

/** The service's answer about the gifts. The keys in it are the ids of the rules. */
export interface Gifts {
  store_product_stock_list: Record<string, GiftStock[]>
  get_products: Record<string, { stock_id: Numeric; qty: Numeric }[]>
  store_discount_product_list: Record<string, GiftRule>
  /** Older sales screens also give gifts without enough stock, but mark them. */
  evenShort?: boolean
}

const whole = (value: unknown): number => Math.trunc(Number(value)) || 0

/** The line of a gift. Orders are sent with these fields, in this order. */
const giftLine = (rule: GiftRule, stock: GiftStock, item_qty: number, short: boolean) =>
  ({
    dp_id: rule.id,
    itemtype: rule.item_type,
    item_type: rule.item_type,
    item_id: stock.item_id,
    stock_id: stock.id,
    real_id: stock.id,
    sub_sku: stock.itemsub_skucode,
    sub_barcode: stock.sub_barcode,
    item_subid: stock.sub_id,
    item_name: stock.item_name,
    sub_name: stock.sub_name,
    item_subname: stock.sub_name,
    item_subname_en: stock.sub_name_en,
    item_o_price: Number(stock.item_o_price),
    item_price: 0,
    price_change: 0,
    nowprice: 0,
    item_ptu: 0,
    item_ptu_total: 0,
    item_pt: 0,
    item_pt_total: 0,
    item_qty,
    item_img: stock.main_photo,
    item_inStock: whole(stock.item_qty),
    item_subtotal: 0,
    item_subototal: 0,
    super_price: stock.super_price,
    super_option_total: 0,
    super_option_val: 0,
    super_option_text: '',
    super_option_json: '[]',
    package_val: 0,
    package_items: '' as unknown,
    package_items_chk: '',
    oversale: stock.oversale,
    discount_product: 1,
    parents_id: Number(rule.parents_id) === 1 ? rule.id : rule.parents_id,
    item_shipping: '{}',
    status: 1,
    stock_status: short ? 0 : 1,
    cs_id: 0,
    item_name_en: stock.item_name_en ?? stock.item_name,
    sub_name_en: stock.sub_name_en,
  }) as CartLine

/**
 * The gift lines. Each rule leaves out what the stock isn't enough for beside the goods in the cart. If two rules
 * give the same product, it gets one line.
 */
export function giftLines(gifts: Gifts, sets: Record<string, Numeric>, held: Record<string, number>): Cart {
  const lines: Record<string, CartLine> = {}
  for (const [id, stocks] of Object.entries(gifts.store_product_stock_list)) {
    for (const stock of listed(stocks)) {
      for (const { stock_id, qty } of listed(gifts.get_products[id])) {
        const quantity = whole(Number(qty) * Number(sets[id]))
        const short = Number(stock.oversale) === 0 && (held[stock.id] ?? 0) + quantity > whole(stock.item_qty)
        if (String(stock_id) !== String(stock.id) || quantity <= 0 || (short && !gifts.evenShort)) continue
        const key = `d_${stock.id}`
        const rule = gifts.store_discount_product_list[id]!
        lines[key] = giftLine(rule, stock, quantity + (lines[key]?.item_qty ?? 0), short)
      }
    }
  }
  return lines
}

/** The products that a rule counts. */
export const listedItems = ({ item_id_json }: Pick<GiftRule, 'item_id_json'>) =>
  listed<{ item_id: Numeric; item_name: string }>(item_id_json)

/** Whether the cart has earned the chosen gifts. */
export function pickerMet(rows: readonly { sets: string; buyup: Numeric }[], progress: Numeric): boolean {
  if (rows.some(({ sets }) => !/^\d+$/.test(sets.trim()))) return false
  return rows.reduce((sum, { sets, buyup }) => sum + Number(sets) * cents(buyup), 0) <= cents(progress)
}
