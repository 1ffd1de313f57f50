import { el, setText } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import { clearCoupon, clearDiscount, saleTypes } from './slots.ts'

/** Counts the sales: what was asked for in an earlier one is answered too late. */
export let sales = 0

/** Ends a sale, sold or cleared away: nothing of it may reach the next customer's order. */
export function reset_sale(): void {
  sales++
  for (const type of saleTypes) {
    clearDiscount(type)
    clearCoupon(type)
  }
  for (const id of ['other_fee_val', 'return_order_id']) el(id).value = '0'
  for (const id of ['discount_p', 'discount_c', 'shiptelval', 'shiptelvals']) el(id).value = ''
  setText('#setshiptel', '')
  store.remove('setrand')
  store.remove('refused_order')
  pos.reset_payment()
}
