/*
 * Checks which orders the filters show and which ones an action gets, then how a place and a late
 * mark are read from an order. The cases share three orders of two merchants, and each changes
 * only the board fields it is about.
 */
import { expect, it } from 'vitest'
import { chosenOrders, emptyBoard, shownOrders } from './board.ts'
import { isLate, type LockerOrder, placeOf } from './order.ts'

const order = (order_id: string, more: Partial<LockerOrder> = {}): LockerOrder => ({
  order_id,
  store_id: '1536',
  payment_status: 'C',
  order_date: '2026-12-01 10:00',
  book_date: null,
  ship_country_text: '嵐格匯智能快遞櫃 取貨-氹仔 花城-A座',
  ship_tel: '62880113',
  total_price: '59.7',
  tolvane_timeout: 0,
  ...more,
})

const orders = [
  order('98711'),
  order('100020', { store_id: '2417', ship_country_text: '黑沙環', ship_tel: null }),
  order('100033', { store_id: '2417', total_price: 20 }),
]

// The spaces around `CO#2417` split into empty words, which every text contains, so they hide
// nothing. “6288 0113” gives two words, both found in 62880113.
it.each([
  ['everything', {}, ['98711', '100020', '100033']],
  ['capitals', { search: ' CO#2417 ' }, ['100020', '100033']],
  ['a phone as people write it', { search: '6288 0113' }, ['98711', '100033']],
  ['a place', { search: '花城' }, ['98711', '100033']],
  ['two filters, which both must pass', { search: '花城', merchant: '2417' }, ['100033']],
  ['a merchant, once the search is cleared', { search: '', merchant: '2417' }, ['100020', '100033']],
])('shows %s', (_, filters, ids) => {
  expect(shownOrders({ ...emptyBoard(), orders, ...filters }).map(({ order_id }) => order_id)).toEqual(ids)
})

it('chooses also the ticked orders that the search hides', () => {
  const ticked = new Set(['98711', '100033'])
  // The search matches 100033 alone, yet 98711 is chosen too: `chosenOrders` looks only at the
  // ticks.
  const chosen = chosenOrders({ ...emptyBoard(), orders, ticked, search: '100033' })
  expect(chosen.map(({ order_id }) => order_id)).toEqual(['98711', '100033'])
})

// What follows the first hyphen is expected, with later hyphens and a leading space kept. A text
// without a hyphen stays whole.
it.each([
  ['嵐格匯智能快遞櫃 取貨-氹仔 花城-A座', '氹仔 花城-A座'],
  ['取貨 - 取貨處', ' 取貨處'],
  ['黑沙環', '黑沙環'],
  [null, ''],
])('reads the place %j as %j', (ship_country_text, place) => {
  expect(placeOf(order('1', { ship_country_text }))).toBe(place)
})

// The mark may be a number or a text. A plain truth test would take '0' for late, as it is a text
// that isn't empty.
it('takes every mark but 0 for late', () => {
  expect([0, '0', 1, '1', 2].map((tolvane_timeout) => isLate(order('1', { tolvane_timeout })))).toEqual([
    false,
    false,
    true,
    true,
    true,
  ])
})
