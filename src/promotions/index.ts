export { get_coupon_list } from './coupon-list.ts'
export { get_coupon } from './coupons.ts'
export {
  label_discounts,
  show_discount_html,
} from './discounts.ts'
export {
  add_store_discount_product,
  ask_for_gifts,
  remove_discount_product,
  show_discount_product_html,
} from './gift-refresh.ts'
export { update_cart_reply_each_gift_rule } from './gift-rules.ts'
