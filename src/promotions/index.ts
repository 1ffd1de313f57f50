export { get_coupon_list, on_use_coupon_click } from './coupon-list.ts'
export { get_coupon_info, save_coupon_info } from './coupon-type.ts'
export { get_coupon, on_remove_coupon_click } from './coupons.ts'
export {
  give_discount,
  label_discounts,
  on_discount_change,
  on_remove_discount_click,
  on_use_lv_off_click,
  show_discount_html,
  show_replaced_level,
} from './discounts.ts'
export {
  change_discount_product,
  check_discount_product,
  get_discount_product,
  on_gift_step_click,
} from './gift-picker.ts'
export {
  add_discount_product,
  add_store_discount_product,
  remove_discount_product,
  show_discount_product_html,
} from './gift-refresh.ts'
export { update_cart_reply_each_gift_rule } from './gift-rules.ts'
