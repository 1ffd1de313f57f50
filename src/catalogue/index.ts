export { addtocart, cart_settled } from './add-to-cart.ts'
export { change_bar_code, on_chgsku_click, on_grenewsku_click } from './barcode.ts'
export { add_db, get_db } from './cache.ts'
export { get_cart_type_qty, get_cart_type_total } from './cart-sums.ts'
export { show_category_tree } from './categories.ts'
export { download_product, download_product_reply } from './download.ts'
export { update_cart_reply_each_gift_rule } from './gift-rules.ts'
export { on_delkeyword_click, on_savekeyword_click, on_searchtag_btn_click, show_keywords } from './keywords.ts'
export { get_wholesale, on_pricechg_btn_click, restore_price_list, show_wholesale_price } from './price-list.ts'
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
export { check_stock_id, warehouse_cart_qty } from './stock.ts'
export { update_cart, update_cart_reply } from './update-cart.ts'
export { watch_wedge_reader } from './wedge.ts'
