import { lastOf, listed } from '../lib/lists.ts'
import { amount, amount_round, cents } from '../lib/money.ts'
import type { AddonItem } from '../products/items.ts'
import { isSpecial, listPrice, type Offer, type PriceList, readPrice, redemption } from '../products/prices.ts'
import type { Cart, CartLine, Numeric, PackagePart, StockRecord } from '../sale/types.ts'

/** The choices that were made for a product before it was added. */
export interface Choice {
  /** The chosen options: what they append to the cart key, their text, and what they add to the unit price. */
  options?: { key: string; text: string; total: number }
  /** Each step of a points redemption costs more points and less money. */
  step?: number
  /** Units of each part in one package, by the part's stock id. */
  parts?: Record<string, number>
}

export interface Wanted extends Choice {
  item: StockRecord
  list: PriceList
  /** Paid with points. */
  redeemed?: boolean
  /** The offer under which it is an add-on. */
  addon?: AddonItem
}

/** The service's answer about a product that is being added. */
export interface Known {
  store_product_stock_list: StockRecord[]
  /** Missing where the service knows neither packages nor options. */
  vela_product_list?: {
    arr_date?: string
    package_edit_date?: Numeric
    package_val?: Numeric
    package_items?: string
    super_option_json?: string
  }[]
  store_product_stock_package_list?: (StockRecord & { arr_date?: string })[]
}

/** How the store gives points: per line (`save_pt` 1) or per order. Spending `unit_price` earns one point. */
export interface PointRules {
  save_pt: Numeric
  unit_price: Numeric
  /** Points go by the line's real price, not by the one before tiers and member prices, and aren't rounded. */
  exact?: boolean
  /** The unit price that points go by, if it isn't the one on the price list. */
  priceOf?: (line: CartLine) => Numeric
}

/** `pt_get` points for each unit, or with -1 by the price. */
function earned(pt_get: Numeric, price: number, quantity: number, rules: PointRules): number {
  const { save_pt, unit_price, exact } = rules
  const whole = exact ? Number : Math.trunc
  if (Number(save_pt) !== 1) return 0
  if (Number(pt_get) !== -1) return whole((Number(pt_get) || 0) * quantity)
  return cents(unit_price) > 0 ? whole(price / cents(unit_price)) : 0
}

/** The line with another quantity, and with the amounts and points that follow from it. */
export function withQuantity(line: CartLine, quantity: number, pt_get: Numeric, rules: PointRules): CartLine {
  const usual = cents(rules.priceOf?.(line) ?? line.nowprice) + cents(line.super_option_total)
  const price = rules.exact ? cents(line.item_price) : usual
  const points = earned(pt_get, price * quantity, quantity, rules)
  return {
    ...line,
    item_qty: quantity,
    item_subtotal: amount(cents(line.item_price) * quantity),
    item_subototal: amount(cents(line.item_o_price) * quantity),
    item_ptu_total: amount_round(line.item_ptu * quantity),
    item_pt: points,
    item_pt_total: points,
  }
}

/** Without a network, a package's key may name its parts in another order. It is still the same package. */
function inAnyOrder(key: string, cart: Cart): string {
  const sorted = (one: string) => {
    const [own, ...parts] = one.split('_')
    return [own, ...parts.sort()].join('_')
  }
  return Object.keys(cart).find((other) => sorted(other) === sorted(key)) ?? key
}

/** The cart key of a product. The same product with the same choices gets the same key, and so the same line. */
export function cartKey(
  { item, redeemed, step = 0, addon, options }: Wanted,
  parts: PackagePart[],
  cart: Cart,
): string {
  const status = redeemed ? Number(item.pt_use_status) : 0
  const kind = addon ? 'ap' : status === 2 ? `pt${step}` : status === 1 ? 'pt' : 'A'
  // Two offers may hold the same product at different prices.
  const id = addon?.tile_id ?? item.id
  const own = `${kind}-${id}${options?.key ?? ''}`
  const key = parts.length ? inAnyOrder([own, ...parts.map(({ stock_id }) => stock_id)].join('_'), cart) : own
  const held = cart[key]?.package_items ?? {}
  // A past order that is sold again has its numbers as texts.
  const other = parts.some(({ stock_id, item_qty }) => held[stock_id] && Number(held[stock_id].item_qty) !== item_qty)
  // The key names the parts, but not how many of each: three cups and a bowl aren't the same as a cup and three bowls.
  const counted = `${key}x${parts.map(({ item_qty }) => item_qty).join('x')}`
  return other || counted in cart ? counted : key
}

/** Whether the product has a readable price. */
export const isPriced = ({ item, list, redeemed, addon }: Wanted): boolean =>
  redeemed || (addon ? readPrice(addon.addon_product_price) : listPrice(item, list)) !== undefined

function offerOf({ item, list, redeemed, step = 0, addon }: Wanted, stock: StockRecord): Offer {
  if (redeemed) return redemption(stock, step)
  const points = Number(item.item_type) === 100 ? Number(item.pt_use) : 0
  return { price: addon ? amount_round(addon.addon_product_price) : (listPrice(item, list) ?? 0), points }
}

/** Products for members, of type 100, have type 0 in the cart. */
const saleTypeOf = ({ item_type }: StockRecord) => (Number(item_type) === 100 ? 0 : item_type)

/** The line for the next customer, without the price and the sale type that staff gave the last one. */
export const unedited = (line: CartLine, item: StockRecord | undefined): CartLine =>
  ({ ...line, price_change: 0, itemtype: item ? saleTypeOf(item) : line.itemtype }) as CartLine

/** The values that a line gets only when it is new. */
function identity({ item, list, redeemed, step = 0, addon }: Wanted, stock: StockRecord) {
  return {
    itemtype: saleTypeOf(item),
    item_id: item.item_id,
    stock_id: item.id,
    sub_sku: item.sub_sku,
    sub_barcode: item.sub_barcode,
    item_subid: stock.sub_id,
    item_name: item.item_name,
    item_name_en: item.item_name_en,
    sub_name: item.sub_name,
    sub_name_en: item.sub_name_en,
    item_o_price: Number(item.item_o_price),
    price_change: 0,
    item_img: item.main_photo,
    item_inStock: Math.trunc(Number(item.item_qty)),
    super_price: isSpecial(item, list),
    oversale: stock.oversale,
    now_step: redeemed ? step : 0,
    pt_use_val: redeemed ? 1 : 0,
    ...(redeemed && {
      pt_use_json: stock.pt_use_json,
      pt_use_pay: Number(stock.pt_use_pay),
      pt_use_status: stock.pt_use_status,
    }),
    addon_product: addon ? 1 : 0,
    ...(addon && { ap_id: addon.ap_id }),
  }
}

/** The line with what the service says about its product today. */
export function refreshed<Line extends Partial<CartLine>>(
  line: Line,
  { store_product_stock_list, vela_product_list }: Known,
) {
  const [stock, product] = [store_product_stock_list[0]!, vela_product_list?.[0]]
  return {
    ...line,
    cs_id: stock.cs_id,
    box_id: stock.box_id,
    package_edit_date: product?.package_edit_date,
    // The product's arrival date is newer than a typed remark, and replaces it. Without a date, the remark stays.
    arr_date: product?.arr_date || line.arr_date,
  }
}

/** The line after `quantity` units were added. `held` is the line that is in the cart already, if there is one. */
export function added(
  held: CartLine | undefined,
  quantity: number,
  wanted: Wanted,
  known: Known,
  rules: PointRules,
): CartLine {
  const { item, options = { text: '', total: 0 } } = wanted
  const stock = known.store_product_stock_list[0]!
  const { price, points } = offerOf(wanted, stock)
  const nowprice = held?.price_change ? held.nowprice : price
  const unchanged =
    held && cents(held.nowprice) === cents(nowprice) && cents(held.super_option_total) === cents(options.total)
  const line = {
    ...(held ?? identity(wanted, stock)),
    nowprice,
    // The price of the last repricing stays until the next one.
    item_price: unchanged ? held.item_price : amount(cents(nowprice) + cents(options.total)),
    item_ptu: points,
    super_option_total: options.total,
    super_option_text: options.text,
    super_option_json: wanted.options ? (known.vela_product_list?.[0]?.super_option_json ?? '') : '',
    super_option_val: item.super_option_val,
    super_wholesale_price: item.super_wholesale_price,
    member_price: item.member_price,
    member_lv_price: item.member_lv_price,
  }
  return withQuantity(refreshed(line, known) as CartLine, (held?.item_qty ?? 0) + quantity, stock.pt_get, rules)
}

/** The fields that only packages have. */
export const packageFields = (key: string, parts: PackagePart[], known: Known): Partial<CartLine> => ({
  package_val: known.vela_product_list?.[0]?.package_val,
  package_items: Object.fromEntries(parts.map((part) => [part.stock_id, part])),
  package_items_chk: key,
})

/** The parts of a package in the service's order. If it doesn't know one of them, undefined comes back. */
export function packageParts(chosen: Record<string, number>, known: Known): PackagePart[] | undefined {
  const set = listed<{ item_id: string; setprice: Numeric }>(known.vela_product_list?.[0]?.package_items)
  const parts = listed(known.store_product_stock_package_list).filter(({ id }) => id in chosen)
  if (parts.length < Object.keys(chosen).length) return undefined
  return parts.map((part) => ({
    item_qty: chosen[part.id]!,
    item_subname: part.sub_name,
    item_subname_en: part.sub_name_en,
    item_subid: part.sub_id,
    item_id: part.item_id,
    real_id: part.id,
    stock_id: part.id,
    item_name: part.item_name,
    item_name_en: part.item_name_en,
    sub_sku: part.sub_sku,
    sub_barcode: part.sub_barcode,
    item_img: part.main_photo,
    item_inStock: Math.trunc(Number(part.item_qty)),
    oversale: Math.trunc(Number(part.oversale)),
    item_type: part.item_type,
    arr_date: part.arr_date,
    ppc: part.ppc,
    setprice: lastOf(set.filter(({ item_id }) => String(item_id) === part.item_id))?.setprice ?? 0,
    status: 1,
  }))
}
