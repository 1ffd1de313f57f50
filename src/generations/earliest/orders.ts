import { begin_with_today, getshoporderlist, list } from '../../orders/list/list.ts'
import { refusedOrder } from '../../sale/refused.ts'

/** At first, nobody looks for an order that may have been placed. */
export const beginWithProcessing = (): void => void Object.assign(list, { beginsAnew: false })

/**
 * The orders' button lists what still has to be done, whatever the day. What was paid at the till is done, so an order that
 * may have been placed is looked for among today's.
 */
export function on_order_history_btn_click(): unknown {
  if (refusedOrder()) begin_with_today()
  return list.beginsAnew || getshoporderlist()
}
