import { present } from '../lib/lists.ts'
import type { Numeric } from '../sale/types.ts'

/** An order as the list has it. Older services leave some of it out. */
export interface OrderSummary {
  order_id: Numeric
  /** Only where a list has orders of several shops. */
  store_id?: Numeric
  order_status: string
  payment_status: string
  ship_status: string
  order_date: string
  /** `mem_address`, `kavo` and the pickup point, `jay…`, `mango…`, `tolvane_location`, or a kind of the shop's own. */
  ship_type: string
  ship_name: string
  ship_phone?: string
  ship_tel: string
  ship_address: string
  ship_country_text?: string
  user_email: string
  /** `dona` is paid on delivery, `tt` by bank transfer. */
  pay_way: string
  pay_way_text: string
  /** JSON text: payment method to amount. */
  pay_array: string | null
  checkout_price: Numeric
  total_price: Numeric
  order_type: Numeric
  sale_type?: string
  /** 3 is the present layout, anything else an older one. */
  ver: Numeric
  /** The waybill made for the order; 0 without one. */
  kavo_id?: Numeric
  kavo_is_api?: Numeric
}

/** A line of a past order, under the key that it had in the cart. */
export interface OrderLine {
  /** Names the product's page in the online shop. */
  item_code: string
  item_name: string
  item_subname: string
  item_thumb: string
  item_qty: Numeric
  item_price: Numeric
  item_subtotal: Numeric
  item_o_price: Numeric
  item_subototal: Numeric
  item_pt: Numeric
  item_ptu: Numeric
  item_pt_total: Numeric
  item_ptu_total: Numeric
  item_id: string
  stock_id: string
  sub_id: string
  item_subid: string
  item_type: Numeric
  stock_qty: Numeric
  warehouse_id: string
  oversale: Numeric
  sub_sku: string
  sub_barcode: string
  itemsub_skucode: string
  super_option_text: string
  super_option_total: Numeric
  super_option_val: Numeric
  super_option_json: string
  super_price: Numeric
  package_val: Numeric
  package_items: Record<string, { item_qty: Numeric; item_name: string; item_subname: string }>
  package_items_chk: string
  discount_product: Numeric
  addon_product: Numeric
  cs_id: Numeric
  arr_date: string
  /** Pieces that came back already. */
  return_val: Numeric
  return_record: unknown
}

/** A line of an order in the older layout. */
export interface LegacyLine {
  item_name: string
  item_style: string
  sku: string
  sku2: string
  item_code: string
  item_thumb: string
  arr_date: string
  item_price: Numeric
  item_qty: Numeric
}

/** The amounts below an order's lines, its total among them. */
export interface OrderAmounts {
  vip_lvname: string
  vip_offer: Numeric
  vip_discount: Numeric
  coupon_code: string
  coupon_discount: Numeric
  /** Above 0 a reduction, below 0 a charge. */
  qc_discount: Numeric
  /** Above 0 waived, below 0 charged. */
  payment_fee: Numeric
  plastic_bag_charge: Numeric
  pos_discount: Numeric
  other_fee: Numeric
  shipping_fee: Numeric
  discount_shipping_fee: Numeric
  total_price: Numeric
  voucher_val: Numeric
  discard_floor: Numeric
  /** From the order's entry in the list: see `loadOrder`. */
  pay_array?: string | null | undefined
  checkout_price?: Numeric | undefined
}

interface OrderRecord extends OrderAmounts {
  order_date: string
  order_status: string
  ship_type: string
  sale_type: string
  user_id: Numeric
  kavo_id: Numeric
  kavo_is_api: Numeric
}

export interface OrderMessage {
  send_date: string
  sms_text: string
  sender: string
  staff_name?: string
  sms_img?: string
}

export interface OrderDetail {
  orderid_text: string
  order_date: string
  paydate: string
  getstaff: string | null
  order_status: string
  order_status_text: string
  payment_status: string
  payment_status_text: string
  ship_status: string
  ship_status_text: string
  /** 1: it can't be completed before its payment method is changed. */
  mustdonapay: Numeric
  usertypetext: string
  cus_name: string
  cus_email: string
  comment: string
  pay_way_text: string
  payhtml: string
  shiptype: string
  shipaddress: string
  order_product: Record<string, OrderLine> | Record<string, LegacyLine> | LegacyLine[] | null
  vela_order_list: OrderRecord
  order_sms_list2: OrderMessage[] | null
  total_sms: Numeric
}

/** The number of the courier's pickup point: `kavo12` is point 12. Empty for other deliveries. */
export const courierPlace = (ship_type: string): string => (ship_type.startsWith('kavo') ? ship_type.slice(4) : '')

/** Whether an order has a waybill. Its number may have letters. */
export const hasWaybill = ({ kavo_id }: Pick<OrderSummary, 'kavo_id'>): boolean =>
  present(kavo_id) && String(kavo_id) !== '0'

/** Whether a line can be bought again. Gifts, add-ons, redemptions and goods that this order took back can't. */
export const isSoldAgain = (line: OrderLine): boolean =>
  Number(line.item_qty) > 0 &&
  Number(line.item_type) !== 100 &&
  ![line.discount_product, line.addon_product, line.item_ptu].some(Number)

/** How many pieces of a line came back already. */
export const returned = ({ return_val }: OrderLine): number => Number(return_val) || 0

/** Whether some of the goods were returned. */
export const hasReturns = (lines: Record<string, OrderLine>): boolean => Object.values(lines).some(returned)
