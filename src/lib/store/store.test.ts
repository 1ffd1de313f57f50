import { expect, it } from 'vitest'
import type { HeldCart } from '../../sale/types.ts'
import { cartMarks, resume, screen, session, store, wipe } from './store.ts'

it('reads a missing key, a stored null and a pair of quotes as nothing', () => {
  for (const text of [null, 'null', '""', '']) {
    if (text !== null) localStorage.setItem('savekeyword', text)
    expect(store.get('savekeyword')).toEqual([])
    expect(store.has('savekeyword')).toBe(false)
  }
})

it('puts an unreadable record aside', () => {
  localStorage.setItem('savecartlist', '[{"cart":')
  expect(store.get('savecartlist')).toEqual([])
  store.set('savecartlist', [])
  expect(localStorage.getItem('unreadable_savecartlist')).toBe('[{"cart":')
})

it('adds to a list what a reader of its text finds there', () => {
  for (const word of ['茶', '"]', '杯']) store.push('savekeyword', word)
  expect(JSON.parse(localStorage.getItem('savekeyword')!)).toEqual(['茶', '"]', '杯'])
  expect(store.see('savekeyword')).toEqual(['茶', '"]', '杯'])
})

it('shows what it holds to everybody, and writes it before anybody asks the device or wipes it', () => {
  const cart = { 'A-1': { item_qty: 2 } } as never
  const changes = [store.settle, store.get, store.has, store.remove, () => wipe()]
  const left = changes.map((change) => {
    store.hold('show_cart_data', cart)
    expect([store.see('show_cart_data'), localStorage.getItem('show_cart_data')]).toEqual([cart, null])
    change('show_cart_data')
    store.settle('show_cart_data')
    const written = localStorage.getItem('show_cart_data')
    expect(store.see('show_cart_data')).toEqual(JSON.parse(written ?? '{}'))
    localStorage.removeItem('show_cart_data')
    return written && JSON.parse(written)
  })
  expect(left).toEqual([cart, cart, cart, null, null])
})

it("keeps unsettled sales through every sign-out, for their own merchant's staff only", () => {
  store.set('store_id', '7')
  store.set('order_data', [{ setrand: 'abc123' } as never])
  store.set('voucher_array', { V1: '30.0' })
  store.set('shop_id', '2')
  session.set('role_id', 4)
  store.set('devicetoken', 'D')
  wipe(['devicetoken'])
  expect(session.has('role_id')).toBe(false)
  expect(localStorage.getItem('devicetoken')).toBe('D')

  resume('8')
  expect(store.get('order_data')).toEqual([])
  wipe()
  resume('7')
  expect(store.get('order_data')).toEqual([{ setrand: 'abc123' }])
  expect(store.get('voucher_array')).toEqual({ V1: '30.0' })
  // The goods lie in that shop's warehouse.
  expect(store.get('shop_id')).toBe('2')
})

it('keeps of the parked carts, for whoever signs in next, those alone that the service lacks', () => {
  const [saved, unsaved] = [{ total_product: 1 }, { total_product: 2 }] as HeldCart[]
  store.set('savecartlist', [saved!, unsaved!])
  store.set('terminal_state', { savecartlist: cartMarks([saved]).join(' ') })
  wipe()
  resume('')
  expect(store.get('savecartlist')).toEqual([unsaved])
  // Nothing is known of what the service has.
  wipe()
  resume('')
  expect(store.get('savecartlist')).toEqual([unsaved])
})

it('keeps what two generations of the screen have on one device apart', () => {
  store.set('mygoeasy', 'current')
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
