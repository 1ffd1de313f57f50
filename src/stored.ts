import type { CashDrawer } from './backoffice/drawer.ts'
import type { OpenCharge } from './charges/ledger.ts'
import type { Change } from './checkout/change-due.ts'
import type { OpenProduct } from './customer/catalogue.ts'
import type { Unprinted } from './devices/unprinted.ts'
import { isOn, parsed } from './lib/lists.ts'
import type { OfflineOrder } from './offline/order.ts'
import type { OrderLine } from './orders/order.ts'
import type { Sale } from './sale/sale.ts'
import type { Cart, GiftRule, HeldCart, UnplacedOrder } from './sale/types.ts'
import type { Unsaved } from './stocktake/open-sheet.ts'

type Texts = Record<string, string>

export interface Shop {
  shop_id: string
  shop_name: string
  shop_name_en: string
  warehouse_id: string
}

export interface Warehouse {
  id: string
  warehouse_code: string
  warehouse_name: string
}

export interface CategoryNode {
  id: string
  children?: readonly CategoryNode[] | null | 'null'
}

/** What the service keeps of a staff member for all devices, by the names in its requests. */
export interface StaffState {
  /** The held carts and the saved search words, as JSON texts. */
  savecartlist: string
  savekeyword: string
  warehouse_id: string
  /** How many receipts are printed, and the title of each. */
  print_qty: Texts
  sync_stock: string
  item_col: string
  discard_floor: string
  drawer_id: string
  tmp_cart_auto_clean: string
  pos_lang: string
}

/** The keys that hold records and lists, each with its value while nothing readable is stored. */
export const records = {
  // the merchant of the signed-in staff member
  vela_shop: [] as Shop[],
  vela_warehouse: [] as Warehouse[],
  mystaff_list: [] as { email: string }[],
  item_type_arr: [] as string[],
  item_type_arr_en: [] as string[],
  drawers: [] as CashDrawer[],
  category: [] as CategoryNode[],
  vela_category_list: [] as { category_id: string; category_name: string; category_name_en: string }[],
  supplier_list: [] as { id: string; supplier_name: string }[],
  store_category: [] as unknown[],
  store_category_en: [] as unknown[],
  banner_list: [] as { photo_link: string }[],
  payout_way: {} as Texts,
  addon_payment_way: {} as Record<string, unknown>,
  addon_payment_way_v2: {} as Record<string, { payment_img: string; payment_cost?: string } | null>,
  addon_payment_way_v2_en: {} as Record<string, { payment_img: string; payment_cost?: string }>,

  // the catalogue as customers browse it
  open_products: [] as OpenProduct[],

  // the catalogue and the cart
  show_cart_data: {} as Cart,
  savecartlist: [] as HeldCart[],
  savekeyword: [] as string[],
  /** The staff member's settings when they were last the same here and on the service. Of parked carts, only hashes are kept. */
  terminal_state: {} as Partial<StaffState>,
  package_items: {} as Record<string, unknown[]>,
  free_coupon_name: {} as Texts,
  store_discount_product_list: [] as GiftRule[],
  discount_product_list: {} as Record<string, number>,

  /** The member, the discounts, the payment method, and the order that goods come back from. */
  open_sale: {} as Partial<Sale>,
  /** What the last customer gets back, until the next one is served. */
  change_due: { received: 0, change: 0 } as Change,

  // the sale's payments
  /** Payment method to the amount paid with it. */
  pay_array: {} as Texts,
  /** Amounts paid with stored credit, by the payment's number, or by question marks if that is unknown. */
  voucher_array: {} as Texts,
  /** Amounts paid on the terminal, by kind and number of the payment. */
  use_macaupass_ecr_payment_array: {} as Record<string, Texts>,
  /** Amounts of coupons that were used on the terminal, by number. */
  simplepay_coupon_array: {} as Texts,
  /** Money that was taken, or may have been, and isn't yet counted in an order or as credit. */
  open_charges: {} as Record<string, OpenCharge>,
  /** Charges whose result staff have entered, since the terminal didn't answer. Its answer may still come. */
  given_up_charges: {} as Record<string, OpenCharge>,
  /** The numbers of settlements that the terminal hasn't finished. Some take longer than staff wait. */
  asked_settlements: [] as string[],
  /** An order that was sent, but perhaps not placed. If the service refuses all of a new sale, only the reason stays. */
  refused_order: { reason: '', order: {}, paidBy: '', cart: {} } as UnplacedOrder,

  // the order that was opened last
  order_product_json: {} as Record<string, OrderLine>,

  /** Receipts that didn't print. */
  unprinted: [] as Unprinted[],

  /** Stock-take sheet to what was counted on it here and isn't saved yet. */
  stocktake_counts: {} as Record<string, Unsaved>,

  // sales made without a network
  order_data: [] as OfflineOrder[],
}

/**
 * Shortens the list of offline sales: uploaded ones keep only what the screen shows, since the database has them whole. None is
 * removed, because its position in the list is part of a sale's number.
 */
export function withoutUploadedGoods(order_data: string): string {
  const orders = parsed<(Partial<OfflineOrder> | null)[]>(order_data)
  if (!Array.isArray(orders)) return order_data
  const short = orders.map((order) => {
    if (!isOn(order?.offline_status)) return order
    const { setrand, order_date, order_id_offline_key, shop_name, pay_array, offline_status } = order!
    return { setrand, order_date, order_id_offline_key, shop_name, pay_array, offline_status }
  })
  return JSON.stringify(short)
}

/** The keys that hold plain texts. */
export type TextKey =
  | 'getToken'
  | 'myToken'
  | 'my_id'
  | 'my_email'
  | 'role_id'
  | 'id'
  | 'email'
  | 'display_name'
  | 'avatar'
  /** The merchant, who may have several shops. */
  | 'store_id'
  | 'store_name'
  | 'store_showname'
  | 'store_url'
  | 'storelogo'
  /** The shop where this till stands. */
  | 'shop_id'
  | 'warehouse_id'
  /** The service has named the warehouse, but staff haven't chosen their shop and drawer yet. */
  | 'shop_not_chosen'
  | 'set_staff_id'
  | 'total_mystaff'
  | 'setpt'
  | 'set_pt'
  | 'save_pt'
  | 'pt_type'
  | 'unit_price'
  | 'get_pt'
  | 'set_pt_pay'
  | 'unit_pt'
  | 'now_pt'
  | 'sms_signup'
  | 'pos_qronly'
  | 'pos_sync_stock'
  | 'pos_chg_qty'
  | 'set_ecash'
  | 'set_buy_voucher'
  | 'mygoeasy'
  | 'myipad'
  | 'mainchannelcode'
  | 'display_number'
  | 'cart_qtytotal'
  | 'setdev'
  | 'devicePlatform'
  | 'devicetoken'
  | 'click_order'
  | 'stocktake_sheet'
  | 'removed_carts'
  | 'clang'
  | 'keyboardshowhide'
  /** The price list that staff have chosen: 0 shop, 1 export, 2 special. */
  | 'setshop'
  | 'sel_eco'
  | 'staripadd'
  | 'btport'
  | 'btprinter'
  | 'vela_star_last_port'
  | 'select_printer'
  /** Something was printed from this device, under any login. */
  | 'had_printer'
  | 'installedPrinterName'
  | 'installedPrinterName1'
  | 'loadready_search_product'
  | 'order_user_id'
  | 'sale_code'
  | 'overpaid'
  | 'macaupass_cmd'
  | 'macaupass_txnno'
  | 'macaupass_disconnect'
  | 'macaupass_MERCHANTID'
  | 'macaupass_TERMINALID'
  | 'macaupass_cmd_voucher'
  | 'macaupass_cmd_voucher_type'
  | 'del_payment_code'
  /** The text of a record that couldn't be read. */
  | `unreadable_${string}`
  /** By merchant: the number of the last entry in `journal.ts`. */
  | `journal_${string}`
  /** By merchant: the sales, counts and money that were unfinished when staff signed out. */
  | `unsettled_${string}`
