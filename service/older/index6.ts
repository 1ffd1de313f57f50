import { seventh, unchanged } from './index7.ts'
import { olderCommands, type Rows } from './older.ts'

const [order, receipts] = seventh.checkout_pos_v4!

/** What the sixth generation sends otherwise than the seventh, and reads of the answers. */
const sixth: Rows = {
  ...seventh,
  get_wholesale_price: ['txtToken item_id qty stock_id', 'store_product_stock_list vela_product_list'],
  update_cart: ['txtToken item_id_qty?', 'shop_item_wholesale_price_list'],
  pos_cart: ['txtToken carthtml hostname connentcode discount_area_html odiscount_area_html'],
  checkout_pos_v4: [order.replace(' order_pt_get order_pt_use', ''), receipts],
  getshoporderlist: ['txtToken orderid gettype order_status start_date end_date ship_tel qrcode'],
  getshoporder: ['txtToken order_id'],
}

export const index6 = olderCommands(sixth, unchanged.replace(' get_coupon_list', '').replace(' show_packack_item', ''))
