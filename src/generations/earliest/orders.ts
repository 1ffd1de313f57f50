import { fillPair } from '../../lib/page/fields.ts'
import { begin_with_today, getshoporderlist, list } from '../../orders/list/list.ts'
import { refusedOrder } from '../../sale/refused.ts'

/** The first tap on the orders' button lists them, too, and not today's. */
export const beginWithProcessing = (): void => void Object.assign(list, { beginsAnew: false })

/**
 * The orders' button lists what still has to be done, whatever the day. What was paid at the till is done, so an order that
 * may have been placed is looked for among today's.
 */
export function on_order_history_btn_click(): unknown {
  if (refusedOrder()) begin_with_today()
  if (list.beginsAnew) return
  fillPair('searchorderinfo')
  return getshoporderlist()
}
