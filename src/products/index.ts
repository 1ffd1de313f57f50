export { watch_wedge_reader } from '../input/wedge.ts'
export { change_bar_code, on_chgsku_click, on_grenewsku_click } from './barcode.ts'
export { add_db, get_db } from './cache.ts'
export { show_category_tree } from './categories.ts'
export { ask_for_catalogue, download_product, download_product_reply } from './download.ts'
export { on_delkeyword_click, on_savekeyword_click, on_searchtag_btn_click, show_keywords } from './keywords.ts'
export { forget_early_scans, handlePosBarcode, leave_early_scans, scan_for_next, sell_early_scans } from './scan.ts'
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
export { get_wholesale, show_wholesale_price } from './tiers.ts'
export { product_tile } from './tile.ts'
