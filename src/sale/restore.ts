import { cartIsPaidInto, unclearForSale } from '../charges/ledger.ts'
import { withoutRest } from '../checkout/payment.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart, drawAnew, hasGoods, together, writeCartInTime } from './cart.ts'
import { changeSale, newSale, sale } from './sale.ts'

/**
 * A tablet may load the page anew at any time. The sale then goes on with its member, its discounts and its return. Without
 * goods there is none: that customer has only asked for something, and may be gone since yesterday.
 */
export function restore_sale(): void {
  if (hasGoods(currentCart()) || cartIsPaidInto()) changeSale(store.get('open_sale'))
  else newSale()
  // The page was closed while credit or the terminal was asked to pay instead of what had been chosen for the rest.
  if (unclearForSale().some(({ paidAgain }) => !paidAgain)) changeSale({ payment: withoutRest(sale.payment) })
  pos.show_buyer()
  pos.label_discounts()
}

export function restore_cart(): void {
  writeCartInTime()
  together(() => {
    drawAnew()
    // Earlier versions left a return here without its order.
    if (sale.returnOf === '0') pos.remove_return_product()
  })
}
