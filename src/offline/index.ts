export {
  add_discount_product_offline,
  addtocart_offline,
  answer_on_device,
  get_discount_product_offline,
  show_packack_item_offline,
  show_super_option_offline,
  update_cart_offline,
} from './answers.ts'
export { finish_start, keep_catalogue, start_without_service, use_kept_catalogue } from './catalogue.ts'
export { on_gogocheckoutbtn_offline_click } from './checkout.ts'
export { go_back_online, on_offline_mode_change, show_offline_state, show_upload } from './mode.ts'
export { viewhistory_offline } from './order-detail.ts'
export { show_offline_orders } from './order-list.ts'
export { cache_placeholder, show_placeholders, watch_pictures } from './pictures.ts'
export { list_offline_orders, restore_offline_orders } from './queue.ts'
export { print_offline_order } from './receipt.ts'
export { getreport_offline } from './report.ts'
export {
  checkout_offline_order,
  checkout_order_data_array,
  del_offline_order_upload,
  offline_orders_changed,
  order_stands,
} from './upload.ts'
