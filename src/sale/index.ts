export { get_cart_type_qty, get_cart_type_total } from './cart-sums.ts'
export { on_pricechg_btn_click, restore_price_list } from './price-list.ts'
export { end_sale, reset_sale } from './reset.ts'
export { restore_cart, restore_sale } from './restore.ts'
