export { on_discard_floor_change, updateAmount } from './amounts.ts'
export { forget_change, restore_change, show_change } from './change-due.ts'
export {
  amount_due,
  dim_unsettled_amounts,
  gocheckoutbtn,
  on_clickpaylist_click,
  on_moplist_click,
  on_payamtinput_change,
  on_payamtinput_click,
  on_setpayment_click,
  reset_payment,
  restore_payment,
  show_payment,
} from './checkout.ts'
export { getVisiblePayOptions, on_checkout_keydown, selectPayOption } from './keyboard.ts'
export { show_payment_methods } from './payment-methods.ts'
export {
  confirm_order,
  keep_refused_order,
  on_gogocheckoutbtn_click,
  order_accepted,
  order_requests,
} from './submit.ts'
