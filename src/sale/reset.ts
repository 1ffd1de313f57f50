import { emptyFields } from '../lib/page/fields.ts'
import { el } from '../lib/page/page.ts'
import { openTab, panels } from '../lib/page/panels.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { newSale } from './sale.ts'
import { clearCoupon, clearDiscount, saleTypes } from './slots.ts'

let ended = 0

/** The number of the open sale on this page: `still(thisSale)` tells later whether another one has begun. */
export const thisSale = (): number => ended

/**
 * Clears everything of this sale but its cart, so that none of it gets into the next order. Money that was taken stays until
 * it is spent or refunded.
 */
export function reset_sale(): void {
  ended++
  newSale()
  for (const type of saleTypes) {
    clearDiscount(type)
    clearCoupon(type)
  }
  emptyFields('add_member_modal')
  // The discount dialog begins with percent again, even if the last customer got a cash discount.
  openTab(el('count_p'))
  store.remove('refused_order')
  store.remove('sale_code')
  pos.reset_payment()
  pos.forget_change()
}

/** Ends the sale, whether it was paid, parked or cleared, or lost its last line. */
export function end_sale(type: 0 | 1 = 0): void {
  reset_sale()
  pos.show_discount_product_html()
  pos.clean_meminfo(type)
  // The notice about unclear money of this sale now says that it isn't for the next sale.
  pos.show_open_charges()
  // The checkout would show an empty sale.
  if (panels.isOpen('checkout')) panels.close()
}
