const usual = 'todo txtToken …'
const tokenFirst = 'txtToken todo …'

/**
 * For each command, the status that means done, and the order of the request's fields: `…` stands for the command's own.
 * Commands that aren't named here are done with 300, and have the `usual` fields.
 */
const forms: readonly (readonly [commands: string, done: number, fields: string])[] = [
  // sign-in, settings
  ['poslogin poslogin_c', 200, 'txtUName txtUPass todo …'],
  ['checktoken', 200, 'myToken todo'],
  ['poslogout', 300, 'myToken todo …'],
  ['upload_tmp download_tmp', 200, usual],

  // products, the cart
  ['search_product2', 200, 'todo txtToken warehouse_id myToken'],
  ['get_wholesale_price', 200, 'todo item_id qty stock_id chk_package_item warehouse_id txtToken …'],
  ['update_cart', 200, usual],
  ['get_wholesale get_drawer', 300, 'getToken txtToken todo …'],

  // members, promotions
  ['nqrc_myid', 200, tokenFirst],
  ['member_search', 300, tokenFirst],
  ['conn_tel', 200, 'todo mem_id txtToken'],
  ['chkuserfn', 300, 'todo mem_id txtToken randcode'],
  ['pt_auto_save_add', 300, 'todo getToken txtToken …'],
  ['get_coupon', 300, 'coupon_code coupon_code_value token todo txtToken'],
  ['get_coupon_list', 300, 'todo getToken clang user_id txtToken'],
  ['get_coupon_info', 300, 'todo now_domain getToken clang coupon_id txtToken'],
  ['save_coupon_info', 300, 'todo now_domain getToken clang coupon_id order_type txtToken'],
  ['add_store_discount_product get_discount_product', 300, 'getToken todo …'],

  // checkout, stored credit, the payment terminal
  ['check_stock search_qrcode_v2 use_voucher_tel checkout_voucher_v2 search_voucher_tel', 300, tokenFirst],
  ['check_voucher_user_qrcode check_voucher_user_tel add_voucher_user_qrcode add_voucher_user_tel', 300, tokenFirst],
  ['use_macaupass_ecr use_macaupass_ecr_gettotal update_COUPONSNAME', 300, tokenFirst],

  // orders
  ['getshoporderlist', 200, usual],
  ['getshoporder', 200, 'todo order_id txtToken …'],
  ['get_order', 200, tokenFirst],
  ['chgpayday chgpayway chgpayway2 refundpayway get_member_order_history reprint_receipt', 300, tokenFirst],
  ['order_order_status_pos order_order_status_pos2 check_change_product', 300, tokenFirst],
  ['update_sd_to_cus', 200, 'txtToken order_id sms_text sms_img todo …'],
  ['refund_voucher', 300, 'txtToken my_id shop_id shop_name staffmail todo …'],
  ['get_transfer_order', 300, 'todo getToken …'],
  ['kavo_order kavo_order_multiple kavo_order_auto', 300, tokenFirst],
  ['print_kavo_label prnt_label_kavo', 400, tokenFirst],

  // shift, reports, stock-take
  ['payout_record pay_return_record getreport2 getreport2_print', 200, usual],
  ['update_item_qty', 300, 'txtToken id style_qty todo …'],

  // customer display
  ['goEasyOTP get_pos_cart smsctm3', 200, 'todo …'],
  ['pos_cart', 300, 'todo carthtml txtToken …'],
  ['search_product_open', 200, 'store_url todo'],

  // parcel lockers
  ['tolvane_chkntakeA tolvane_chkntakeB tolvane_chkntakeimport tolvane_postok tolvane_postreturn', 200, usual],
  ['tolvane_postlocation vela_tolvane_all comfirm_list add_credits gettolvaneorder', 200, usual],
  ['tolvane_chk tolvane_post tolvane_post_ok tolvane_post_back cancelbook over48 tolvane_print_label', 400, usual],
]

const known = new Map(
  forms.flatMap(([commands, done, fields]) => commands.split(' ').map((todo) => [todo, { done, fields }] as const)),
)

export const doneStatus = (todo: string): number => known.get(todo)?.done ?? 300

/** The names of a request's fields in their order; `…` for all others that the caller gives. */
export const fieldOrder = (todo: string): string[] => (known.get(todo)?.fields ?? usual).split(' ')

/** Whether a command only checks the login: any answer but status 100 will do, even an empty one. */
export const isPing = (todo: string): boolean => todo === 'checktoken'

export const isDone = (todo: string, status: number): boolean => isPing(todo) || status === doneStatus(todo)

/** Whether the answer to a command may come without a status. Its other fields then say how the request ended. */
export const hasNoStatus = (todo: string): boolean =>
  isPing(todo) ||
  ['search_product2', 'search_product_open', 'nqrc_myid', 'get_member_order_history', 'check_cart'].includes(todo)

/**
 * Commands that staff wait for while a customer stands there, or under a cover. To send them again does no harm. A
 * stock-take sheet that got no answer is loaded again, and shows whether it was completed or corrected.
 */
const quick = new Set([
  ...['checktoken', 'download_tmp', 'upload_tmp', 'get_drawer', 'get_wholesale_price', 'get_wholesale', 'update_cart'],
  ...['check_stock', 'nqrc_myid', 'member_search', 'get_coupon', 'get_coupon_list', 'get_coupon_info', 'get_order'],
  ...['add_to_cartpos', 'remove_to_cartpos', 'update_cartpos', 'chgcartitemprice', 'cleancart_pos', 'chknowcart'],
  ...['add_store_discount_product', 'get_discount_product', 'getshoporder', 'pos_cart'],
  ...['poslogout', 'inventory_order_detail', 'comp_inventory', 'inventory_stock', 'inventory_del'],
])

/**
 * How many milliseconds to wait for an answer. Lists and other long answers have more time, and so have commands that move money
 * or goods: if their answer is given up, staff have to find out for themselves whether the service did the work.
 */
export const patience = (todo: string): number => (quick.has(todo) ? 15_000 : 60_000)
