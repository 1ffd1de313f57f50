/*
 * Opens the orders page with the parcels chip on it and follows a tap from the service's answer to
 * the list on the screen. `open` prepares the page and returns `ask`, which queues one answer and
 * taps the chip. The first test reads the rows and the sums of ticked orders, the second what is
 * left after a refusal.
 */
import { expect, it, vi } from 'vitest'
import { el } from '../../lib/page/page.ts'
import { ordersHandlers } from '../../orders/handlers.ts'
import { openOrders } from '../../orders/orders-fixture.ts'
import { listen, pos } from '../../pos.ts'
import { offerParcels, parcelsRow } from './parcels.ts'

/**
 * It has no `ver`, so `asOrder` fills in 3.
 */
const parcel = {
  order_id: 7,
  store_id: 2002,
  payment_status: 'A',
  order_date: '2026-12-29 10:00',
  ship_country_text: '嵐格匯智能快遞櫃 取貨-花城公園 大堂-2',
  ship_tel: '62880113',
  pay_way: 'pos',
  pay_way_text: '貨到支付',
  total_price: '58.0',
}

listen([...ordersHandlers, parcelsRow])

/** A shop whose service answers like this when it is asked for the parcels. */
function open(answer: object) {
  const desk = openOrders()
  offerParcels()
  const ask = () => {
    // Queued just before the tap, so that a list opened earlier doesn't use up this answer.
    desk.fates.push(() => answer)
    el('tolvane_A').click()
  }
  return { ...desk, ask }
}
const listIs = (name: string) => vi.waitFor(() => expect(el('order_list_name').textContent).toBe(name))

it('lists the parcels to receive as orders of their own shops', async () => {
  const paid = { ...parcel, order_id: 8, store_id: 2417, payment_status: 'C', order_status: 'D' }
  open({ status: 200, total_vela_order: 2, vela_order_list: [parcel, paid] }).ask()
  await listIs('Parcels to receive')
  const [first, second] = [...el('order_list').children].map((row) => row.textContent!.replace(/\s+/g, ' '))
  // The number joins shop and order: 2002 and 7 give 20027, as 2417 and 8 give 24178 below.
  expect(first).toMatch(/CO#20027 .*58\.00 .*\(Unpaid\) 花城公園 大堂-2 \(62880113\)/)
  expect(second).toContain('CO#24178')

  // Both parcels can be ticked, and $58 is due for the unpaid one, which the service marks as such only by a text.
  el('checktotal').click()
  expect(['.selectorder_total', '.totaldonapay'].map((sum) => document.querySelector(sum)!.textContent)).toEqual([
    '2',
    '58.0',
  ])
})

it('keeps the present list for staff who may not see parcels', async () => {
  const { ask, requests } = open({ status: 600, message: 'Not here' })
  el('todaylist').click()
  await listIs("Today's order")
  const today = el('order_list').textContent
  ask()
  await vi.waitFor(() => expect(window.alert).toHaveBeenCalledWith('This account has no access to this'))
  await pos.reload_orders()
  expect(el('order_list').textContent).toBe(today)
  // Both requests are for list 1: the tap and the reload. Had the refused tap changed the list's
  // query, the reload would have gone for the parcels.
  expect(requests('getshoporderlist').map(({ gettype }) => gettype)).toEqual(['1', '1'])
})
