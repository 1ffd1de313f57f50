import type { Words } from '../lib/page/texts.ts'
import type { PriceList } from '../products/prices.ts'

/** A number, which the service may write as a text: 12.5 or '12.5'. */
export type Numeric = number | string

/** 0 sold from stock, 1 pre-sale, 2 group purchase, 3 purchasing on the customer's behalf. */
export type SaleType = '0' | '1' | '2' | '3'
export type SaleTypeAmounts = Record<SaleType, number>

/** One part of a package line, under its stock id. */
export interface PackagePart {
  item_qty: number
  item_subname: string
  item_subname_en: string
  item_subid: string
  item_id: string
  real_id: string
  stock_id: string
  item_name: string
  item_name_en: string
  sub_sku: string
  sub_barcode: string
  item_img: string
  item_inStock: number
  oversale: number
  item_type: Numeric
  arr_date?: string
  ppc?: string
  setprice?: Numeric
  status: number
  /** 0: too few are in stock, and no more may be sold. */
  stock_status?: number
}

/**
 * One line of the cart. Its key tells its kind: `A-` sale, `B-` return, `d_` gift, `pt` points redemption,
 * `ap-` add-on, with the chosen options (`:…`) and package parts (`_…`) joined on.
 */
export interface CartLine {
  itemtype: Numeric
  item_id: string
  stock_id: string
  sub_sku: string
  sub_barcode: string
  item_subid?: string
  item_name: string
  item_name_en: string
  sub_name: string
  sub_name_en: string
  item_o_price: number
  /** The unit price before options, as it is on the price list or was typed. */
  nowprice: Numeric
  /** The unit price with options. */
  item_price: number
  /** 1: the price was set by hand; the price before stands in `item_price_nochg` and `item_subtotal_nochg`. */
  price_change: number
  item_price_nochg?: number
  item_subtotal_nochg?: number
  item_qty: number
  item_ptu: number
  item_ptu_total: number
  item_pt: number
  item_pt_total: number
  item_img: string
  item_inStock: number
  item_subtotal: number
  /** What returned goods were sold for, where less is paid back. The service isn't told. */
  sold_subtotal?: number
  /** The line's amount at the regular price, without what the chosen options cost. */
  item_subototal: number
  /** 1: a special-priced line, which some discounts leave out. */
  super_price: Numeric
  super_option_total: number
  super_option_text: string
  super_option_json: string
  super_option_val: Numeric
  super_wholesale_price: Numeric
  member_price: Numeric
  member_lv_price: Numeric
  pt_use_json?: string
  pt_use_val: number
  pt_use_pay?: number
  pt_use_status?: Numeric
  now_step: number
  addon_product: number
  ap_id?: string
  /** The consignor whose goods these are; 0 = the shop's own. */
  cs_id: Numeric
  box_id?: Numeric
  package_val?: Numeric
  package_items?: Record<string, PackagePart>
  package_items_chk?: string
  package_edit_date?: Numeric
  oversale: Numeric
  /** The product's arrival date, or what staff have typed in its place. */
  arr_date?: string
  /** 0: too few are in stock, and no more may be sold. */
  stock_status?: number
  /** 1: a gift, granted by the rule `dp_id`. */
  discount_product?: number
  dp_id?: string
  parents_id?: string
  item_shipping?: Numeric
  status?: Numeric
  item_type?: Numeric
  real_id?: string
  item_subname?: string
  item_subname_en?: string
}

/** The lines by their keys, in the order in which they were added. To change a cart, call `changeCart`. */
export type Cart = { readonly [key: string]: Readonly<CartLine> }

/**
 * One stock record of the catalogue: a variant of a product in the chosen warehouse. A price of -1 means none. Older services
 * leave some fields out.
 */
export interface StockRecord {
  id: string
  item_id: string
  sub_id: string
  item_name: string
  item_name_en: string
  sub_name: string
  sub_name_en: string
  sub_sku: string
  sub_barcode: string
  /** Codes that all variants have in common, on the earliest services. */
  item_no?: string
  item_sku2?: string | null
  item_category: string
  main_photo: string
  item_qty: Numeric
  oversale: Numeric
  /** 1: looks sold out, whatever the stock, but can be sold. Only the earliest services tell it. */
  soldout?: Numeric
  item_type: Numeric
  item_o_price: Numeric
  now_price: Numeric
  shop_price0: Numeric
  shop_price1: Numeric
  shop_price2: Numeric
  super_shopprice0: Numeric
  super_shopprice1: Numeric
  super_shopprice2: Numeric
  pt_get: Numeric
  pt_use: Numeric
  /** In the list of products for points: how many points one costs there. */
  product_pt_use?: Numeric
  pt_use_status?: Numeric
  pt_use_pay?: Numeric
  pt_use_json?: string
  super_option_val: Numeric
  super_option_json?: string
  super_wholesale_price?: Numeric
  member_price?: Numeric
  member_lv_price?: Numeric
  package_val: Numeric
  package_items?: string
  cs_id?: Numeric
  box_id?: Numeric
  ppc?: string
  issetcost: Numeric
}

/** Each step takes `step_amount` off the price and costs `step_pt` more points. The full price costs `pt_use_minpay` points. */
export interface PointsRedemptionRule {
  step_pt: Numeric
  step_amount: Numeric
  pt_use_minpay: Numeric
}

/** A store's gift rule: reaching its threshold grants products. */
export interface GiftRule {
  id: string
  title: string
  set_type: Numeric
  buyup: Numeric
  item_type: Numeric
  sale_type?: Numeric
  obj_user?: string
  eash_type?: Numeric
  /** How often a member may have its gifts. */
  use_times?: Numeric
  /** JSON text of the gifts. */
  get_products: string
  /** JSON text of the products that count towards the threshold. */
  item_id_json: string
  /** 1: heads a group, from whose gifts staff can choose. The group's other rules have the head's id. */
  parents_id: string
}

/** A parked cart. */
export interface HeldCart {
  cartlist: Cart
  /** Local time, without leading zeros: `2024-3-5 9:7:3:`, or `2024年3月5日9時7分3秒` from an older sales screen. */
  save_date: string
  /** The phone, email or code that found the member; empty for a walk-in customer. */
  searchmeminfo: string
  /** The member's id. Older tills didn't note it. */
  mem_id?: string
  mem_name?: string
  total_product: number
  /** The price list that it goes by. */
  list?: PriceList
  /** Where it was parked: its goods lie in that shop's warehouse. */
  shop_id?: string
  /** The phone to call when the goods are ready. */
  pickup_phone?: string
  /** The address that gets a copy of its order. */
  mail_to?: string
  /** The customer is no member, and the order says “take-away” instead of “walk-in”. */
  take_away?: 1
  /** The service hasn't told what its goods cost: it gave no answer, or the till was offline. */
  old_prices?: 1
  /** The code of its sale, by which the entry is found once the sale is paid. */
  sale_code?: string
  /** The sale's new code, after staff have given up one of its orders. */
  later_code?: string
  paid?: 1
  /** The former discounts and coupons as a text, for staff who have to give them again. */
  discounts?: Words
  /** The cart was paid for, but its order was refused in part, or got no answer. */
  sent?: { refused_order: UnplacedOrder }
}

/**
 * The part of a sale that was refused, or got no answer, with the reason and the payment. If `cart` is empty, the whole sale was
 * refused: staff read the reason, and can change the sale as before.
 */
export interface UnplacedOrder {
  reason: string
  order: Record<string, unknown>
  paidBy: string
  cart: Cart
  /** How many cents were taken off each line of the whole sale. */
  off?: Record<string, number>
  /** The service has surely refused the lines. If unset, an answer is missing, and they may be ordered. */
  notPlaced?: boolean
  /** Where only some of the orders are surely refused: their reasons, by what `goodsIn` names them. */
  refused?: Record<string, string>
  /**
   * When the lines were first sent, by this device's clock: `2027-01-01 12:05`. Tries that were surely refused don't count. Older
   * versions noted the day alone.
   */
  sentOn?: string
}

/** A member as the service describes one. */
export interface Member {
  user_id: Numeric
  info_name: string
  email: string
  username: string
  info_tel: string
  lv_name: string
  /** The level's discount in percent on each sale type. */
  lv_off0: Numeric
  lv_off1: Numeric
  lv_off2: Numeric
  lv_off3: Numeric
  now_pt: Numeric
  total_sum: string
  total_vela_order: Numeric
  set_pt: Numeric
  pt_save_type: Numeric
  pt_auto_save: Numeric
  viewhtml: string
}
