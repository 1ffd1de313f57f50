import { fillPair } from '../../lib/page/fields.ts'
import { getshoporderlist, list, looksForOrder } from '../../orders/list/list.ts'
import { pos } from '../../pos.ts'

/** The first tap on the orders' button lists them, too, and not today's. */
export const beginWithProcessing = (): void => void Object.assign(list, { since: undefined })

/**
 * Whoever opens the orders scans a receipt next. The button lists what still has to be done, whatever the day. What was paid at
 * the till is done, so an order that may have been placed is looked for among all since it was sent.
 */
export function on_order_history_btn_click(): void {
  pos.set_scan_target('searchorderinfo')
  if (looksForOrder() || list.since !== undefined) return
  fillPair('searchorderinfo')
  getshoporderlist()
}
