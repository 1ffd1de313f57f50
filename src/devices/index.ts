export { show_on_customer_display } from './customer-display.ts'
export {
  handleStarTimeout,
  index_v10_dom_ready_star,
  on_btn_printer_disconnect_click,
  on_btnStarOpenDrawer_click,
  on_connect_mpop_click,
  on_mpop_click,
  poll_star_printer,
  star_on_barcode,
  star_on_status,
  velastarclose,
} from './star/setup.ts'
export { onSunmiPrintQueueDone } from './sunmi/hint.ts'
export { sunmi_dom_ready } from './sunmi/setup.ts'
