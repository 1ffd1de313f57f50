export { offer_bluetooth } from './bluetooth/connection.ts'
export { show_on_customer_display } from './customer-display.ts'
export { restore_network_printer } from './desktop-printers.ts'
export { restore_eco_mode } from './eco.ts'
export { star_display } from './network/display.ts'
export {
  open_drawer,
  print_mpecr_receipts,
  print_order_receipts,
  print_out,
  print_voucher_receipts,
  restore_unprinted,
} from './print.ts'
export { receipt_roads, show_printers } from './show-printers.ts'
export {
  index_v10_dom_ready_star,
  on_mpop_click,
  poll_star_printer,
  release_printers,
  watch_printer,
} from './star/connection.ts'
export { onSunmiPrintQueueDone } from './sunmi/hint.ts'
export { sunmi_dom_ready } from './sunmi/start-up.ts'
export { jspm_print, jspm_wiring } from './usb/driver.ts'
