import { expect, it } from 'vitest'
import { allOrders, findOrder } from '../../../service/orders/order-book.ts'
import { append, html } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { listen, pos } from '../../pos.ts'
import { openOrders } from '../orders-fixture.ts'
import { getshoporderlist, list } from './list.ts'
import { find_order, searchRows } from './search.ts'

it("asks once for a member's orders by the code in the field, which tells of it as it is left and by Enter", async () => {
  const { requests } = openOrders()
  append(document.body, html`<input id="order_member_qrcode_input"><button id="order_member_qrcode"></button>`)
  listen(searchRows)
  const field = el('order_member_qrcode_input')
  field.value = 'ctoken128'
  field.dispatchEvent(new Event('change', { bubbles: true }))
  field.dispatchEvent(new KeyboardEvent('press', { key: 'Enter', bubbles: true, composed: true }))
  el('order_member_qrcode').click()
  expect(requests('getshoporderlist').map(({ gettype, qrcode }) => [gettype, qrcode])).toEqual([['90', 'ctoken128']])
})

it('shows the parcels of one customer, though the list was filtered for another', async () => {
  openOrders()
  el('searchorderinfo').value = '張三'
  await getshoporderlist(0, 1)
  expect(list.shown).toEqual([])
  el('order_member_input').value = '66000128'
  await getshoporderlist(0, 89)
  expect([list.shown.length, el('searchorderinfo').value]).toEqual([2, ''])
})

it('keeps the parcels that a code has found, since it may count once, and brings up to date the one that was open', async () => {
  const { shop, requests } = openOrders()
  append(document.body, html`<input id="order_member_qrcode_input">`)
  el('order_member_qrcode_input').value = 'ctoken128'
  await getshoporderlist(0, 90)
  el('order_member_qrcode_input').value = ''
  const ids = () => list.entries.map(({ order }) => String(order.order_id))
  const [first, second] = ids()
  await pos.viewhistory(second!)
  findOrder(shop, second!)!.about!.ship_status = 'D'
  expect(await pos.reload_orders()).toBe(true)
  expect([ids(), list.entries[1]!.order.ship_status]).toEqual([[first, second], 'D'])
  expect(requests('getshoporderlist').filter(({ qrcode }) => qrcode)).toHaveLength(1)
})

it("finds an order by its number, with or without the shop's before it", async () => {
  const { shop } = openOrders()
  allOrders(shop).find(({ order_no }) => order_no === '109016')!.order_no = '153617'
  const found: unknown[] = []
  for (const number of ['109017', '1536109017', '153617', '1536', '1536000000']) {
    await find_order(number)
    found.push(list.entries.map(({ order }) => order.order_id).join())
  }
  expect(found).toEqual(['109017', '109017', '153617', '', ''])
})
