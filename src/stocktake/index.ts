export { inventory_search } from './counting.ts'
export {
  inventory_order_detail,
  leave_stocktake,
  restore_sheet,
} from './opening.ts'
export { getsearch_inventory, inventory_order_list } from './sheets.ts'
