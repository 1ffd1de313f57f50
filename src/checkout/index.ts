export { updateAmount } from './amounts.ts'
export {
  amount_due,
  gocheckoutbtn,
  on_clickpaylist_click,
  on_moplist_click,
  on_payamtinput_change,
  on_payamtinput_click,
  on_setpayment_click,
  reset_payment,
  show_payment,
} from './checkout.ts'
export { get_coupon_list, on_use_coupon_click } from './coupon-list.ts'
export { get_coupon_info, save_coupon_info } from './coupon-type.ts'
export { get_coupon, on_remove_coupon_click } from './coupons.ts'
export { add_voucher_user_qrcode, add_voucher_user_tel, complete_top_up, forget_top_up } from './credit/give.ts'
export { show_open_top_ups } from './credit/open-top-ups.ts'
export { on_sale_voucher_list_click, on_voucher_pay_click, show_voucher_list } from './credit/packages.ts'
export { on_call_voucher_pay_click, search_inv_id, use_voucher_tel } from './credit/pay.ts'
export {
  check_voucher_user_qrcode,
  check_voucher_user_tel,
  on_vchg_voucher_btn_click,
  search_voucher,
  search_voucher_tel,
} from './credit/top-up.ts'
export {
  drop_voucher,
  holds_credit,
  on_voucher_list_click,
  refund_voucher,
  remove_voucher_list,
} from './credit/undo.ts'
export { give_discount, on_discount_change, on_use_lv_off_click, show_discount_html } from './discounts.ts'
export {
  change_discount_product,
  check_discount_product,
  get_discount_product,
  on_gift_step_click,
} from './gift-picker.ts'
export {
  add_discount_product,
  add_store_discount_product,
  remove_discount_product,
  show_discount_product_html,
} from './gift-refresh.ts'
export { getVisiblePayOptions, on_checkout_keydown, selectPayOption } from './keyboard.ts'
export { addmyidfn, clean_meminfo, on_lv_name_click } from './member.ts'
export { member_search, on_select_member_click } from './member-search.ts'
export { mirror_cart } from './mirror.ts'
export { add_member } from './new-member.ts'
export { show_payment_methods } from './payment-methods.ts'
export { ask_points_plan, pt_auto_save_add } from './points-plan.ts'
export { reset_sale } from './reset.ts'
export { on_gogocheckoutbtn_click } from './submit.ts'
export { chkuserfn, conn_tel } from './verification.ts'
