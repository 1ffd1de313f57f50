/*
 * Checks the limits of a typed percentage, the label of a coupon restored with the sale, and the
 * dialog's way from typed text to a stored discount or an error.
 */
import { expect, it } from 'vitest'
import { append, html } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { showFragments, silent } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { changeSale } from '../sale/sale.ts'
import { discountSlots } from '../sale/slots.ts'
import { discountsRows, label_discounts, show_discount_html, typedAmount } from './discounts.ts'

// An empty text would be 0 as a number, yet it must give undefined: nothing typed is not a
// discount of zero.
it.each([
  ['12.34', 12.3],
  ['150', 100],
  ['-5', 0],
  ['', undefined],
  ['10%', undefined],
])('a percentage typed as "%s" is %s', (text, percent) => {
  expect(typedAmount(text, 100)).toBe(percent)
})

it('calls a coupon on the next page what it was called when it was scanned', () => {
  const places = ['vip_discount_html', 'coupon_discount_html', 'discount_item_type']
  append(document.body, html`${places.map((id) => html`<div id="${id}"></div>`)}`)
  changeSale({ coupons: { 0: { coupon_code: 'TEA10', discount_type: '0', discount_val: '10' } } })
  // Draws the rows first, since `label_discounts` writes into them.
  show_discount_html()
  label_discounts()
  // The parent element holds the name, the worth and the sale type, so one comparison covers all
  // three.
  expect(el('coupon_code_text_0').parentElement!.textContent).toBe('優惠券TEA10 (10 % OFF) 現售')
})

it('takes no more than everything off, whatever percentage staff type', () => {
  showFragments('promotions/dialogs', 'checkout/sums')
  Object.assign(pos, silent('updateAmount'))
  listen(discountsRows)
  show_discount_html()
  el('discount_p').value = '150'
  el('discount_ok').click()
  // 150 is capped at 100 before it is stored, as a string.
  expect(discountSlots.read('0')).toMatchObject({ discount_type: '0', 'discount-percent': '100' })
  // This text is no number, so the click ends in the error message and no discount is written.
  el('discount_p').value = '9折'
  el('discount_ok').click()
  expect(document.querySelector('.toast.error')?.textContent).toContain('只輸入數字')
})
