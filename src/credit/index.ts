export { add_voucher_user_qrcode, add_voucher_user_tel } from './give.ts'
export { on_sale_voucher_list_click, on_voucher_pay_click, show_voucher_list } from './packages.ts'
export { count_credit, on_call_voucher_pay_click, search_inv_id, use_voucher_tel } from './pay.ts'
export {
  check_voucher_user_qrcode,
  check_voucher_user_tel,
  on_vchg_voucher_btn_click,
  search_voucher,
  search_voucher_tel,
} from './top-up.ts'
export {
  drop_voucher,
  holds_credit,
  on_voucher_list_click,
  remove_voucher_list,
  return_checkout_voucher,
} from './undo.ts'
