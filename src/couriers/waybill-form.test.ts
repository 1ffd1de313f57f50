/*
 * Checks that a waybill gets the right receiver, amount and orders, even if answers are late or
 * lost or the ticks change meanwhile. Each test starts with `openOrders()`, brings an order or the
 * list onto the page, then calls the handlers or clicks the buttons. Entries pushed to
 * `desk.fates` settle the coming requests in turn, so they must follow the order in which the code
 * sends. `desk.requests` then tells what was sent.
 */
import { expect, it, vi } from 'vitest'
import { change, findOrder } from '../../service/orders/order-book.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { shownOrder } from '../orders/detail/shown-order.ts'
import { getshoporderlist, list, listRows } from '../orders/list/list.ts'
import { openOrders } from '../orders/orders-fixture.ts'
import { lost } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { on_kavo_create_click, on_kavo_order_info_click } from './waybill-form.ts'
import { kavo_order_auto, kavo_order1, waybillsRows } from './waybills.ts'

// Needed by the tests that click a button; handlers that are called directly work without it.
listen([...waybillsRows, ...listRows])
const again = () => document.querySelector<HTMLElement>('#order_list_none .again')
const receiver = () => [el('kavo_receiver_name').value, el('kavo_receiver_mobile').value]

it('never keeps the receiver of the last order, and closes the form if the waybill may exist already', async () => {
  const desk = openOrders()
  await pos.viewhistory('109014')
  await on_kavo_create_click()
  expect(receiver()).toEqual(['張三', '66000204'])
  modal.close('kavo_order')

  await pos.viewhistory('109015')
  // Loses the answer to `get_order`, so nothing fills in the receiver. The fields are empty only
  // because `open` has reset the form for another order.
  desk.fates.push(lost)
  await on_kavo_create_click()
  expect(receiver()).toEqual(['', ''])
  await kavo_order1()
  expect([modal.isOpen('kavo_order'), el('kavo_errmsg').textContent]).toEqual([true, expect.stringContaining('phone')])

  // `make` redraws the order after the refusal too, and `on_kavo_create_click` returns at once
  // while no order is shown.
  await vi.waitFor(() => expect(shownOrder()?.id).toBe('109015'))
  await on_kavo_create_click()
  // Two requests check the order before the one for the waybill, which gets no answer.
  const asAlways = (work: () => object) => work()
  desk.fates.push(asAlways, asAlways, lost)
  await kavo_order1()
  expect(modal.isOpen('kavo_order')).toBe(false)
  expect(desk.requests('kavo_order').map((sent) => sent.kavo_receiver_name)).toEqual(['', '李四'])
})

it('lets nobody type a receiver that the answer would replace', async () => {
  const desk = openOrders()
  await pos.viewhistory('109014')
  let answer = () => {}
  // Holds the answer back until `answer()` is called, so that the cover can be checked while the
  // request is still open.
  desk.fates.push((work) => new Promise((done) => (answer = () => done(work()))))
  const opened = on_kavo_create_click()
  await vi.waitFor(() => expect(desk.requests('get_order')).toHaveLength(1))
  expect(document.querySelector('.preloader-overlay')).not.toBeNull()
  answer()
  await opened
  expect(document.querySelector('.preloader-overlay')).toBeNull()
})

it('has a courier collect no amount that was typed for another customer', async () => {
  openOrders()
  const collected = () => el('kavo_receiver_item_price').value
  await pos.viewhistory('109014')
  await on_kavo_create_click()
  el('kavo_receiver_item_price').value = '380'
  // Order and payment status are the same as before, so `open` finds its key unchanged and leaves
  // the 380 alone.
  await on_kavo_create_click()
  expect(collected()).toBe('380')
  await pos.viewhistory('109015')
  await on_kavo_create_click()
  expect(collected()).toBe('0')

  el('kavo_receiver_item_price').value = '120'
  await getshoporderlist(0, 0)
  list.ticked.add('109013')
  on_kavo_order_info_click()
  expect(collected()).toBe('0')
})

it.each([
  ['the order on the screen', () => pos.viewhistory('109013'), on_kavo_create_click],
  ['a ticked one', () => getshoporderlist(0, 0).then(() => list.ticked.add('109013')), on_kavo_order_info_click],
])('has a courier collect nothing that was paid since it was typed, for %s', async (_, look, begin) => {
  const { shop } = openOrders()
  const collected = () => el('kavo_receiver_item_price').value
  await look()
  await begin()
  el('kavo_receiver_item_price').value = '88.4'
  modal.close('kavo_order')
  await begin()
  expect(collected()).toBe('88.4')
  modal.close('kavo_order')
  // The id stays the same, but `open` compares the payment status as well: the key becomes `109013
  // C`, so 88.4 gives way to 0.
  change(findOrder(shop, '109013')!, { payment_status: 'C' })
  await look()
  await begin()
  expect(collected()).toBe('0')
})

it('makes no second waybill while the list cannot be loaded again, and keeps orders ticked that were never sent', async () => {
  const desk = openOrders()
  await getshoporderlist(0, 0)
  for (const id of ['109013', '109014', '109015']) list.ticked.add(id)
  // The first loss hits the waybill for 109013 and 109014, which share a phone; the second hits
  // the reload of the list that follows. The batch stops after a lost answer, so 109015 is never
  // sent and keeps its tick.
  desk.fates.push(lost, lost)
  await kavo_order_auto()
  await vi.waitFor(() => expect(again()).not.toBeNull())
  await kavo_order_auto()
  expect(desk.requests('kavo_order_auto')).toHaveLength(1)

  again()!.click()
  await vi.waitFor(() => expect(again()).toBeNull())
  expect([[...list.ticked], el('kavo_order_info_area').hidden]).toEqual([['109015'], false])
})

it.each([
  ['0', 'kavo_order_multiple'],
  ['2', 'kavo_order_auto'],
])(
  'sends a courier for the orders that staff were asked about, though the list has other ticks by now: %s',
  async (way, todo) => {
    const desk = openOrders()
    await getshoporderlist(0, 0)
    list.ticked.add('109014')
    el('kavo_type').value = way
    // Changes the ticks while the question is open. The handler copied them before it asked, so
    // 109014 must still be the order that is sent.
    vi.mocked(window.confirm).mockImplementationOnce(() => {
      list.ticked.clear()
      list.ticked.add('109015')
      return true
    })
    el('kavo_order_btn').click()
    // Way 2 first proposes groups and sends only after a second button, so the confirmed orders
    // must also outlast that dialog.
    if (way === '2') {
      await vi.waitFor(() => expect(modal.isOpen('kavo_order_auto-modal')).toBe(true))
      el('kavo_order_auto_btn').click()
    }
    await vi.waitFor(() => expect(desk.requests(todo)).toMatchObject([{ order_id_array: ['109014'] }]))
  },
)
