export { inventory_search } from './counting.ts'
export {
  inventory_order_detail,
  leave_stocktake,
} from './opening.ts'
export { inventory_order_list } from './sheets.ts'
