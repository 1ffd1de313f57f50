/*
 * Follows a sign-in from the screen's marked keys to the plain names that another page reads, and
 * checks when the screen is left.
 */
import { expect, it, vi } from 'vitest'
import { screen, session, store } from '../lib/store/store.ts'
import { leaveForOwnPage } from './own-page.ts'

it('hands the sign-in over to a merchant’s own page, under the names that it reads', () => {
  const left = vi.spyOn(location, 'replace').mockReturnValue()
  localStorage.show_cart_data = '{"A-1":{}}'
  screen.mark = 'index_v2:'
  for (const [key, text] of Object.entries({ store_id: '1872', store_name: 'tea', my_id: '12', getToken: 'T' }))
    store.set(key as 'my_id', text)
  store.set('payout_way', { 現金支付: '', VISA: '' })
  store.set('show_cart_data', {})
  session.set('role_id', '4')
  // No address is listed for store 1872 here, so nothing is handed over and the screen stays.
  leaveForOwnPage({ '1536': '/other.php' })()
  expect(left).not.toHaveBeenCalled()
  leaveForOwnPage({ '1872': '/index2.php' })()
  expect(left).toHaveBeenCalledWith('/index2.php')
  const { getToken, payout_way, mygoeasy, show_cart_data } = localStorage
  // The ways to pay become their names joined by commas, and `mygoeasy` is the store's name
  // followed by `my_id`.
  expect([getToken, payout_way, mygoeasy, sessionStorage.role_id]).toEqual(['T', '現金支付,VISA', 'tea12', '4'])
  // The merchant's page keeps its own cart.
  expect(show_cart_data).toBe('{"A-1":{}}')
})
