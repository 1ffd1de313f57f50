import { expect, it, vi } from 'vitest'
import type { NativeBridge } from '../devices/bridge.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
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
  Object.assign(pos, { getplatform: () => 'Android', viewhistory: vi.fn() })
  await register_push()
  expect(store.get('devicetoken')).toBe('here')
  told!({ action: 7, order_id: 9 })
  told!({ action: '100', order_id: 9018 })
  expect(vi.mocked(pos.viewhistory).mock.calls).toEqual([['9018']])
  window.nativeBridge = undefined
})
