import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { drawAnew, writeCartInTime } from './cart.ts'
import { changeSale } from './sale.ts'

/** A tablet may load the page anew at any time. The sale then goes on with its member, its discounts and its return. */
export function restore_sale(): void {
  changeSale(store.get('open_sale'))
  pos.show_buyer()
  pos.label_discounts()
}

export function restore_cart(): void {
  writeCartInTime()
  drawAnew()
}
