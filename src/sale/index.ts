export { get_cart_type_qty, get_cart_type_total } from './cart-sums.ts'
export { restore_price_list } from './price-list.ts'
export { end_sale } from './reset.ts'
export { restore_cart, restore_sale } from './restore.ts'
