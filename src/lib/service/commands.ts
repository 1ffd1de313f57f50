/**
 * What a command needs besides its own fields, and how its answer reads. The first number is the status that means
 * done; the text gives the request's fields where their order isn't the usual one, and `…` stands for the command's own.
 */
const commands: Record<string, readonly [done: number, fields?: string]> = {
  // sign-in, settings
  poslogin: [200, 'txtUName txtUPass todo …'],
  checktoken: [200, 'myToken todo'],
  poslogout: [300, 'myToken todo …'],
  upload_tmp: [200],
  download_tmp: [200],

  // products, the cart
  search_product2: [200, 'todo txtToken warehouse_id myToken'],
  get_wholesale_price: [200, 'todo item_id qty stock_id chk_package_item warehouse_id txtToken …'],
  update_cart: [200],
  get_wholesale: [300, 'getToken txtToken todo …'],

  // members, promotions
  nqrc_myid: [200, 'txtToken todo …'],
  member_search: [300, 'txtToken todo …'],
  conn_tel: [200, 'todo mem_id txtToken'],
  chkuserfn: [300, 'todo mem_id txtToken randcode'],
  pt_auto_save_add: [300, 'todo getToken txtToken …'],
  get_coupon: [300, 'coupon_code coupon_code_value token todo txtToken'],
  get_coupon_list: [300, 'todo getToken clang user_id txtToken'],
  get_coupon_info: [300, 'todo now_domain getToken clang coupon_id txtToken'],
  save_coupon_info: [300, 'todo now_domain getToken clang coupon_id order_type txtToken'],
  add_store_discount_product: [300, 'getToken todo …'],
  get_discount_product: [300, 'getToken todo …'],

  // checkout, stored credit
  check_stock: [300, 'txtToken todo …'],
  search_qrcode_v2: [300, 'txtToken todo …'],
  use_voucher_tel: [300, 'txtToken todo …'],
  checkout_voucher_v2: [300, 'txtToken todo …'],
  search_voucher_tel: [300, 'txtToken todo …'],
  check_voucher_user_qrcode: [300, 'txtToken todo …'],
  check_voucher_user_tel: [300, 'txtToken todo …'],
  add_voucher_user_qrcode: [300, 'txtToken todo …'],
  add_voucher_user_tel: [300, 'txtToken todo …'],

  // orders
  getshoporderlist: [200],
  getshoporder: [200, 'todo order_id txtToken …'],
  chgpayday: [300, 'txtToken todo …'],
  update_sd_to_cus: [200, 'txtToken order_id sms_text sms_img todo …'],
  get_member_order_history: [300, 'txtToken todo …'],
  refundpayway: [300, 'txtToken todo …'],
  chgpayway: [300, 'txtToken todo …'],
  chgpayway2: [300, 'txtToken todo …'],
  refund_voucher: [300, 'txtToken my_id shop_id shop_name staffmail todo …'],
  get_transfer_order: [300, 'todo getToken …'],
  order_order_status_pos: [300, 'txtToken todo …'],
  order_order_status_pos2: [300, 'txtToken todo …'],
  reprint_receipt: [300, 'txtToken todo …'],
  check_change_product: [300, 'txtToken todo …'],
  get_order: [200, 'txtToken todo …'],
  kavo_order: [300, 'txtToken todo …'],
  kavo_order_multiple: [300, 'txtToken todo …'],
  kavo_order_auto: [300, 'txtToken todo …'],
  print_kavo_label: [400, 'txtToken todo …'],
  prnt_label_kavo: [400, 'txtToken todo …'],

  // shift, reports, stock-take
  get_drawer: [300, 'getToken txtToken todo …'],
  payout_record: [200],
  pay_return_record: [200],
  getreport2: [200],
  getreport2_print: [200],
  update_item_qty: [300, 'txtToken id style_qty todo …'],

  // payment terminal
  use_macaupass_ecr: [300, 'txtToken todo …'],
  use_macaupass_ecr_gettotal: [300, 'txtToken todo …'],
  update_COUPONSNAME: [300, 'txtToken todo …'],

  // customer display
  goEasyOTP: [200, 'todo …'],
  pos_cart: [300, 'todo carthtml txtToken …'],
  poslogin_c: [200, 'txtUName txtUPass todo …'],
  get_pos_cart: [200, 'todo …'],
  search_product_open: [200, 'store_url todo'],
  smsctm3: [200, 'todo …'],

  // parcel lockers
  tolvane_chkntakeA: [200],
  tolvane_chkntakeB: [200],
  tolvane_chkntakeimport: [200],
  tolvane_postok: [200],
  tolvane_postreturn: [200],
  tolvane_postlocation: [200],
  vela_tolvane_all: [200],
  tolvane_chk: [400],
  tolvane_post: [400],
  tolvane_post_ok: [400],
  tolvane_post_back: [400],
  cancelbook: [400],
  over48: [400],
  comfirm_list: [200],
  add_credits: [200],
  tolvane_print_label: [400],
  gettolvaneorder: [200],
}

export const doneStatus = (todo: string): number => commands[todo]?.[0] ?? 300

/** Whether the answer to a command may come without a status. Its other fields then say how the request ended. */
export const hasNoStatus = (todo: string): boolean =>
  ['search_product2', 'search_product_open', 'nqrc_myid', 'get_member_order_history', 'check_cart'].includes(todo)

/** The names of a request's fields in their order; `…` for all others that the caller gives. */
export const fieldOrder = (todo: string): string[] => (commands[todo]?.[1] ?? 'todo txtToken …').split(' ')

/** Commands that staff wait for while a customer stands there. Their answers are short, and to ask again does no harm. */
const quick = new Set([
  ...['checktoken', 'download_tmp', 'get_drawer', 'get_wholesale_price', 'get_wholesale', 'update_cart', 'check_stock'],
  ...['nqrc_myid', 'member_search', 'get_coupon', 'get_coupon_list', 'get_coupon_info', 'get_order'],
  ...['add_to_cartpos', 'remove_to_cartpos', 'update_cartpos', 'chgcartitemprice', 'cleancart_pos', 'chknowcart'],
  ...['add_store_discount_product', 'get_discount_product', 'getshoporder', 'getshoporderlist', 'pos_cart'],
])

export const isQuick = (todo: string): boolean => quick.has(todo)

/**
 * How many milliseconds to wait for an answer. Commands that move money or goods have more time: if their answer is given
 * up, staff have to find out for themselves whether the service did the work.
 */
export const patience = (todo: string): number => (isQuick(todo) ? 15_000 : 60_000)
