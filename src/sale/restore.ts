import { cartIsPaidInto, unclearForSale } from '../charges/ledger.ts'
import { withoutRest } from '../checkout/payment.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart, drawAnew, hasGoods, together, writeCartInTime } from './cart.ts'
import { changeSale, newSale, sale } from './sale.ts'

/**
 * A tablet may load the page anew at any time. The sale then goes on with its member, its discounts and its return. An empty
 * cart that no money was taken for starts afresh: a member who was only looked up may have left long ago.
 */
export function restore_sale(): void {
  if (hasGoods(currentCart()) || cartIsPaidInto()) changeSale(store.get('open_sale'))
  else newSale()
  // When the page closed, a credit or card payment was unanswered. It replaces the method that staff had picked for the rest.
  if (unclearForSale().some(({ paidAgain }) => !paidAgain)) changeSale({ payment: withoutRest(sale.payment) })
  pos.show_buyer()
  pos.label_discounts()
}

export function restore_cart(): void {
  writeCartInTime()
  together(() => {
    drawAnew()
    // Older versions left returned goods in the cart, but not the number of their order.
    if (sale.returnOf === '0') pos.remove_return_product()
  })
}
