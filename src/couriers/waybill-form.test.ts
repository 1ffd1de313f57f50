import { expect, it, vi } from 'vitest'
import { modal } from '../lib/modal.ts'
import { el } from '../lib/page.ts'
import { openOrders } from '../orders/orders-fixture.ts'
import { shownOrder } from '../orders/shown-order.ts'
import { lost } from '../page-fixture.ts'
import { pos } from '../pos.ts'

const receiver = () => [el('kavo_receiver_name').value, el('kavo_receiver_mobile').value]

it('sends no parcel to whom the one before was for, nor a second one where the first may be on its way', async () => {
  const desk = openOrders()
  await pos.viewhistory('9014')
  await pos.on_kavo_create_click()
  expect(receiver()).toEqual(['張三', '66000204'])
  modal.close('kavo_order')

  await pos.viewhistory('9015')
  desk.fates.push(lost)
  await pos.on_kavo_create_click()
  expect(receiver()).toEqual(['', ''])
  await pos.kavo_order1()
  expect([modal.isOpen('kavo_order'), el('kavo_errmsg').textContent]).toEqual([true, expect.stringContaining('phone')])

  await vi.waitFor(() => expect(shownOrder()?.id).toBe('9015'))
  await pos.on_kavo_create_click()
  desk.fates.push(lost)
  await pos.kavo_order1()
  expect(modal.isOpen('kavo_order')).toBe(false)
  expect(desk.requests('kavo_order').map((sent) => sent.kavo_receiver_name)).toEqual(['', '李四'])
})
