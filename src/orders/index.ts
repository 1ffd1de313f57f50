export { open_clicked_order, redraw_order, viewhistory } from './detail/detail.ts'
export { set_order_dates } from './list/dates.ts'
export { list_orders_since, on_order_history_btn_click, reload_orders, renew_behind } from './list/list.ts'
export {
  find_order,
  on_order_member_qrcode_click,
  open_scanned_order,
} from './list/search.ts'
export { show_ticked_orders } from './list/ticks.ts'
export { on_vcode_ok_click } from './supervisor.ts'
