/*
 * These tests call the row's pure functions on one plain order and compare the address lines, the
 * tick rule, the filter text and the markup. Each case spreads its few changes over a copy, so the
 * shared order stays as it is.
 */
import { expect, it } from 'vitest'
import { addressText, filterText, isSelectable, type Listed, orderRow } from './order-row.ts'

const order = {
  order_id: 7,
  store_id: '1',
  order_status: 'A',
  payment_status: 'A',
  ship_type: 'shop',
  shiptype: '門市',
  ship_name: '陳<b>',
  ship_tel: '66',
  ship_address: '新馬路',
  user_email: 'a@b.test',
  total_price: 100,
  kavo_id: '0',
  ver: 3,
} as Listed

it.each<[Partial<Listed>, string[]]>([
  [{ ship_type: 'mem_address' }, ['門市', '新馬路(66)a@b.test']],
  [{ ship_type: 'kavo12' }, ['【Kavo】門市', '陳<b>(66)a@b.test']],
  [{ ship_type: 'jay_home' }, ['【雀林】門市', '陳<b>(66)a@b.test']],
  [{ ship_type: 'mango' }, ['【悅市】門市', '陳<b>(66)a@b.test']],
  [{ ship_tel: '' }, ['門市 陳<b> a@b.test']],
])('says where an order goes: %o', (change, lines) => {
  // A prefix is enough to pick a carrier: `kavo12` starts with `kavo`. The shared order's `shop`
  // matches none, which gives a single line.
  expect(addressText({ ...order, ...change })).toEqual(lines)
})

it('lets staff tick orders that are under way, but none in a parcel locker', () => {
  const states = [
    { order_status: 'A', ship_type: 'tolvane_location' },
    { order_status: 'B', ship_type: 'kavo1' },
    { order_status: 'B', ship_type: 'tolvane_location' },
    { order_status: 'D', ship_type: 'shop' },
  ]
  // Status B alone depends on the shipping type, so the first order can be ticked despite its
  // locker, and the third can't.
  expect(states.map((state) => isSelectable({ ...order, ...state }))).toEqual([true, true, false, false])
})

it('shows names as text, and its own words in both languages', () => {
  const made = { ...order, ship_type: 'kavo12', kavo_id: 'KV5', sale_type: 'online' }
  const { markup } = orderRow(made, false)
  expect(filterText(order)).not.toContain('online')
  // The older services tell of no waybill.
  expect(filterText({ ...made, kavo_id: undefined as never })).not.toContain('waybill')
  expect(markup).toContain('陳&lt;b&gt;')
  for (const text of ['Processing', 'Online', '(Unpaid)', '(Kavo waybill created)']) {
    expect(markup).toContain(`data-lang_en="${text}"`)
    // The filter text joins the payment status without brackets, so “(Unpaid)” is looked for as
    // “unpaid”.
    expect(filterText(made)).toContain(text.replace(/[ (]*(.*?)\)?$/, '$1').toLowerCase())
  }
})
