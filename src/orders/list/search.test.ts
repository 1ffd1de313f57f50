/*
 * These tests run the order list against a service set up by `openOrders`, which also records the
 * requests it gets. They fill the page's fields, load or reload the list, then check its entries
 * or what was asked of the service. The fields, the list and the store are shared state, so a test
 * sets the ones it depends on before it loads.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Fields } from '../../../service/form.ts'
import { allOrders, findOrder } from '../../../service/orders/order-book.ts'
import { append, html } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { listen, pos } from '../../pos.ts'
import type { Cart } from '../../sale/types.ts'
import { openOrders } from '../orders-fixture.ts'
import { set_order_dates } from './dates.ts'
import { getshoporderlist, list, listRows } from './list.ts'
import { find_order, searchRows } from './search.ts'

it("asks once for a member's orders by a code, though Enter, the button and leaving the field all send it", async () => {
  const { requests } = openOrders()
  append(document.body, html`<input id="order_member_qrcode_input"><button id="order_member_qrcode"></button>`)
  listen(searchRows)
  const field = el('order_member_qrcode_input')
  field.value = 'ctoken128'
  field.dispatchEvent(new Event('change', { bubbles: true }))
  field.dispatchEvent(new KeyboardEvent('press', { key: 'Enter', bubbles: true, composed: true }))
  el('order_member_qrcode').click()
  // Nothing is awaited before this check, so the first event must have sent its request and
  // emptied the field before the next event arrives. The later two find no code and return.
  expect(requests('getshoporderlist').map(({ gettype, qrcode }) => [gettype, qrcode])).toEqual([['90', 'ctoken128']])
})

it('shows the parcels of one customer, though the list was filtered for another', async () => {
  openOrders()
  el('searchorderinfo').value = '張三'
  await getshoporderlist(0, 1)
  // The filter text matches no order here. The search for a customer must therefore empty that
  // field, or the two parcels below would stay hidden.
  expect(list.shown).toEqual([])
  el('order_member_input').value = '66000128'
  await getshoporderlist(0, 89)
  expect([list.shown.length, el('searchorderinfo').value]).toEqual([2, ''])
})

it('keeps the parcels that a code has found, since it may be valid only once, and reloads the one that was open', async () => {
  const { shop, requests } = openOrders()
  append(document.body, html`<input id="order_member_qrcode_input">`)
  el('order_member_qrcode_input').value = 'ctoken128'
  await getshoporderlist(0, 90)
  // Calling `getshoporderlist` directly goes round the click handler, which would otherwise empty
  // the field.
  el('order_member_qrcode_input').value = ''
  const ids = () => list.entries.map(({ order }) => String(order.order_id))
  const [first, second] = ids()
  await pos.viewhistory(second!)
  // The status changes only in the service's book, so the list can learn of it only by asking
  // again.
  findOrder(shop, second!)!.about!.ship_status = 'D'
  expect(await pos.reload_orders()).toBe(true)
  expect([ids(), list.entries[1]!.order.ship_status]).toEqual([[first, second], 'D'])
  // The reload may send other requests, but none with the code: a second use of it could be
  // refused, and the parcels would be lost from the list.
  expect(requests('getshoporderlist').filter(({ qrcode }) => qrcode)).toHaveLength(1)
})

it('shows each order with its own way of shipping, although the service has left an entry of the list empty', async () => {
  const { fates } = openOrders()
  await getshoporderlist(0, 0)
  const ways = () => list.entries.map(({ order }) => [order.order_id, order.shiptype])
  const [, ...others] = ways()
  // If all orders were shipped the same way, texts that had slipped by one entry would go
  // unnoticed.
  expect(new Set(others.map(([, way]) => way)).size).toBeGreaterThan(1)
  fates.push((work) => {
    const { vela_order_list, ...answer } = work() as { vela_order_list: object }
    // Entry 0 becomes null while the others keep their places, so the expected list is the earlier
    // one without its first order.
    return { ...answer, vela_order_list: Object.values({ ...vela_order_list, 0: null }) }
  })
  await getshoporderlist(0, 0)
  expect(ways()).toEqual(others)
})

describe('the next morning', () => {
  const evening = new Date(2026, 11, 31, 21, 58)
  const asked = ({ gettype, start_date, end_date }: Fields) => [gettype, start_date, end_date]

  beforeEach(() => {
    // Only `Date` is faked. Real timers keep running, which `vi.waitFor` needs for its retries.
    vi.useFakeTimers({ now: evening, toFake: ['Date'] })
  })
  afterEach(() => void vi.useRealTimers())

  it('a filter means the new day, and so do the dates that nobody has chosen', async () => {
    const { requests } = openOrders()
    set_order_dates()
    el('date_range').value = '0'
    await getshoporderlist(0, 200)
    vi.setSystemTime(new Date(2027, 0, 1, 9))
    // The same filter is sent again, but its dates are worked out anew: 31 December becomes 1
    // January at both ends.
    await pos.reload_orders()
    expect(requests('getshoporderlist').map(asked)).toEqual([
      ['200', '2026-12-31', '2026-12-31'],
      ['200', '2027-01-01', '2027-01-01'],
    ])
    const shown = () => {
      set_order_dates()
      return [el('setdate').value, el('setdate_end').value]
    }
    expect(shown()).toEqual(['2027-01-01', '2027-01-01'])
    el('setdate').value = '2026-12-24'
    vi.setSystemTime(new Date(2027, 0, 2, 9))
    // The start date was typed in and stays, while the untouched end date moves on to 2 January.
    expect(shown()).toEqual(['2026-12-24', '2027-01-02'])
  })

  it.each([
    ['from the day on which an order was sent that may be placed', {}, ['200', '2026-12-31', '2027-01-01']],
    ['with today’s if it is surely not placed', { notPlaced: true }, ['1', '', '']],
    ['with today’s if it was sent today', { sentOn: '2027-01-01' }, ['1', '', '']],
  ])('the orders begin %s, and with today’s once that is settled', async (_, refused, expected) => {
    const { requests } = openOrders()
    listen(listRows)
    // An earlier search has left filters that would hide the order.
    el('list_order_type').value = 'C'
    el('date_range').value = '5'
    // For an order sent today no date is kept, so this doesn't change the next morning's list.
    pos.list_orders_since('2026-12-31')
    const cart = { 'A-1': { item_qty: 1 } } as unknown as Cart
    store.set('show_cart_data', cart)
    // `refused` comes last, so a case can replace `sentOn` or add `notPlaced`. The first case
    // leaves the order sent the evening before, and its list runs from that day to today.
    store.set('refused_order', { reason: '', order: {}, paidBy: '', cart, sentOn: '2026-12-31', ...refused })
    vi.setSystemTime(new Date(2027, 0, 1, 9))
    // `expected` holds all list requests since the test began, not just the latest, so the second
    // call repeats the first request before its own.
    const lists = async (...expected: unknown[]) => {
      pos.on_order_history_btn_click()
      el('orderlist').dispatchEvent(new Event('opened', { bubbles: true }))
      await vi.waitFor(() => expect(requests('getshoporderlist').map(asked)).toEqual(expected))
    }
    await lists(expected)
    store.remove('refused_order')
    await lists(expected, ['1', '', ''])
    // Both requests ask for any status, although C was chosen in the field above.
    expect(requests('getshoporderlist').map(({ order_status }) => order_status)).toEqual(['', ''])
  })
})

it("finds an order by its number, with or without the shop's before it", async () => {
  const { shop } = openOrders()
  // This order's own number now begins with the shop's number, 1536. It must be found whole,
  // before anything is taken off.
  allOrders(shop).find(({ order_no }) => order_no === '109016')!.order_no = '153617'
  const found: unknown[] = []
  // `1536109017` is unknown as typed, so the second search asks for `109017`. `1536` leaves
  // nothing to search for once the shop's number is off, and `000000` belongs to no order, so both
  // end with an empty list.
  for (const number of ['109017', '1536109017', '153617', '1536', '1536000000']) {
    await find_order(number)
    found.push(list.entries.map(({ order }) => order.order_id).join())
  }
  expect(found).toEqual(['109017', '109017', '153617', '', ''])
})
