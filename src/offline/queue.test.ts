/*
 * Checks that the offline queue neither loses a sale nor uploads one twice after a power cut, an
 * unreadable list, a full device or a change of merchant. Sales go in through `append` or straight
 * into `order_data`, and another call of `restore_offline_orders` plays the next start of the
 * page. That start merges the stored list with the database, and the tests then compare the codes
 * of all orders with those still waiting. The queue's state outlives a test, so each one begins
 * under a new merchant number, which hides the sales that earlier tests left in the database.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { spendPayments } from '../checkout/submit.ts'
import { leaveRoom } from '../lib/store/full-fixture.ts'
import { StoreFull, store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { replaceCart } from '../sale/cart.ts'
import { order } from './offline-fixture.ts'
import * as queue from './queue.ts'

let merchant = 0
beforeEach(async () => {
  // Makes `writeList` empty the changes that still wait in the queue module, before the merchant
  // changes.
  window.dispatchEvent(new Event('pagehide'))
  store.set('store_id', String(++merchant))
  // `restore_offline_orders` calls `show_offline_state` at each start, and `cleancart` if the cart
  // turns out to be sold, so these must exist before the call below.
  const others = ['mark_paid_cart', 'cart_changed', 'cleancart', 'show_offline_state', 'offline_orders_changed']
  Object.assign(pos, Object.fromEntries(others.map((name) => [name, vi.fn()])))
  await queue.restore_offline_orders()
})

/** The key-value store forgets what was written last. The database doesn't. */
async function cutPower(work: () => Promise<unknown>) {
  const before = { ...localStorage }
  await work()
  // Empties the queue's waiting changes too. Otherwise the restart below could take the sales from
  // memory, and the test would prove nothing about the database.
  window.dispatchEvent(new Event('pagehide'))
  // `Object.assign` alone would leave the keys that the work has added.
  localStorage.clear()
  Object.assign(localStorage, before)
  await queue.restore_offline_orders()
}
const codes = (orders: readonly { setrand: string }[]) => orders.map(({ setrand }) => setrand)
const all = () => codes(queue.offlineOrders())
const waiting = () => codes(queue.waitingOrders())
const sell = (setrand: string) => queue.append(order(setrand, 0), { sent: {} })

it('restores a sale that was made just before the power went, and clears it from the cart', async () => {
  await sell('first')
  // The page stops before it can clear this cart. `append` keeps the cart's code with the sale,
  // and the next start finds the sale by that code.
  replaceCart(order('second', 0).cart_list)
  await cutPower(() => sell('second'))
  expect(all()).toEqual(['first', 'second'])
  expect(pos.cleancart).toHaveBeenCalledOnce()
})

it('brings back in their order what only the database still has', async () => {
  // Neither the codes nor the plain times sort correctly as text: "10:0:0" comes before "9:5:3".
  // `reconcile` pads each number to four digits, so 0009 comes before 0010.
  const at = (setrand: string, time: string) => ({ ...order(setrand, 0), order_date: `2025-3-7 ${time}` })
  await cutPower(async () => {
    await queue.append(at('z', '9:5:3'), { sent: {} })
    await queue.append(at('a', '10:0:0'), { sent: {} })
  })
  expect(all()).toEqual(['z', 'a'])
})

it('never sends again what was uploaded or deleted just before the power went', async () => {
  await Promise.all([sell('a'), sell('b')])
  await cutPower(() => queue.note(order('a', 0), { 0: 'accepted' }))
  expect([all(), waiting()]).toEqual([['a', 'b'], ['b']])
  // The list of before is back and still has 'a', but the database holds a deletion mark for it,
  // so `reconcile` takes it out again.
  await cutPower(queue.forgetUploaded)
  expect(all()).toEqual(['b'])
  expect(pos.cleancart).not.toHaveBeenCalled()
})

it('never sends again what was deleted, though the page was opened anew before the power went', async () => {
  await sell('a')
  window.dispatchEvent(new Event('pagehide'))
  await cutPower(async () => {
    await queue.note(order('a', 0), { 0: 'accepted' })
    await queue.reconcile()
    await queue.forgetUploaded()
    // This start no longer finds 'a' in the list, yet it must keep the deletion mark, which
    // `isOver` gives up only after 7 days. The cut then brings back a list with 'a'.
    await queue.restore_offline_orders()
  })
  expect(all()).toEqual([])
})

it('keeps nothing of a sale that the device has no room for', async () => {
  await sell('a')
  // Taken before the spy replaces it, so that all other keys are still written.
  const { set } = store
  const full = vi.spyOn(store, 'set').mockImplementation((key: string, value: unknown) => {
    if (key === 'order_data') throw new StoreFull(key)
    set(key as 'sale_code', value as string)
  })
  // 'a' still waits to be listed, so this failed write leaves `isFull` set. The next `append`
  // therefore tries the list first and throws before it reaches the database.
  expect(() => window.dispatchEvent(new Event('pagehide'))).toThrow(StoreFull)
  await expect(sell('b')).rejects.toThrow()
  full.mockRestore()
  await queue.restore_offline_orders()
  expect(all()).toEqual(['a'])
})

it('puts an unreadable queue aside, says so, and goes on with what the database has', async () => {
  await sell('a')
  // An order cut off in the middle, so the text can't be parsed.
  localStorage.setItem('order_data', '[{"setrand":"a')
  await queue.restore_offline_orders()
  expect(all()).toEqual(['a'])
  expect(window.alert).toHaveBeenCalledOnce()
  expect(localStorage.getItem('unreadable_order_data')).toBe('[{"setrand":"a')
})

// For `[null]`, the queue makes an empty order of the null. It has no boxes, so the test looks at
// the boxes and not at the orders.
it.each(['null', '[]', '', '""', '[null]'])('reads %j without a complaint', async (text) => {
  localStorage.setItem('order_data', text)
  await queue.restore_offline_orders()
  expect(queue.waitingOrders().flatMap(queue.boxesOf)).toEqual([])
  expect(window.alert).not.toHaveBeenCalled()
})

it('uploads no order that another version of the app has marked as uploaded', async () => {
  await sell('a')
  window.dispatchEvent(new Event('pagehide'))
  // Only the list has this mark; the database copy lacks it. `reconcile` must not overwrite the
  // listed order with that copy, or the sale would be sent a second time.
  store.set('order_data', [{ ...order('a', 0), offline_status: '1' }])
  await queue.restore_offline_orders()
  expect([all(), waiting()]).toEqual([['a'], []])
})

it('lets no customer wait for the list that other versions of the app read, and writes it before the page goes', async () => {
  await sell('a')
  await sell('b')
  // The write is put off by 30 seconds. Until then, the queue adds the waiting sales to the stored
  // list whenever it is read.
  expect([all(), store.get('order_data')]).toEqual([['a', 'b'], []])
  window.dispatchEvent(new Event('pagehide'))
  expect(codes(store.get('order_data'))).toEqual(['a', 'b'])
})

it('adds no sale to the list of the merchant who has signed in since', async () => {
  await sell('a')
  // The queue still works for the merchant of the last start. `writeList` sees the difference and
  // drops the waiting sale, which stays in the database under its own merchant.
  store.set('store_id', `${++merchant}`)
  window.dispatchEvent(new Event('pagehide'))
  expect(all()).toEqual([])
})

it('restores a sale that a full device cannot list: tells of it once, clears no other cart, and uploads it once', async () => {
  store.set('order_data', [order('listed', 0)])
  const setItem = (key: string, text: string) => {
    if (key === 'order_data') throw new DOMException('full', 'QuotaExceededError')
    localStorage.setItem(key, text)
  }
  const full = { getItem: (key: string) => localStorage.getItem(key), removeItem: vi.fn(), setItem }
  const told = vi.fn()
  // Loads new copies of the modules, with empty state, as a page opened anew would. Both mocks are
  // shared by all starts, so their calls add up.
  async function begin() {
    vi.resetModules()
    vi.stubGlobal('localStorage', full)
    const next = await import('./queue.ts')
    vi.unstubAllGlobals()
    vi.spyOn((await import('../lib/page/toast.ts')).toast, 'warning').mockImplementation(told)
    Object.assign((await import('../pos.ts')).pos, { cleancart: pos.cleancart, show_offline_state: vi.fn() })
    await next.restore_offline_orders()
    return next
  }
  const { cart_list } = order('a', 0)
  replaceCart(cart_list)
  await (await begin()).append(order('a', 0), { sent: {} })
  // The next customer buys the same goods.
  spendPayments({})
  // An equal cart must stay: the queue recognises a sold cart by its code, not by its goods.
  replaceCart(cart_list)
  // This start misses 'a' in the list, tells staff and marks it as recovered. The next one misses
  // it again, but the mark keeps it silent.
  await begin()
  const next = await begin()
  expect([codes(store.get('order_data')), codes(next.waitingOrders())]).toEqual([['listed'], ['listed', 'a']])
  expect(told).toHaveBeenCalledOnce()
  expect(pos.cleancart).not.toHaveBeenCalled()
  for (const setrand of ['listed', 'a']) await next.note(order(setrand, 0), { 0: 'accepted' })
  await next.reconcile()
  // The full list can't take the upload marks either, so the second page has to get them from the
  // database.
  for (const queue of [next, await begin()]) {
    expect([codes(queue.offlineOrders()), queue.waitingOrders()]).toEqual([['listed', 'a'], []])
  }
})

it.each([
  ['anything else', () => store.set('my_email', 'cashier@shop.test')],
  ['the next sale', () => void window.dispatchEvent(new Event('pagehide'))],
])(
  'drops the goods of uploaded sales from the list when a full device has no room for %s, but no number or waiting sale',
  async (_, write) => {
    for (const code of ['a', 'b', 'c']) await queue.append(order(code, 0, 3), { sent: {} })
    for (const code of ['a', 'c']) await queue.note(order(code, 0, 3), { 0: 'accepted', 3: 'accepted' })
    // `note` leaves the list alone. This call brings the marks of 'a' and 'c' into it, where 'b'
    // stays as the only waiting order.
    await queue.reconcile()
    const [, waits] = store.get('order_data')
    await sell('d')
    const full = leaveRoom(0)
    write()
    full.mockRestore()
    window.dispatchEvent(new Event('pagehide'))
    expect([all(), waiting()]).toEqual([
      ['a', 'b', 'c', 'd'],
      ['b', 'd'],
    ])
    const [short, whole] = store.get('order_data')
    expect([short!.cart_list, whole]).toEqual([undefined, waits])
    // The database still has the goods.
    expect(queue.orderAt(2)).toEqual({ ...order('c', 0, 3), offline_status: 1 })
  },
)

it('keeps the newest 200 sales alone once all are uploaded, whatever a power cut brings back', async () => {
  const codes = Array.from({ length: 202 }, (_, at) => `s${at}`)
  const uploaded = codes.map((code) => ({ ...order(code, 0), offline_status: 1 }))
  store.set('order_data', [order('waits', 0), ...uploaded])
  await queue.restore_offline_orders()
  expect(all()).toHaveLength(203)
  await cutPower(async () => {
    // Without the waiting order, this start deletes the oldest 202 - 200 = 2 sales, s0 and s1. The
    // cut then brings back the list of 203, and the deletion marks remove those two again.
    store.set('order_data', uploaded)
    await queue.restore_offline_orders()
  })
  expect(all()).toEqual(['waits', ...codes.slice(2)])
})
