export { add_up, updateAmount } from './amounts.ts'
export { forget_change, restore_change } from './change-due.ts'
export {
  amount_due,
  dim_unsettled_amounts,
  gocheckoutbtn,
  reset_payment,
  show_payment,
} from './checkout.ts'
export { show_payment_methods } from './payment-methods.ts'
export {
  confirm_order,
  order_accepted,
  order_is_there,
  order_requests,
  tell_refusal,
} from './submit.ts'
