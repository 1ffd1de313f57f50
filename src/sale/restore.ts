import { cartIsPaidInto } from '../charges/ledger.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { drawAnew, together, writeCartInTime } from './cart.ts'
import { changeSale } from './sale.ts'

/**
 * After a reload, a sale that money was taken for goes on with its member and discounts: the order must be the one that
 * was paid for. Any other sale keeps only its goods.
 */
export function restore_sale(): void {
  if (!cartIsPaidInto()) return
  changeSale(store.get('open_sale'))
  pos.show_buyer()
  pos.label_discounts()
}

/** Lines that belong to a member or to a return can't stay, since the page no longer knows the member or the order. */
export function restore_cart(): void {
  writeCartInTime()
  together(() => {
    drawAnew()
    if (cartIsPaidInto()) return
    pos.remove_return_product(1)
    pos.remove_discount_product(1)
  })
}
