/*
 * Builds the commands of three older addresses from tables of what their screens send and read.
 * `olderCommands` turns each row into a command that fills in and converts fields and trims the
 * answer, and `withShortLines` wraps those that take cart lines. That check has to stay outside
 * the conversion, which adds `item_ptu_total` and `item_pt_total`, names that the check would
 * refuse.
 */
import type { Commands } from '../command.ts'
import { seventh } from './index7.ts'
import { beforeSeventh, inMarkup, withShortLines, withShownLines } from './lines.ts'
import { exactly, olderCommands, type Rows } from './older.ts'
import { report } from './report.ts'

const product =
  'id item_id item_name item_name_en sub_name sub_sku sub_barcode item_category item_o_price now_price shop_price0 shop_price1 shop_price2 super_shopprice0 super_shopprice1 super_shopprice2 pt_get pt_use item_qty item_type main_photo issetcost'

/** The product list marks packages and goods with options, but the fourth generation sells them like any other product. */
const listed = `${product} package_val super_option_val`

/**
 * Shared with the seventh generation, so an edit of these rows there changes `index` as well.
 */
const { nqrc_myid, get_coupon, checkout_voucher_v2, reprint_receipt, order_order_status_pos } = seventh as Rows

/** What the fourth generation sends to its own service, and reads of the answers. */
const fourth: Rows = {
  upload_tmp: ['txtToken staffemail savecartlist savekeyword warehouse_id print_qty'],
  download_tmp: ['txtToken staffemail warehouse_id', 'bookmark keyword print_qty'],
  search_product2: [
    'txtToken warehouse_id myToken',
    'total_vela_product product_list qtytotal warehouse_id vela_shop total_store_voucher store_voucher_list',
    listed,
  ],
  get_wholesale_price: [
    'txtToken item_id qty stock_id',
    'wholesale_price_list total_wholesale_price store_product_stock_list',
    product,
  ],
  update_cart: ['txtToken item_id_qty?', 'shop_item_wholesale_price_list'],
  nqrc_myid: nqrc_myid!,
  get_coupon: get_coupon!,
  checkout_voucher_v2: checkout_voucher_v2!,
  reprint_receipt: reprint_receipt!,
  order_order_status_pos: order_order_status_pos!,
}

/**
 * `getreport2` goes straight to `report`, so it gets no `drawer_id` filled in and its answer isn't
 * cut down.
 */
export const index = {
  ...withShortLines(
    olderCommands(
      fourth,
      'check_stock grenewsku update_item_qty update_item_sku order_order_status_pos2 pay_return_record',
      beforeSeventh,
    ),
  ),
  getreport2: exactly('txtToken gettype dcstart dcend staff_mail getall', report),
}

/** The fourth generation sends its orders to `index2.php`. */
const orders: Rows = {
  checkout_pos_v4: [
    'txtToken shop_id setshop checkoutprice pay_array? voucher_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id discount_info_array coupon_discount_info_array',
    'print_mpos_head print_mpos',
  ],
}
/**
 * Points are converted line by line: 2 pieces with an `item_ptu` of 10 reach the checkout as 5
 * each and 10 in total, and -2 pieces as 5 each and -10 in total.
 */
export const index2 = withShortLines(olderCommands(orders, '', beforeSeventh))

/** The fifth generation sends orders and more to `index5.php`. */
const fifth = withShortLines(
  olderCommands(
    {
      ...orders,
      upload_tmp: seventh.upload_tmp!,
      download_tmp: seventh.download_tmp!,
      chgpayway2: ['txtToken order_id updatepayway staff_email sale_shop'],
      order_order_status_pos: order_order_status_pos!,
    },
    'getshoporder order_order_status_pos2',
    beforeSeventh,
  ),
)
/**
 * The lines are cut to a plain list first; then the three named texts, where present, are escaped
 * and put in bold.
 */
export const index5: Commands = {
  ...fifth,
  getshoporder: inMarkup(withShownLines(fifth.getshoporder!), 'order_date', 'shiptype', 'shipaddress'),
}
