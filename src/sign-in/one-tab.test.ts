/*
 * Plays a sale in one tab while another tab empties the stored cart, and checks that this tab's
 * own change doesn't overwrite it.
 */
import { expect, it, vi } from 'vitest'
import { inTurn } from '../lib/one-at-a-time.ts'
import { afterFrame } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { changeCart } from '../sale/cart.ts'
import type { Cart } from '../sale/types.ts'
import { sell_in_one_tab } from './one-tab.ts'

it('brings back nothing that another tab has sold, whatever was tapped here in the same moment', async () => {
  vi.stubGlobal(
    'BroadcastChannel',
    class {
      postMessage() {}
    },
  )
  Object.assign(pos, silent('cart_changed'))
  // The page would reload once its own order has an answer.
  inTurn(() => new Promise(() => {}), 'order')
  sell_in_one_tab()
  store.set('show_cart_data', { 'A-1': { item_qty: 1 } } as unknown as Cart)
  changeCart((cart) => ({ ...cart, 'A-2': cart['A-1']! }))
  localStorage.setItem('show_cart_data', '{}')
  // A browser sends this event only to the other tabs, so the test sends it itself.
  window.dispatchEvent(Object.assign(new Event('storage'), { key: 'show_cart_data', newValue: '{}' }))
  // A write put off until the next frame would show by now.
  await afterFrame()
  expect(localStorage.getItem('show_cart_data')).toBe('{}')
})
