/*
 * Drives the order screens against the service's own order code and checks what is sent, what
 * staff are asked or told, and what the screen shows afterwards. `openOrders` builds a `desk`
 * before each test: `desk.shop` is the service's data, which a test changes directly to act as
 * another till, `desk.requests` returns what was sent for one command, and each function in
 * `desk.fates` decides the answer to one of the next requests. Many actions load the order again
 * before they change it, so the position of a fate decides which step it meets.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { amounts, change, findOrder } from '../../service/orders/order-book.ts'
import { detail } from '../../service/orders/order-view.ts'
import { stockRecord } from '../../service/products/catalogue.ts'
import { staff } from '../../service/staff/staff.ts'
import { get_drawer } from '../backoffice/drawer.ts'
import { forget_change, show_change } from '../checkout/change-due.ts'
import { kavo_order1 } from '../couriers/waybills.ts'
import { append, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { store } from '../lib/store/store.ts'
import { lost } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { changeSale, sale } from '../sale/sale.ts'
import { on_chgordertype_click, on_pl_chgorderstatus_click } from './change-status.ts'
import { get_transfer_order } from './detail/customer.ts'
import { detailRows, view_older_order } from './detail/detail.ts'
import { on_sendsms_click } from './detail/messages.ts'
import { change_payment, on_chgpayday_click } from './detail/payment.ts'
import { shownOrder } from './detail/shown-order.ts'
import { getshoporderlist, list, listRows } from './list/list.ts'
import { on_selectorder_click } from './list/ticks.ts'
import { openOrders } from './orders-fixture.ts'

let desk: ReturnType<typeof openOrders>
beforeEach(() => {
  desk = openOrders()
})
/**
 * Joins every alert of the test so far, so a text from an earlier step still counts in a later
 * check.
 */
const alerts = () => vi.mocked(window.alert).mock.calls.join()
const state = (id: string) => el(id).textContent
/**
 * A fate that lets the request through unchanged. It fills the places before the request that a
 * test wants to disturb.
 */
const asAlways = (work: () => object) => work()
/**
 * The handler gets a bare object instead of a button, with only `dataset.oid` to go by.
 */
const tick = (...ids: string[]) => {
  for (const id of ids) on_selectorder_click({ dataset: { oid: id } } as unknown as HTMLElement)
}

it('lets no action reach the last order while the next one is loading', async () => {
  await pos.viewhistory('109013')
  expect(store.get('order_user_id')).toBe('204')
  // Not awaited: the old order has to be gone from `shownOrder()` at once, or the payment change
  // below could still hit 109013.
  const next = pos.viewhistory('109015')
  expect(shownOrder()).toBeUndefined()
  await change_payment('chgpayway2')
  await next
  expect(desk.requests('chgpayway2')).toEqual([])
  expect(shownOrder()?.id).toBe('109015')

  // Lines of the older layout lack what a return needs.
  await view_older_order('109001')
  expect(shownOrder()).toMatchObject({ id: '109001', lines: {}, member: '' })
  expect([el('return_product').hidden, store.get('order_product_json')]).toEqual([true, {}])
})

it('knows an order of the older layout by its lines, and none of the present one that has no style names', async () => {
  const { cart_list } = findOrder(desk.shop, '109018')!.fields
  // Without `sub_name` a line of the present layout could be taken for an older one, which would
  // hide the return button.
  for (const line of Object.values(cart_list as Record<string, { sub_name?: string }>)) delete line.sub_name
  // Older services find orders of both layouts by the number alone.
  const isOlder = async (id: string) => {
    // This fate ignores the request's own `work` and answers with whatever order has the number,
    // of either layout.
    desk.fates.push(() => ({ status: 200, ...detail(desk.shop, findOrder(desk.shop, id)!) }))
    await pos.viewhistory(id)
    return [shownOrder()!.older, el('return_product').hidden]
  }
  expect([await isOlder('109018'), await isOlder('109001')]).toEqual([
    [false, false],
    [true, true],
  ])
})

it('refunds once, however often it is pressed, and says where to look when no answer comes', async () => {
  await pos.viewhistory('109018')
  // The sanitizer loses the first element on this test's page.
  append(el('payhtml'), html`<select id="updatepayway"><option>現金支付</option></select>`)
  // The first two requests load the order and its entry in the list.
  desk.fates.push(asAlways, asAlways, lost)
  // Both presses start before either has an answer, and only one may lead to a request.
  await Promise.all([change_payment('refundpayway'), change_payment('refundpayway')])
  expect(desk.requests('refundpayway')).toHaveLength(1)
  expect(alerts()).toContain('may already be done')
  // The service did refund, only its answer got lost. The order is loaded again after the message,
  // and that shows the result.
  await vi.waitFor(() => expect(state('payment_status_text')).toBe('Refunded'))
})

it('refunds an order of the older layout too', async () => {
  await view_older_order('109001')
  await change_payment('refundpayway')
  expect(desk.requests('refundpayway')).toHaveLength(1)
})

it('shows an order as another till has left it, once the service refuses what was to be done here', async () => {
  const refundElsewhere = () => {
    desk.shop.kept.past!.find(({ order_no }) => order_no === '109018')!.about!.payment_status = 'D'
  }
  await pos.viewhistory('109018')
  // The first request of the refund is answered with the order as it was before the other till's
  // refund. The check of the order therefore finds no change, and it is the service that refuses.
  desk.fates.push((work) => {
    const before = work()
    refundElsewhere()
    return before
  })
  await change_payment('refund_voucher')
  expect(alerts()).toContain('沒有可退的款項')
  await vi.waitFor(() => expect(state('payment_status_text')).toBe('Refunded'))
})

it.each([
  ['refund it', 'refundpayway', () => change_payment('refundpayway')],
  ['take money for it', 'chgpayway2', () => change_payment('chgpayway2')],
  ['complete it', 'order_order_status_pos', on_chgordertype_click],
  ['send it off', 'kavo_order', kavo_order1],
])('loads an order again before staff do this, since another till has refunded it: %s', async (_, todo, act) => {
  await pos.viewhistory('109014')
  el('ordertype').value = 'E'
  // Changed at the service alone, so the screen still shows the old payment until the action loads
  // the order again.
  Object.assign(findOrder(desk.shop, '109014')!.about!, { payment_status: 'D' })
  await act()
  expect([desk.requests(todo), vi.mocked(window.confirm).mock.calls]).toEqual([[], []])
  expect(alerts()).toContain('has just changed')
  await vi.waitFor(() => expect(state('payment_status_text')).toBe('Refunded'))
})

it.each<[string, Parameters<typeof change>[1]]>([
  ['its goods came back', { returned: { 'A-11451': 1 } }],
  ['a courier was ordered', { kavo_id: 'KV109014', ship_status: 'F' }],
  ['its parcel has left', { ship_status: 'B' }],
])('does nothing with an order, or with those that are ticked, before staff know that %s', async (_, about) => {
  await getshoporderlist(0, 0)
  tick('109014')
  await pos.viewhistory('109014')
  change(findOrder(desk.shop, '109014')!, about)
  await kavo_order1()
  expect([desk.requests('kavo_order'), alerts()]).toEqual([[], expect.stringContaining('has just changed')])
  // The case with returned goods ends here; the ticked orders are tried only with the two courier
  // changes.
  if ('returned' in about) return
  el('pl_ordertype').value = 'C'
  await on_pl_chgorderstatus_click()
  // `alerts()` still holds the message about the single order, hence the different wording to look
  // for.
  expect([desk.requests('order_order_status_pos2'), alerts()]).toEqual([[], expect.stringContaining('list again')])
})

// Order 109006 has 300.00 paid and 580.00 open. The question has to name both for a refund, and
// what is open for completing it; the `s` flag lets a match run over line breaks.
it.each([
  ['refunded', 'refundpayway', () => change_payment('refundpayway'), /\$ +300\.00.*\$580\.00 is still due.*has paid/s],
  ['completed', 'order_order_status_pos', on_chgordertype_click, /\$580\.00 is still due.*take the rest/s],
])('says what is still due for an order before it is %s', async (_, todo, act, says) => {
  await pos.viewhistory('109006')
  el('ordertype').value = 'E'
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await act()
  expect(vi.mocked(window.confirm).mock.calls.join()).toMatch(says)
  expect(desk.requests(todo)).toEqual([])
})

it('names what was paid at once for an order whose rest is paid on delivery', async () => {
  const order = findOrder(desk.shop, '109018')!
  const total = amounts(order).total_price
  // 100 in cash now and the rest on delivery. The question must name 100.00, the part that was
  // really paid, not the order's total.
  order.fields.pay_array = { 現金支付: '100', 貨到支付: String(total - 100) }
  change(order, { payment_status: 'P', pay_way: 'dona', paid: 100 })
  await pos.viewhistory('109018')
  await change_payment('refund_voucher')
  expect(vi.mocked(window.confirm).mock.calls.join()).toMatch(/\$ +100\.00.*not fully paid/s)
})

it('changes none of the ticked orders before staff know which of them are refunded or cancelled by now', async () => {
  await getshoporderlist(0, 0)
  tick('109013', '109014', '109010')
  findOrder(desk.shop, '109014')!.about!.payment_status = 'D'
  findOrder(desk.shop, '109010')!.about!.order_status = 'C'
  modal.open('edit_status')
  await on_pl_chgorderstatus_click()
  // The two changed orders hold back all three, including 109013, which nobody has touched.
  expect(desk.requests('order_order_status_pos2')).toEqual([])
  expect([alerts(), modal.isOpen('edit_status')]).toEqual([expect.stringContaining('look at the list again'), false])
  // The second press sends 109013 alone: the refunded and the cancelled order are no longer among
  // those to change.
  await on_pl_chgorderstatus_click()
  expect(desk.requests('order_order_status_pos2').map(({ order_id }) => order_id)).toEqual(['109013'])
})

it.each([
  ['one order', () => pos.viewhistory('109013'), on_chgordertype_click],
  ['several', () => getshoporderlist(0, 0).then(() => tick('109013', '109014')), on_pl_chgorderstatus_click],
])('takes no money for %s if another till has taken it since', async (_, look, act) => {
  await look()
  Object.assign(findOrder(desk.shop, '109013')!.about!, { payment_status: 'C', pay_way_text: '現金支付' })
  await act()
  expect(alerts()).toContain('again')
  // The prefix covers both `order_order_status_pos` and `order_order_status_pos2`.
  expect(desk.sent.filter(({ todo }) => String(todo).startsWith('order_order_status'))).toEqual([])
})

it('renews the list once behind an order that has changed, and again when staff come from another panel', async () => {
  await getshoporderlist(0, 0)
  await pos.viewhistory('109014')
  // Leaves out requests with `gettype` -2, which look for a single order by its number and do not
  // renew the list.
  const lists = () => desk.requests('getshoporderlist').filter(({ gettype }) => gettype !== '-2').length
  const before = lists()
  const [, , comeIntoSight] = listRows.find(([event]) => event === 'opened')!
  el('ordertype').value = 'B'
  await on_chgordertype_click()
  // Coming back from the order itself asks for nothing more, so the count stays at 1, the renewal
  // after the change. Coming from the chat loads the list again and makes it 2.
  for (const [from, asked] of Object.entries({ orderdetail: 1, chat: 2 })) {
    await comeIntoSight(el('orderlist'), new CustomEvent('opened', { detail: from }))
    await vi.waitFor(() => expect(el('order_list').hasAttribute('aria-busy')).toBe(false))
    expect(lists() - before).toBe(asked)
  }
})

it('completes an order though the service writes its way to pay with other markup each time', async () => {
  // The two loads, on opening and before the action, differ only in the element's `id`. Comparing
  // the raw markup would make the order look changed and stop the action.
  for (const at of [1, 2]) desk.fates.push((work) => ({ ...work(), pay_way_text: `<b id="${at}">現金  支付</b>\n` }))
  await pos.viewhistory('109014')
  await on_chgordertype_click()
  expect(desk.requests('order_order_status_pos')).toHaveLength(1)
})

it.each([
  ['one order', () => pos.viewhistory('109014'), on_chgordertype_click],
  ['several', () => getshoporderlist(0, 0).then(() => tick('109013', '109014')), on_pl_chgorderstatus_click],
])('says before it cancels %s that a return in the cart would come to nothing', async (_, look, act) => {
  await look()
  changeSale({ returnOf: '109014' })
  for (const id of ['ordertype', 'pl_ordertype']) el(id).value = 'C'
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await act()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('being returned in the cart')
})

it.each([
  ['the order', [], on_chgordertype_click],
  ['its entry in the list', [asAlways], () => change_payment('refundpayway')],
])('asks nothing about an order that staff have left by the time that %s is here', async (_, before, act) => {
  await pos.viewhistory('109014')
  let arrive = () => {}
  // Holds one request open: the first if no fate comes before it, the second if `asAlways` takes
  // the first. `arrive` is set once that request comes, and then releases the answer.
  desk.fates.push(...before, (work) => new Promise((done) => (arrive = () => done(work()))))
  const asked = act()
  // An empty queue means that the held request is under way. Only then do staff leave the order.
  await vi.waitFor(() => expect(desk.fates).toEqual([]))
  panels.open('orderlist')
  arrive()
  await asked
  expect(vi.mocked(window.confirm)).not.toHaveBeenCalled()
})

it('offers to load an order again when neither its action nor the order itself was answered', async () => {
  await pos.viewhistory('109018')
  modal.open('refundvoucherModal')
  // In turn these meet the order, its entry in the list, the refund and the loading afterwards.
  desk.fates.push(asAlways, asAlways, lost, lost)
  await change_payment('refund_voucher')
  expect(modal.isOpen('refundvoucherModal')).toBe(false)
  await vi.waitFor(() => expect(el('order_unread').hidden).toBe(false))
  expect([alerts(), shownOrder()]).toEqual([expect.stringContaining('may already be done'), undefined])
  expect(state('order_status_text')).toBe('')
  // The third item of a row is its handler, called here as a click on the button would.
  detailRows.find(([, selector]) => selector === '#order_again')![2](el('order_again'), new Event('click'))
  await vi.waitFor(() => expect(state('payment_status_text')).toBe('Refunded'))
  expect(el('order_unread').hidden).toBe(true)
  // An answer that lacks the order is as good as no answer.
  desk.fates.push(() => ({ status: 200 }))
  await pos.viewhistory('109018')
  expect(el('order_unread').hidden).toBe(false)
})

it('shows a pay date that came without leading zeros, and says in passing why another was refused', async () => {
  desk.fates.push((work) => ({ ...work(), paydate: '2025-3-7' }))
  await pos.viewhistory('109018')
  expect(el('paydate').value).toBe('2025-03-07')
  el('paydate').value = '2026-01-02'
  desk.fates.push(() => ({ status: 400, message: 'Too late' }))
  await on_chgpayday_click()
  expect([document.querySelector('.toast.error')?.textContent, alerts()]).toEqual(['Too late', ''])
})

it('refunds out of a drawer of this shop, though the list of them was lost at first', async () => {
  pos.get_drawer = get_drawer
  // A drawer of another shop, where this staff member worked last.
  append(document.body, html`<select id="drawer_id"><option value="42">…</option></select>`)
  await pos.viewhistory('109018')
  append(el('payhtml'), html`<select id="updatepayway"><option>現金支付</option></select>`)
  await change_payment('refundpayway')
  // 31 and not 42: the number left on the page belongs to another shop's drawer and must not be
  // used for this refund.
  expect(desk.requests('refundpayway')).toMatchObject([{ drawer_id: '31' }])
})

it.each(['refund_voucher', 'refundpayway'] as const)(
  'warns before %s that some goods came back before, or are being returned now',
  async (todo) => {
    await pos.viewhistory('109005')
    sale.returnOf = '109005'
    vi.mocked(window.confirm).mockReturnValueOnce(false)
    await change_payment(todo)
    // Set back before the assertions, so that it happens even if one of them fails.
    sale.returnOf = '0'
    expect(vi.mocked(window.confirm).mock.calls.join()).toMatch(
      /\$ 462.60.*returned before.*Cancel, and refund only the rest.*refunds them again/s,
    )
    expect(desk.requests(todo)).toEqual([])
  },
)

it('has staff check the receipt before they refund one of several orders of a sale, and return its goods rather than cancel it: another may have its discounts', async () => {
  const order = findOrder(desk.shop, '109017')!
  const { fields } = order
  // `cs_id` on each line and a `checkoutprice` of 90 make this one of several orders paid
  // together.
  for (const line of Object.values(fields.cart_list as Record<string, object>)) Object.assign(line, { cs_id: '7' })
  fields.checkoutprice = '90'
  await pos.viewhistory('109017')
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await change_payment('refundpayway')
  expect(vi.mocked(window.confirm).mock.calls.join()).toMatch(/paid together with others.*check the receipt/s)

  // From here on every question is declined, so the order is not cancelled and `advice` can be
  // asked for repeatedly.
  vi.mocked(window.confirm).mockReturnValue(false)
  const advice = async () => {
    el('ordertype').value = 'C'
    await on_chgordertype_click()
    return vi.mocked(window.confirm).mock.lastCall?.join()
  }
  expect(await advice()).toContain('do not cancel: use “Return or exchange”')
  // Only a part was paid, which says nothing about other orders.
  change(order, { payment_status: 'P', pay_way: 'dona', paid: 50 })
  await pos.viewhistory('109017')
  expect(await advice()).toContain('After cancelling, check')
  change(order, { payment_status: 'C' })
  await pos.viewhistory('109017')
  expect(await advice()).toContain('do not cancel')
  // Some older sales screens take nothing back.
  el('return_product').remove()
  expect(await advice()).toContain('After cancelling, check')
})

it('takes the last customer’s change off the screen before money moves for the next one', async () => {
  pos.forget_change = forget_change
  append(document.body, html`<div id="change_due"></div>`)
  show_change({ received: 500, change: 432 })
  await pos.viewhistory('109018')
  // Declined first: as long as no money moves, the last customer's change has to stay on the
  // screen.
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await change_payment('refund_voucher')
  expect(el('change_due').hidden).toBe(false)
  await change_payment('refund_voucher')
  expect([el('change_due').hidden, store.has('change_due')]).toEqual([true, false])
})

it('offers no refund of an order with which the customer got money back', async () => {
  const offered: number[] = []
  // The comma matters. `Number('-1,500.00')` is NaN, and NaN is not below zero, so an amount read
  // that way could pass for one that can be refunded.
  for (const total_price of ['1,500.00', '-9000', '-1,500.00']) {
    desk.fates.push((work) => {
      const detail = work() as { vela_order_list: object }
      return { ...detail, vela_order_list: { ...detail.vela_order_list, total_price } }
    })
    await pos.viewhistory('109018')
    // Counts which of the two ways to refund are visible: both for 1,500.00, none for the negative
    // totals.
    offered.push(all('#refundpayment, #refund_voucher_modal').filter(({ hidden }) => !hidden).length)
  }
  expect(offered).toEqual([2, 0, 0])
})

it('changes nothing for staff who have closed the dialog while the orders were looked at again', async () => {
  await getshoporderlist(0, 0)
  tick('109013')
  modal.open('edit_status')
  el('pl_ordertype').value = 'C'
  // The dialog closes while the orders are still being loaded, so whether it is open must be
  // checked after that answer and before the question.
  const changed = on_pl_chgorderstatus_click()
  modal.close('edit_status')
  await changed
  expect([vi.mocked(window.confirm).mock.calls, desk.requests('order_order_status_pos2')]).toEqual([[], []])
})

it('puts only the other goods back into stock when an order with returns is cancelled, and says so', async () => {
  const stock = () => Number(stockRecord(desk.shop, '11011')!.item_qty)
  const before = stock()
  await pos.viewhistory('109005')
  el('ordertype').value = 'C'
  await on_chgordertype_click()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('returned already')
  // Three were sold, and one of them came back.
  expect(stock() - before).toBe(2)
})

it('completes no order whose payment method is still to be changed', async () => {
  await pos.viewhistory('109013')
  // 109013 still needs a payment method, and none is chosen here. The next test chooses one, and
  // the same order is sent.
  el('ordertype').value = 'E'
  await on_chgordertype_click()
  expect(window.confirm).not.toHaveBeenCalled()
  expect(desk.requests('order_order_status_pos')).toEqual([])
})

it('sends the payment method for unpaid orders alone, and names the orders that could not be changed', async () => {
  await getshoporderlist(0, 0)
  tick('109013', '109014', '109010')
  // Another till cancels one while staff still read the question.
  vi.mocked(window.confirm).mockImplementationOnce(() => {
    desk.shop.kept.past!.find(({ order_no }) => order_no === '109010')!.about!.order_status = 'C'
    return true
  })
  el('pl_ordertype').value = 'E'
  put(el('pl_pay_way'), html`<option>信用卡</option>`)
  await on_pl_chgorderstatus_click()
  const sent = desk.requests('order_order_status_pos2').map(({ order_id, updatepayway }) => [order_id, updatepayway])
  // 109013 alone is unpaid and gets the chosen method; the others carry `0`. The requests do not
  // follow the order of the ticks.
  expect(sent).toEqual([
    ['109014', '0'],
    ['109013', '信用卡'],
    ['109010', '0'],
  ])
  expect(alerts()).toContain('CO#1536109010: 訂單已取消')
  // Only two receipts, since the change of the cancelled 109010 was refused.
  await vi.waitFor(() => expect(desk.requests('reprint_receipt')).toHaveLength(2))
})

it('takes the next change, and asks for all receipts of the last one, while the printer is silent', async () => {
  await getshoporderlist(0, 0)
  const change = async (status: string, ...ids: string[]) => {
    tick(...ids)
    el('pl_ordertype').value = status
    await on_pl_chgorderstatus_click()
  }
  // The first printout never finishes. Neither the second change nor the receipt of 109010 may
  // wait for it.
  vi.mocked(pos.print_out).mockReturnValueOnce(new Promise(() => {}))
  await change('E', '109014', '109010')
  await change('B', '109013')
  // Two from the first change and one from the second, so the earlier ticks are gone by then.
  expect(desk.requests('order_order_status_pos2')).toHaveLength(3)
  const printed = () => desk.requests('reprint_receipt').map(({ order_id }) => order_id)
  await vi.waitFor(() => expect(printed()).toEqual(['109014', '109010']))
})

it('asks a supervisor once for several orders, and again when a code was good for one alone', async () => {
  // Replaces the desk from `beforeEach` with one for a staff member of role 7, whose changes need
  // a supervisor's code.
  desk = openOrders(staff.find(({ role_id }) => role_id === 7))
  await getshoporderlist(0, 0)
  tick('109014', '109010')
  el('pl_ordertype').value = 'B'
  // After four normal answers, the service refuses the first order's code for the second.
  desk.fates.push(asAlways, asAlways, asAlways, asAlways, () => ({ status: 400, message: 'Wrong code' }))
  const done = on_pl_chgorderstatus_click()
  const type = async (code: string) => {
    await vi.waitFor(() => expect(el<HTMLDialogElement>('vcodeModal').open).toBe(true))
    el('vcode').value = code
    pos.on_vcode_ok_click()
  }
  // The dialog speaks for both orders at first, and after the refusal for 109010 alone, with the
  // reason.
  await vi.waitFor(() => expect(el('vcode_order').textContent).toBe('2 orders → 已確認'))
  await type('2580')
  await vi.waitFor(() => expect(el('vcode_order').textContent).toMatch(/Wrong code.*109010 → /))
  await type('2580')
  await done
  // The code goes out three times: accepted for the first order, refused for the second, and
  // accepted for it when typed again.
  expect(desk.requests('order_order_status_pos').map(({ vcode }) => vcode)).toEqual(['2580', '2580', '2580'])
  expect(desk.requests('reprint_receipt')).toEqual([])
  expect(alerts()).toBe('')
})

it('books an order under the way to pay that staff chose, though it took a supervisor’s code', async () => {
  desk = openOrders(staff.find(({ role_id }) => role_id === 7))
  await getshoporderlist(0, 0)
  tick('109013')
  el('pl_ordertype').value = 'E'
  put(el('pl_pay_way'), html`<option>信用卡</option>`)
  const done = on_pl_chgorderstatus_click()
  await vi.waitFor(() => expect(el<HTMLDialogElement>('vcodeModal').open).toBe(true))
  el('vcode').value = '2580'
  pos.on_vcode_ok_click()
  await done
  // Looks at what the service has booked, both in the order and in the takings: the chosen way to
  // pay has to survive the detour through the code dialog.
  const { fields } = desk.shop.kept.past!.find(({ order_no }) => order_no === '109013')!
  expect(Object.keys(fields.pay_array!)).toEqual(['信用卡'])
  expect(desk.shop.kept.takings!.filter(({ order_no }) => order_no === '109013')).toMatchObject([
    { pay_name: '信用卡' },
  ])
})

it('shows a message that got no answer but was sent, so that staff do not send it again', async () => {
  await pos.viewhistory('109018')
  modal.open('msgtextModal')
  el('msgtext').value = 'Ready\nfor you'
  desk.fates.push(lost)
  await on_sendsms_click()
  expect([alerts(), modal.isOpen('msgtextModal')]).toEqual([expect.stringContaining('may already be done'), false])
  // `textContent` has nothing in place of the line break, so the two lines run together.
  await vi.waitFor(() => expect(state('smscontent')).toContain('Readyfor you'))
  // The text stays in case staff have to send it again, but not for another customer.
  expect(el('msgtext').value).toContain('for you')
  await pos.viewhistory('109013')
  expect(el('msgtext').value).toBe('')
})

it('lets nothing that was begun for one order go to the customer of the next', async () => {
  const write = () => [modal.isOpen('msgtextModal'), el('msgtext').value]
  await pos.viewhistory('109018')
  modal.open('msgtextModal')
  el('msgtext').value = 'Your invoice, Mr. Chan'
  // Drawing the same order again keeps the open dialog and its text; a move to another order
  // clears them.
  await pos.redraw_order('109018')
  expect(write()).toEqual([true, 'Your invoice, Mr. Chan'])
  modal.open('refundvoucherModal')
  // The search finds one order and opens it, which counts as going to another order.
  await getshoporderlist('109013', -2)
  await vi.waitFor(() => expect(shownOrder()?.id).toBe('109013'))
  expect([...write(), modal.isOpen('refundvoucherModal')]).toEqual([false, '', false])
})

it('never shows the bank transfer for one order above another, which would pass for paid', async () => {
  await pos.viewhistory('109018')
  const slips = []
  // `Object.entries` gives integer keys in ascending order, so 109013 comes first. The check below
  // depends only on which picture came first and which last.
  for (const [id, slip] of Object.entries({ 109018: 'one.png', 109013: 'other.png' })) {
    findOrder(desk.shop, id)!.about!.slip = slip
    await get_transfer_order(id)
    slips.push(el('transfer_order_photo'))
  }
  // Each order's picture has an element of its own. Otherwise the first would stay in sight until the second has loaded.
  expect(slips.map(({ isConnected }) => isConnected)).toEqual([false, true])
  expect(modal.isOpen('transfermodal')).toBe(true)
  // Asks for the picture and moves to another order before it is there. The late answer must not
  // open the dialog over 109013.
  const late = get_transfer_order('109018')
  await Promise.all([pos.viewhistory('109013'), late])
  expect(modal.isOpen('transfermodal')).toBe(false)
})

it('opens the only order that a search finds, but not once staff have gone on to the products', async () => {
  append(document.body, html`<div class="panel" id="chat"></div>`)
  panels.open('orderlist')
  // The search is still under way when the panel closes, so its answer must not open the order.
  // The second search is awaited with the list in sight, and does.
  const late = getshoporderlist('109013', -2)
  panels.close()
  await late
  expect(panels.isOpen('orderdetail')).toBe(false)
  panels.open('orderlist')
  await getshoporderlist('109013', -2)
  expect(panels.isOpen('orderdetail')).toBe(true)
})

it('keeps what staff tick while the list is loaded again, but no ticks on orders that are completed by then', async () => {
  await getshoporderlist(0, 0)
  desk.shop.kept.past!.find(({ order_no }) => order_no === '109010')!.about!.order_status = 'D'
  // The reload is under way when these ticks are set. Its answer then shows 109010 as completed,
  // which takes that tick away.
  pos.reload_orders()
  tick('109013', '109010')
  await vi.waitFor(() => expect([...list.ticked]).toEqual(['109013']))
})
