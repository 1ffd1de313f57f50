/*
 * Signs out with `wipe` and back in with `resume`, then reads the storage to see what was kept,
 * for whom and under which name. Most tests go through the store, but some read `localStorage`
 * directly to see the real key names.
 */
import { expect, it } from 'vitest'
import { fingerprints } from '../lib/store/fingerprint.ts'
import { screen, session, store } from '../lib/store/store.ts'
import type { HeldCart } from '../sale/types.ts'
import { resume, wipe } from './unsettled.ts'

it("keeps unsettled sales through every sign-out, for their own merchant's staff only", () => {
  store.set('store_id', '7')
  store.set('order_data', [{ setrand: 'abc123' } as never])
  // This voucher counts as money taken for the open cart, so `wipe` puts the paid sale's keys
  // aside too, `shop_id` among them.
  store.set('voucher_array', { V1: '30.0' })
  store.set('shop_id', '2')
  session.set('role_id', 4)
  store.set('devicetoken', 'D')
  wipe(['devicetoken'])
  expect(session.has('role_id')).toBe(false)
  expect(localStorage.getItem('devicetoken')).toBe('D')

  resume('8')
  expect(store.get('order_data')).toEqual([])
  // By now `store_id` is gone, so this second sign-out uses another place, and the record under
  // `unsettled_7` stays as it was.
  wipe()
  resume('7')
  expect(store.get('order_data')).toEqual([{ setrand: 'abc123' }])
  expect(store.get('voucher_array')).toEqual({ V1: '30.0' })
  // The paid sale's goods are in this shop's warehouse.
  expect(store.get('shop_id')).toBe('2')
})

it('keeps for the next staff member only those parked carts that the service lacks', () => {
  const [saved, unsaved] = [{ total_product: 1 }, { total_product: 2 }] as HeldCart[]
  store.set('savecartlist', [saved!, unsaved!])
  // Only the first cart's fingerprint is recorded, so the second is the one put aside.
  store.set('terminal_state', { savecartlist: fingerprints([saved]).join(' ') })
  wipe()
  resume('')
  expect(store.get('savecartlist')).toEqual([unsaved])
  // The record of saved carts is gone, so every cart stays.
  wipe()
  resume('')
  expect(store.get('savecartlist')).toEqual([unsaved])
})

it('keeps a record that it cannot read, for support', () => {
  localStorage.setItem('order_data', '[{"setrand":"a')
  wipe()
  expect(localStorage.getItem('unreadable_order_data')).toBe('[{"setrand":"a')
})

it('keeps what two generations of the screen have on one device apart', () => {
  store.set('mygoeasy', 'current')
  // The mark goes in front of each stored key.
  screen.mark = 'v7:'
  store.set('mygoeasy', 'older')
  expect(localStorage.getItem('v7:mygoeasy')).toBe('older')
  wipe()
  expect(store.has('mygoeasy')).toBe(false)
  screen.mark = ''
  expect(store.get('mygoeasy')).toBe('current')

  localStorage.setItem('v7:my_id', '4')
  wipe()
  expect(Object.keys(localStorage)).toEqual(['v7:my_id'])
})
