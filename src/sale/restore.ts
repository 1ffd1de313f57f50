import { cartIsPaidInto } from '../charges/ledger.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { drawAnew, together, writeCartInTime } from './cart.ts'
import { changeSale } from './sale.ts'

/**
 * A sale that money was taken for goes on as it was when the page went, so that its order is the one that was paid for.
 * Any other one keeps its goods alone.
 */
export function restore_sale(): void {
  if (!cartIsPaidInto()) return
  changeSale(store.get('open_sale'))
  pos.show_buyer()
  pos.label_discounts()
}

/** Lines that hang on a member or on another order leave with what the page knew of them. */
export function restore_cart(): void {
  writeCartInTime()
  together(() => {
    drawAnew()
    if (cartIsPaidInto()) return
    pos.remove_return_product(1)
    pos.remove_discount_product(1)
  })
}
