/*
 * Checks what a sale keeps and loses when the till switches between the device's answers and the
 * service's. Each test puts an `offline_mode` field on the page, because that field's value
 * decides the mode, and fills `pos` with the real operations, a few of them silenced. It then
 * calls `on_offline_mode_change` directly and reads the cart, the sale or the tabs.
 */
import { expect, it } from 'vitest'
import { index_v10 } from '../index_v10.ts'
import { append, html } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { openTab } from '../lib/page/panels.ts'
import { store } from '../lib/store/store.ts'
import { showFragments, signInToShop, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import { changeSale, memberId, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { CartLine, Member } from '../sale/types.ts'
import { on_offline_mode_change } from './mode.ts'

it('sells nothing for points without the service, though their member was not found before the network went', () => {
  append(document.body, html`<input id="offline_mode" value="1">`)
  Object.assign(pos, index_v10.operations, silent('update_cart', 'leave_display'))
  const line = { item_qty: 1, item_price: 40, item_subtotal: 40, itemtype: 0 } as CartLine
  store.set('show_cart_data', { 'A-1': line, 'pt1-2': { ...line, item_ptu: 100, item_ptu_total: 100, pt_use_val: 1 } })
  // No member is set here. The mode change calls `clean_meminfo` outside its check for a member,
  // so the line that costs points goes in this case too.
  on_offline_mode_change()
  expect(Object.keys(currentCart())).toEqual(['A-1'])
})

// The second member has no name, so the notice must fall back to the id.
it.each([
  ['陳大文', { user_id: '128', info_name: '陳大文' }],
  ['128', { user_id: '128' }],
])(
  'keeps a discount that staff typed when the network goes and comes back, but not the member, and tells staff: %s',
  (name, member) => {
    append(document.body, html`<input id="offline_mode" value="1">`)
    Object.assign(pos, index_v10.operations, silent('update_cart', 'leave_display', 'upload_tmp'))
    store.set('show_cart_data', { 'A-1': { item_qty: 1, item_price: 40, item_subtotal: 40, itemtype: 0 } as CartLine })
    const typed = { discount_type: '0', 'discount-percent': '10' }
    changeSale({
      member: member as Member,
      discounts: { 0: typed, 1: { discount_type: '3', 'discount-percent': '5' } },
    })
    for (const mode of ['1', '0']) {
      el('offline_mode').value = mode
      on_offline_mode_change()
      // In both modes 40 less the typed 10% gives 36.0. The 5% at index 1 came with the member and
      // is back to 0.
      expect([sale.totals?.grand, sale.discounts[1]?.['discount-percent']]).toEqual(['36.0', '0'])
    }
    expect(document.querySelector('.toast.warning')?.textContent).toContain(`「${name}」`)
  },
)

it('leaves the tab for coupons, which need the service', () => {
  append(document.body, html`<input id="offline_mode" value="1">`)
  showFragments('promotions/dialogs')
  Object.assign(pos, index_v10.operations, silent('update_cart', 'leave_display'))
  openTab(el('count_coupon'))
  on_offline_mode_change()
  // The mode change opens the first tab beside the hidden one, which here shows `adiscount_p`.
  expect(['adiscount_coupon', 'adiscount_p'].map((id) => el(id).hidden)).toEqual([true, false])
})

it.each(['begun before the network went', 'begun without one'])(
  'takes points back from a member who returns goods, for a return that was %s',
  async (when) => {
    signInToShop()
    append(document.body, html`<input id="offline_mode" value="1">`)
    Object.assign(pos, index_v10.operations, silent('update_cart', 'leave_display', 'upload_tmp'))
    store.set('show_cart_data', {
      'B-1': { item_qty: -1, item_price: 40, item_subtotal: -40, itemtype: 0 } as CartLine,
    })
    changeSale({ returnOf: '109005', returnedBy: '128' })
    // This member has to survive the mode change: a sale with returned goods keeps its member,
    // while an unpaid sale without any loses it.
    if (when.includes('before')) changeSale({ member: { user_id: '128' } as Member })
    on_offline_mode_change()
    pos.answer_on_device()
    if (!memberId()) await pos.addmyidfn('128')
    expect(memberId()).toBe('128')
    // Back online, the till looks up the member's level, and new goods get its discount.
    el('offline_mode').value = '0'
    on_offline_mode_change()
    // The switch back online runs `renew_member`. Its lookup has to finish before the level is
    // read.
    await saleWork.settled()
    expect(sale.member?.lv_off0).toBe(10)
  },
)
