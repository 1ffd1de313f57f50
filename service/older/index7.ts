import type { Rows } from './older.ts'

/** What the seventh generation sends, and reads of the answers. */
export const seventh: Rows = {
  poslogin: [
    'txtUName txtUPass devicetoken devicePlatform',
    'vela_shop shop_id store_id pos_banner_list setpt set_pt save_pt pt_type unit_price get_pt set_pt_pay unit_pt storelogo store_showname pos_qronly store_url store_name newcategory my_id role_id avatar getToken display_name email id my_email myToken set_ecash pos_sync_stock set_buy_voucher total_mystaff mystaff_list payout_way addon_payment_way',
  ],
  upload_tmp: ['txtToken staffemail savecartlist savekeyword warehouse_id print_qty sync_stock item_col'],
  download_tmp: ['txtToken staffemail warehouse_id', 'bookmark keyword sync_stock item_col print_qty'],
  search_product2: [
    'txtToken warehouse_id myToken',
    'total_vela_product product_list warehouse_id vela_shop total_store_voucher store_voucher_list',
  ],
  get_wholesale_price: [
    'txtToken item_id qty stock_id chk_package_item? warehouse_id item_package_val store_id',
    'store_product_stock_list vela_product_list store_product_stock_package_list',
  ],
  update_cart: [
    'txtToken item_id_qty? stock_id_qty? package_val store_id',
    'shop_item_wholesale_price_list store_product_stock_list',
  ],
  nqrc_myid: [
    'txtToken search',
    'info_name email username user_id info_tel lv_name lv_off0 lv_off1 lv_off2 lv_off3 now_pt total_sum viewhtml',
  ],
  get_coupon: ['coupon_code token txtToken', 'coupon_detail'],
  get_coupon_list: ['getToken clang user_id txtToken', 'shop_coupon_list'],
  checkout_pos_v4: [
    'txtToken shop_id setshop checkoutprice pay_array? voucher_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id discount_info_array coupon_discount_info_array return_order_id order_pt_get order_pt_use',
    'print_mpos_head print_mpos',
  ],
  search_qrcode_v2: ['txtToken qrcode amount my_id shop_id', 'order_no name credit print_mpos print_mpos2'],
  checkout_voucher_v2: [
    'txtToken qrcode voucher_id my_id voucher_pay staffmail shop_id shop_name',
    'name credit print_mpos print_mpos2',
  ],
  getshoporderlist: [
    'txtToken orderid gettype order_status start_date end_date ship_tel qrcode store_id',
    'total_vela_order vela_order_list shiptype store_id',
  ],
  getshoporder: ['txtToken order_id store_id?'],
  refundpayway: ['txtToken order_id updatepayway staff_email sale_shop shop_name'],
  order_order_status_pos: ['txtToken order_id value my_id staff_email sale_shop? vcode?'],
  reprint_receipt: ['txtToken order_id subdomain', 'print_mpos'],
  payout_record: ['txtToken staff_mail shop_id payout_remark payout_way payout_amount'],
  getreport2: ['txtToken gettype dcstart dcend staff_mail getall', 'totalprice total_offline_payment_list offpay'],
  getreport2_print: ['txtToken gettype dcstart dcend staff_mail getall', 'print_mpos'],
}

/** The commands that haven't changed since the seventh generation. */
export const unchanged =
  'checktoken poslogout member_search conn_tel chkuserfn check_stock pos_cart show_packack_item show_super_option use_voucher_tel chgpayday update_sd_to_cus chgpayway chgpayway2 refund_voucher order_order_status_pos2 print_kavo_label pay_return_record get_member_order_history get_transfer_order grenewsku update_item_qty update_item_sku goEasyOTP'
