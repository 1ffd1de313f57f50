import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { session, store } from '../lib/store/store.ts'
import { open_clicked_order } from '../orders/detail/detail.ts'
import { pos } from '../pos.ts'
import { withoutSale } from '../staff-page.ts'
import { openWaitingMessage } from './order-message.ts'
import { register_push } from './push.ts'

it('opens the order that a message is about, and leaves other messages alone', () => {
  const listeners = new Map<string, (detail: Record<string, unknown>) => void>()
  const listen = (event: string, told: (detail: Record<string, unknown>) => void) => void listeners.set(event, told)
  const init = () => listeners.get('registration')!({ registrationId: 'here' })
  // This app reports push messages through its plug-in, not through the bridge.
  window.nativeBridge = { getPlatform: () => 'android', plugins: { Push: { init, listen } } }
  Object.assign(pos, withoutSale, { getplatform: () => 'Android' })
  register_push()
  expect(store.get('devicetoken')).toBe('here')
  const tapped = listeners.get('notification')!
  for (const message of [{}, { additionalData: { act: 7, poid: 9 } }]) tapped(message)
  expect(store.get('click_order')).toBe('')
  tapped({ additionalData: { act: '100', poid: 9018 } })
  // The sign-in page only stores the order's number for the sales screen.
  expect(store.get('click_order')).toBe('9018')
  Object.assign(pos, { viewhistory: vi.fn(), open_clicked_order })
  pos.open_clicked_order()
  expect(vi.mocked(pos.viewhistory).mock.calls).toEqual([['9018']])
  expect(store.get('click_order')).toBe('')

  // Staff start the app with a tap on a message, which arrives while the page is still loading.
  put(document.body, html`<p id="order_message"></p><div class="preloader-overlay"></div>`)
  tapped({ additionalData: { act: 100, poid: 9019 } })
  expect(el('order_message').hidden).toBe(false)
  pos.open_clicked_order()
  expect(pos.viewhistory).toHaveBeenLastCalledWith('9019')
  expect(el('order_message').hidden).toBe(true)

  // After the page is reloaded, an unread message still waits while staff are counting stock.
  store.set('click_order', '9020')
  for (const [sheet, opened] of [
    ['7', '9019'],
    ['', '9020'],
  ] as const) {
    session.set('stocktake_sheet', sheet)
    openWaitingMessage()
    expect(pos.viewhistory).toHaveBeenLastCalledWith(opened)
    expect(el('order_message').hidden).toBe(!sheet)
  }
  window.nativeBridge = undefined
})
