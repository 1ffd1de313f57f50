export {
  check_macaupass_login,
  connect_terminal,
  handleMacauPassError,
  leave_terminal,
  macaupass_login,
} from './connection.ts'
export { hear_late_settlement } from './settlement.ts'
export { voucher_payment } from './top-up.ts'
