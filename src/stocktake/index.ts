export { selectmenu } from './category-options.ts'
export {
  comp_inventory,
  inventory_stock,
  on_comp_inventory_click,
  on_inventory_stock_click,
  on_select_inventory_all_click,
  on_select_inventory_click,
} from './completing.ts'
export { inventory_search, on_edit_inventory_qty_change, save_inventory } from './counting.ts'
export {
  inventory_order_detail,
  leave_stocktake,
  on_cancel_inventory_order_click,
  on_inventory_order_detail_click,
  on_inventory_visable_click,
  show_inventory_item,
} from './opening.ts'
export {
  add_inventory_order,
  getsearch_inventory,
  inventory_del,
  inventory_order_list,
  on_inventory_del_click,
  show_stocktake_filters,
} from './sheets.ts'
export { on_chgqtybtn_click, on_xchgqty_click } from './stock-edit.ts'
