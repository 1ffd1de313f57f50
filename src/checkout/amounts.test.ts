/*
 * Runs one sale through `updateAmount` and checks the totals, notices, visible rows and order
 * fields that come out of it. The slots and the stored cart carry over from step to step, so each
 * later check builds on the writes before it. The last steps swap the cart while the discounts and
 * coupons stay.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { all } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { show_discount_html } from '../promotions/discounts.ts'
import { get_cart_type_qty, get_cart_type_total } from '../sale/cart-sums.ts'
import { couponSlots, discountSlots } from '../sale/slots.ts'
import type { Cart } from '../sale/types.ts'
import { add_up, updateAmount } from './amounts.ts'
import { orderFields } from './order.ts'
import { rules } from './totals.ts'

it('shows what each discount and coupon comes to, says why a coupon does not count, and tells the order', () => {
  put(
    document.body,
    html`<div id="vip_discount_html"></div><div id="coupon_discount_html"></div><b class="grand-total"></b>`,
  )
  store.set('getToken', 'T')
  show_discount_html()
  // `updateAmount` reaches these functions through `pos`, so the real sums go there, and the two
  // calls that end it are stubs.
  Object.assign(pos, { add_up, get_cart_type_total, get_cart_type_qty, show_payment: vi.fn(), mirror_cart: vi.fn() })
  // Types 0, 1 and 2 each get one piece at 100, so the cart comes to 300 and type 3 stays empty.
  const line = (itemtype: number) => [`A-${itemtype}`, { itemtype, item_qty: 1, item_subtotal: 100 }]
  store.set('show_cart_data', Object.fromEntries([0, 1, 2].map(line)) as unknown as Cart)
  const alone = { coupon_code: 'TEA', coupon_id: 8, discount_type: 1, with_vip: 0 }
  // 20% of 100 is 20, which beats the coupon's 15, so the coupon loses.
  discountSlots.write('0', { discount_type: 1, 'discount-percent': 20 })
  couponSlots.write('0', { ...alone, discount_val: 15 })
  // The comma matters: read as 1, the threshold would be met by the 100 of goods.
  couponSlots.write('1', { ...alone, coupon_code: 'PRE', discount_val: 15, coupon_buyup: '1,200.00' })
  // Here the coupon's 30 beats the discount's 10. The total is therefore 300 - 20 - 30 = 250.
  discountSlots.write('2', { discount_type: 0, 'discount-percent': 10 })
  couponSlots.write('2', { ...alone, discount_val: 30 })
  // The cart has no goods for this coupon, so the customer keeps it.
  couponSlots.write('3', { ...alone, with_vip: 1, discount_val: 50 })
  updateAmount(1)

  expect(all('.grand-total')[0]!.textContent).toContain('250.00')
  expect(all('.simple-toast').map(({ textContent }) => textContent)).toEqual([
    '優惠券TEA：不能與會員折扣同時使用',
    '優惠券PRE：需要買滿$  1,200.00才能使用優惠券',
    '優惠券TEA：只適用於代購',
  ])
  // Coupon rows have no id, so their class name identifies them.
  const shown = () => all('.off:not([hidden])').map(({ id, className }) => id || className.replace('sum off ', ''))
  expect(shown()).toEqual(['discount_area_0', 'coupon_discount_area_2', 'coupon_discount_area_3'])

  const { discount_info_array: discounts, coupon_discount_info_array: coupons } = orderFields(
    'abc123',
  ) as never as Record<string, Record<string, object>>
  const none = { coupon_code: '', coupon_id: '', coupon_discount_type: '', coupon_disval: '', with_sale: '' }
  expect(discounts!['0']).toEqual({ discount_amount: '20', discount_type: '1', disval: '20' })
  expect(discounts!['2']).toEqual({ discount_amount: 0, discount_type: '', disval: 0 })
  for (const type of ['1', '3']) {
    expect(coupons![type]).toEqual({ ...none, coupon_discount_amount: 0, choice_coupon_member: 2 })
  }
  expect(coupons!['2']).toMatchObject({ coupon_code: 'TEA', coupon_discount_amount: 30, choice_coupon_member: '0' })

  // The threshold now counts pieces, and type 1 has one of the three. The slot keeps its other
  // fields, such as the code PRE.
  couponSlots.write('1', { coupon_buyup: 3, coupon_buyup_type: 1 })
  updateAmount(1)
  expect(document.body.textContent).toContain('需要買滿3件才能使用優惠券')

  // With both cuts capped at 0, the full 300 remains.
  expect(add_up({ ...rules, capDiscounts: () => [0, 0] }).grand).toBe('300.0')

  const returned = { 'B-0': { itemtype: 0, item_qty: -1, item_subtotal: -100 } } as unknown as Cart
  for (const cart of [returned, {}]) {
    store.set('show_cart_data', cart)
    // Notices from earlier calls would otherwise be counted again.
    for (const toast of all('.simple-toast')) toast.remove()
    updateAmount(1)
    // Nothing is in the way of a coupon that is scanned first, but for its threshold.
    expect(all('.simple-toast').map(({ textContent }) => textContent)).toEqual(['優惠券PRE：需要買滿3件才能使用優惠券'])
  }
  // An empty cart shows all that staff have given, so that it doesn't go to the next customer.
  const given = [0, 1, 2, 3].map((type) => `coupon_discount_area_${type}`)
  // The loop ends on the empty cart, so even the discount of type 2 is back in sight, which its
  // coupon had hidden.
  expect(shown()).toEqual(['discount_area_0', 'discount_area_2', ...given])
})
