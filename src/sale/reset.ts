import { emptyFields } from '../lib/page/fields.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { newSale } from './sale.ts'
import { clearCoupon, clearDiscount, saleTypes } from './slots.ts'

let ended = 0

/** The number of the open sale on this page: `still(thisSale)` tells later whether another one has begun. */
export const thisSale = (): number => ended

/** Where staff type what a customer tells them. Whose phone still stands there pays for the next one. */
const personal = ['shiptelarea', 'add_member_modal', 'voucher_payModal']

/** Nothing of a sale may reach the next customer's order. Money that was taken stays until it is spent or given back. */
export function reset_sale(): void {
  ended++
  newSale()
  for (const type of saleTypes) {
    clearDiscount(type)
    clearCoupon(type)
  }
  for (const id of ['discount_p', 'discount_c']) el(id).value = ''
  for (const dialog of personal) emptyFields(dialog)
  store.remove('refused_order')
  store.remove('sale_code')
  pos.reset_payment()
  pos.forget_change()
}

/** A sale has ended, however it came: paid, parked, cleared, or its last line removed. */
export function end_sale(type: 0 | 1 = 0): void {
  reset_sale()
  pos.show_discount_product_html()
  pos.clean_meminfo(type)
  // Money that is still open was taken for this sale, and not for the next one.
  pos.show_open_charges()
  // There is nothing left to pay or to look at.
  if (panels.isOpen('checkout')) panels.close()
}
