import { fillPair } from '../../lib/page/fields.ts'
import { getshoporderlist, list, looksForOrder } from '../../orders/list/list.ts'
import { pos } from '../../pos.ts'

/** Like every later tap, the first one on the orders' button lists the orders in processing, and not today's. */
export const beginWithProcessing = (): void => void Object.assign(list, { since: undefined })

/**
 * Lists the orders in processing, and expects the scan of a receipt. If the order in the cart may have been placed, staff need
 * all orders since it was sent: after payment at the till, it isn't in processing.
 */
export function on_order_history_btn_click(): void {
  pos.set_scan_target('searchorderinfo')
  if (looksForOrder() || list.since !== undefined) return
  fillPair('searchorderinfo')
  getshoporderlist()
}
