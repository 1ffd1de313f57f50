/*
 * Checks the three ways in which lists by month differ: the field for the month, the query made
 * from a range of dates, and the payments read from listed orders.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import type { OrderSummary } from '../../orders/order.ts'
import { amountDue } from '../../orders/paid.ts'
import { listOfMonth, readList, set_order_dates } from './monthly-orders.ts'

it('offers the month that it is by now, unless staff have chosen another', () => {
  put(document.body, html`<input type="date" id="setdate">`)
  const months = ['2026-12-31', '2027-01-01', '2027-02-01'].map((day, at) => {
    // Only `Date` is faked, so real timers go on.
    vi.useFakeTimers({ now: new Date(`${day}T12:00`), toFake: ['Date'] })
    // Once a value is set, a new `defaultValue` no longer changes what the field shows, so the
    // third round keeps November.
    if (at === 2) el('setdate').value = '2026-11'
    set_order_dates()
    return el('setdate').value
  })
  vi.useRealTimers()
  expect(months).toEqual(['2026-12', '2027-01', '2026-11'])
})

it('lists a whole month where others begin with a day', () => {
  const query = { gettype: 200, order_status: '', start_date: '2026-12-31', end_date: '2027-01-01' }
  // The empty status gives 2, and `end_date` is dropped: January isn't listed.
  expect(listOfMonth(query)).toEqual({ gettype: 2, setdate: '2026-12' })
})

it('collects with several orders what is paid on delivery, all of it, and no bank transfer', () => {
  const open = { payment_status: 'A', checkout_price: '100', total_price: '120' } as OrderSummary
  const listed = [
    { ...open, pay_way: 'dona' },
    { ...open, pay_way: 'tt' },
  ]
  const { vela_order_list } = readList({ vela_order_list: listed }) as { vela_order_list: OrderSummary[] }
  // The first order owes its `total_price` of 120, not the 100 of `checkout_price`.
  expect(vela_order_list.map(amountDue)).toEqual([
    { way: 'dona', due: 120 },
    { way: 'OK', due: 0 },
  ])
})
