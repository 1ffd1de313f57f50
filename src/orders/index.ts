export { on_chgordertype_click, on_pl_chgorderstatus_click } from './change-status.ts'
export { get_transfer_order, show_member_history } from './detail/customer.ts'
export { open_clicked_order, redraw_order, view_older_order, viewhistory } from './detail/detail.ts'
export { on_sendsms_click } from './detail/messages.ts'
export { change_payment, on_chgpayday_click } from './detail/payment.ts'
export { on_reprint_click, reprint } from './detail/reprint.ts'
export { get_date_range, set_order_dates } from './list/dates.ts'
export { getsearch_orderinfo, getshoporderlist, open_orders, reload_orders } from './list/list.ts'
export {
  find_order,
  on_order_member_pick_click,
  on_order_member_qrcode_click,
  on_search_member_click,
  on_ship_status_e_order_click,
} from './list/search.ts'
export {
  on_checktotal_click,
  on_selectorder_click,
  on_selectorder_total_click,
  show_ticked_orders,
} from './list/ticks.ts'
export { on_vcode_ok_click } from './supervisor.ts'
