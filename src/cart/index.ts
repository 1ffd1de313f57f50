export { add_product, addtocart, set_quantity } from './add-to-cart.ts'
export { cleancart, remove_return_product } from './clear-cart.ts'
export {
  mark_held_carts,
  mark_paid_cart,
  on_save_cart_click,
  opensetcart,
  recode_held_cart,
  show_held_carts,
} from './held-carts.ts'
export { chgcartitemprice, removecart } from './line-edits.ts'
export { chkaddtocart, step_quantity, stopaddtocart } from './line-quantity.ts'
export { cart_changed, show_cart } from './show-cart.ts'
export { check_stock_id, note_stock, warehouse_cart_qty } from './stock.ts'
export { ask_prices_again, price_cart, update_cart, update_cart_reply } from './update-cart.ts'
