export { offer_bluetooth, on_btprnt_click, on_connect_bt_click } from './bluetooth/connection.ts'
export { show_on_customer_display } from './customer-display.ts'
export {
  check_printer,
  choose_installed_printer,
  choose_printer,
  on_connect_star_click,
  restore_network_printer,
} from './desktop-printers.ts'
export { on_set_eco_click, restore_eco_mode } from './eco.ts'
export { on_print_label_click, print_label } from './labels.ts'
export { star_display } from './network/display.ts'
export { onSendKanji, sendMessage } from './network/driver.ts'
export {
  forget_unprinted,
  open_drawer,
  print_again,
  print_last,
  print_mpecr_receipts,
  print_order_receipts,
  print_out,
  print_voucher_receipts,
} from './print.ts'
export { receipt_roads, show_printers } from './show-printers.ts'
export {
  handleStarTimeout,
  index_v10_dom_ready_star,
  on_btn_printer_disconnect_click,
  on_btnStarOpenDrawer_click,
  on_connect_mpop_click,
  on_mpop_click,
  poll_star_printer,
  release_printers,
  star_on_barcode,
  star_on_status,
  velastarclose,
  watch_printer,
} from './star/connection.ts'
export { onSunmiPrintQueueDone } from './sunmi/hint.ts'
export { sunmi_dom_ready } from './sunmi/start-up.ts'
export { jspm_print, jspm_wiring, jspmWSStatus, on_jspm_status_changed } from './usb/driver.ts'
