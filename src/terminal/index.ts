export { complete_charge, forget_charge, show_open_charges } from '../charges/open-charges.ts'
export { show_gettotal_result, show_payment_result, show_reload_result } from '../charges/record.ts'
export { hear_late_answer, remove_macaupass_ecr, settle_charge } from '../charges/settle.ts'
export { handleMacauPassData } from './command.ts'
export {
  check_macaupass_login,
  connect_terminal,
  connectToMacauPass,
  disconnectMacauPass,
  handleMacauPassError,
  leave_terminal,
  macaupass_login,
  macaupass_logout,
} from './connection.ts'
export { get_macaupass_ecr_amount, on_call_terminal_click, on_macaupass_ecr_sale_click } from './pay.ts'
export {
  on_macaupass_balance_click,
  on_macaupass_ecr_reload_click,
  on_macaupass_getsum_click,
  on_macaupass_gettotal_click,
} from './services.ts'
export { voucher_payment } from './top-up.ts'
export { on_use_macaupass_ecr_list_click, refund_macaupass_ecr } from './undo.ts'
