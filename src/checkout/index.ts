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
export { mirror_cart } from './mirror.ts'
export { reset_sale } from './reset.ts'
