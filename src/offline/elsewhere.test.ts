/*
 * Simulates several sales screens on one device by switching `screen.mark` before storing a
 * merchant and its orders, then draws the notice from two of those screens and once more with
 * empty storage.
 */
import { expect, it } from 'vitest'
import { el } from '../lib/page/page.ts'
import { screen, store } from '../lib/store/store.ts'
import { showFragments } from '../page-fixture.ts'
import { wipe } from '../sign-in/unsettled.ts'
import { show_waiting_elsewhere } from './elsewhere.ts'

it('tells on which other screens of this device sales of the same merchant still wait', () => {
  showFragments('offline/state')
  const leave = (mark: string, merchant: string, statuses: number[], signsOut = false) => {
    screen.mark = mark
    store.set('store_id', merchant)
    store.set('order_data', statuses.map((offline_status) => ({ offline_status })) as never)
    if (signsOut) wipe()
  }
  leave('index_v11:', '7', [0, 1, 0])
  leave('index_v10_test:', '7', [0], true)
  // Neither this sale of another merchant nor the list below with status 1 alone may appear in the
  // notice.
  leave('index_v9:', '8', [0])
  leave('xindex_v4_ios:', '7', [1])
  // Stored last, so the screen without a mark is the current one in the first check and its own
  // sale isn't listed.
  leave('', '7', [0])
  show_waiting_elsewhere()
  const places = () =>
    el('waiting_elsewhere')
      .textContent?.match(/\S+\.html \(\d+\)/g)
      ?.sort()
  expect(places()).toEqual(['login_v10_test.html (1)', 'login_v11.html (2)'])
  screen.mark = 'index_v11:'
  show_waiting_elsewhere()
  expect(places()).toEqual(['login.html (1)', 'login_v10_test.html (1)'])
  localStorage.clear()
  show_waiting_elsewhere()
  expect(el('waiting_elsewhere').hidden).toBe(true)
  screen.mark = ''
})
