export { add_product, addtocart, set_quantity } from './add-to-cart.ts'
export { cart_row } from './cart-row.ts'
export { cleancart, on_cleancart_click, remove_return_product } from './clear-cart.ts'
export {
  cleanbookmark,
  delcartlist,
  mark_held_carts,
  on_cleanbookmark_click,
  on_delcartlist_click,
  on_opensetcart_click,
  on_save_cart_click,
  opensetcart,
  show_held_carts,
} from './held-carts.ts'
export {
  apply_remark,
  ask_remark,
  on_cartitem_price_click,
  on_chgcartqtybtn_click,
  on_chgpricebtn_click,
  on_pqcartitem_click,
} from './line-dialogs.ts'
export { change_sale_type, chgcartitemprice, removecart, reset_product_price, save_arr_date } from './line-edits.ts'
export { on_cartitem_click, on_cartitem_qty_change, show_line } from './line-panel.ts'
export { chkaddtocart, step_quantity, stopaddtocart } from './line-quantity.ts'
export { stop_following } from './newest-line.ts'
export { cart_changed, show_cart } from './show-cart.ts'
export { check_stock_id, warehouse_cart_qty, wholesale_item_qty } from './stock.ts'
export { ask_prices_again, update_cart, update_cart_reply } from './update-cart.ts'
