export { on_addtoclass_addon_click } from './add-ons.ts'
export { addtocart } from './add-to-cart.ts'
export { change_bar_code, on_chgsku_click, on_grenewsku_click } from './barcode.ts'
export { add_db, get_db } from './cache.ts'
export { get_cart_type_qty, get_cart_type_total } from './cart-sums.ts'
export { show_category_tree } from './categories.ts'
export { cleancart, on_cleancart_click, remove_return_product } from './clear-cart.ts'
export { download_product, download_product_reply } from './download.ts'
export { update_cart_reply_each_gift_rule } from './gift-rules.ts'
export {
  cleanbookmark,
  delcartlist,
  on_cleanbookmark_click,
  on_delcartlist_click,
  on_opensetcart_click,
  on_save_cart_click,
  opensetcart,
  show_held_carts,
} from './held-carts.ts'
export { on_delkeyword_click, on_savekeyword_click, on_searchtag_btn_click, show_keywords } from './keywords.ts'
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
export {
  chk_super_option_btn,
  get_super_option,
  on_super_option_addtoclass_click,
  on_super_option_modal_click,
  show_super_option,
} from './options.ts'
export { on_package_add_click, on_package_modal_click, show_packack_item } from './packages.ts'
export { get_wholesale, on_pricechg_btn_click, restore_price_list, show_wholesale_price } from './price-list.ts'
export { on_item_pt_add_click, on_item_pt_modal_click, show_item_pt, show_redemption_step } from './redemption.ts'
export { handlePosBarcode } from './scan.ts'
export {
  on_category_class_click,
  on_hitext_click,
  on_search_input_change,
  on_search_input_keyup,
  on_setsitem_addon_click,
  on_setsitem_click,
  on_setsitem_pt_click,
  searchproduct,
} from './search.ts'
export { show_cart } from './show-cart.ts'
export { check_stock_id, warehouse_cart_qty, wholesale_item_qty } from './stock.ts'
export { update_cart, update_cart_reply } from './update-cart.ts'
export { watch_wedge_reader } from './wedge.ts'
