import { expect, it, vi } from 'vitest'
import type { NativeBridge } from '../devices/bridge.ts'
import { store } from '../lib/store/store.ts'
import { open_clicked_order } from '../orders/detail/detail.ts'
import { pos } from '../pos.ts'
import { withoutSale } from '../staff-page.ts'
import { register_push } from './push.ts'

it('opens the order that a message is about, and leaves other messages alone', async () => {
  let told: Parameters<NonNullable<NativeBridge['listen']>>[2] | undefined
  window.nativeBridge = {
    getPlatform: () => 'android',
    plugins: { Push: { register: async () => ({ token: 'here' }) } },
    listen: (_plugin, _event, callback) => {
      told = callback
    },
  }
  Object.assign(pos, withoutSale, { getplatform: () => 'Android' })
  await register_push()
  expect(store.get('devicetoken')).toBe('here')
  for (const message of [{}, { additionalData: { act: 7, poid: 9 } }]) told!(message)
  expect(store.get('click_order')).toBe('')
  told!({ additionalData: { act: '100', poid: 9018 } })
  // The sign-in page only stores the order's number for the sales screen.
  expect(store.get('click_order')).toBe('9018')
  Object.assign(pos, { viewhistory: vi.fn(), open_clicked_order })
  pos.open_clicked_order()
  expect(vi.mocked(pos.viewhistory).mock.calls).toEqual([['9018']])
  expect(store.get('click_order')).toBe('')
  window.nativeBridge = undefined
})
