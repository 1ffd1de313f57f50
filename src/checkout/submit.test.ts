/*
 * Runs whole sales against a small page and a stubbed `fetch`, from the tap on a payment method to
 * what is left for the next customer. The usual path is: change the cart, call
 * `pos.updateAmount()` so that the total reaches the payment, pick a method, then submit. Every
 * request body lands in `sent`, and the replies come from the queue `answers`, so a test can
 * refuse or lose one order of a sale. One sale becomes several orders, one for each `cs_id` in the
 * cart. Cart, payments and the last refused order are shared through `store`, and the tests read
 * their results there.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, it, vi } from 'vitest'
import { on_cleancart_click } from '../cart/clear-cart.ts'
import { save_arr_date } from '../cart/line-edits.ts'
import { cartIsPaidInto } from '../charges/ledger.ts'
import { on_call_voucher_pay_click } from '../credit/pay.ts'
import { index_v10 } from '../index_v10.ts'
import { fullDay } from '../lib/dates.ts'
import { append, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { hasJustMoved } from '../lib/page/moved.ts'
import { el } from '../lib/page/page.ts'
import { toast } from '../lib/page/toast.ts'
import { leaveRoom } from '../lib/store/full-fixture.ts'
import { store } from '../lib/store/store.ts'
import { on_gogocheckoutbtn_offline_click } from '../offline/checkout.ts'
import { viewhistory_offline } from '../offline/order-detail.ts'
import { waitingOrders } from '../offline/queue.ts'
import { silent } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { items } from '../products/items.ts'
import { currentCart, hasGoods, replaceCart } from '../sale/cart.ts'
import { codeOfSale } from '../sale/code.ts'
import { changeSale, memberId, type Sale, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { CartLine, HeldCart, Member, StockRecord } from '../sale/types.ts'
import { navigationRows } from '../shell/navigation.ts'
import { on_call_terminal_click, on_macaupass_ecr_sale_click } from '../terminal/pay.ts'
import { changeDue } from './change-due.ts'
import { cashGiven, keptTooMuch, missing, on_clickpaylist_click, payWith } from './checkout.ts'
import { changeOf, due } from './payment.ts'
import { confirm_order, on_gogocheckoutbtn_click, order_is_there } from './submit.ts'

/**
 * The least that a cart line needs here, with a quantity of 1. Tests that spread it with another
 * `item_qty` have to give a fitting `item_subtotal` themselves, as nothing here multiplies.
 */
const line = (price: number, cs_id: number) =>
  ({ item_price: price, item_qty: 1, item_subtotal: price, itemtype: 0, cs_id }) as unknown as CartLine

/**
 * Replies for the coming requests, taken from the front. A function gets the fields of its
 * request, so it can also change the cart while that request is on its way.
 */
let answers: ((fields: URLSearchParams) => unknown)[]
let sent: URLSearchParams[]
/**
 * Only the requests that place an order. `sent` also holds stock checks and whatever else was
 * asked.
 */
const orders = () => sent.filter((fields) => fields.get('todo') === 'checkout_pos_v4')

beforeEach(() => {
  put(
    document.body,
    html`<b id="setpayment"></b><i id="refused_reason"></i>
      <input id="payamtinput"><button id="card" datatext="信用卡"></button>
      <button id="cash" datatext="現金支付"></button><button id="gogocheckoutbtn"></button>`,
  )
  // These operations are silenced after the real ones are assigned, as the later source wins in
  // `Object.assign`. The other order would bring the real ones back.
  const elsewhere = ['update_cart', 'publish_to_display', 'print_order_receipts', 'mirror_cart', 'star_display']
  Object.assign(pos, index_v10.operations, silent(...elsewhere))
  pos.check_return = async () => true
  vi.spyOn(pos, 'cleancart')
  pos.reset_payment()
  store.set('getToken', 'T')
  store.set('clang', '_en')
  answers = []
  sent = []
  vi.stubGlobal(
    'fetch',
    vi.fn(async (_: string, { body }: { body: URLSearchParams }) => {
      sent.push(body)
      // A stock check is answered here and takes nothing from `answers`. Otherwise it would use up
      // the reply that a test meant for its first order.
      if (body.get('todo') === 'check_stock') return new Response('{"status":300}')
      // Once the queue is empty, status 300 accepts whatever is sent. A reply that rejects makes
      // `fetch` itself reject, like a lost connection.
      return new Response(JSON.stringify(await (answers.shift() ?? (() => ({ status: 300 })))(body)))
    }),
  )
  // The usual cart: $100 of the shop's own goods and $50 of consignor 12, so $150 in two orders.
  // `updateAmount` has to follow, or the payment would not know the total.
  store.set('show_cart_data', { 'A-1': line(100, 0), 'A-2': line(50, 12) })
  pos.updateAmount()
})

/** Waits until the page has dealt with an answer of staff. */
const answered = () => new Promise((done) => setTimeout(done))

/**
 * Taps cash with whatever the amount field holds. An empty field means the whole rest.
 */
const pay = () => on_clickpaylist_click(el('cash'), new Event('click'))

// With $50 of credit taken, a total of -$20 leaves -20 - 50 = -$70, and a total of $30 leaves
// -$20. `pick` gives cash that negative rest, which is money to pay out and not money received.
it.each([
  ['goods came back', -20, 70],
  ['the goods sold with them cost less', 30, 20],
])('also gives back credit that was taken before %s', async (_, rest, change) => {
  store.set('voucher_array', { V1: '50.0' })
  store.set('show_cart_data', { 'A-1': line(100, 0), 'B-2': { ...line(rest - 100, 0), item_qty: -1 } })
  pos.updateAmount()
  await pay()
  expect(cashGiven()).toEqual({ received: 0, change, refundedBy: ['現金支付'] })
})

// The last two columns are what is due and the change. For goods of $160.20, the coupon of $168
// counts as $160.20 only, so nothing is due and the $30 in cash is all change. For goods of $200,
// it counts in full, and 200 - 168 - 30 leaves $2.
it.each([
  ['no more than the goods cost', 61.2, 0, '68', '', [0, 0]],
  ['no more than that, and what comes back is paid out', 61.2, -122.4, '68', '', [-122.4, 0]],
  ['the same, and odd cents that come back are rounded', 130, -34.99, '150', '', [-35, 0]],
  ['odd cents, and no more comes back for that', 84.95, -130, '150', '', [-130, 0]],
  ['the goods first: the cash that is too much goes back', 160.2, 0, '168', '30', [0, 30]],
  ['what it can, and cash the rest', 200, 0, '168', '30', [2, 0]],
])('has a redeemed coupon, which nobody can refund, pay %s', (_, price, returned, coupon, cash, expected) => {
  // The total starts at $1000 so that the $30 in cash is less than the rest. It then counts as
  // handed over, and stays when the goods become cheaper.
  store.set('show_cart_data', { 'A-1': line(1000, 0) })
  pos.updateAmount()
  if (cash) payWith('現金支付', cash)
  store.set('use_macaupass_ecr_payment_array', { simplepay_coupon: { '1-2': coupon } })
  // Without returned goods this is 0, and spreading 0 into the cart below adds no line.
  const back = returned && { 'B-2': { ...line(returned, 0), item_qty: -1 } }
  store.set('show_cart_data', { 'A-1': line(price, 0), ...back })
  pos.updateAmount()
  expect([due(sale.payment), changeOf(sale.payment)]).toEqual(expected)
})

// In the first case, $6.80 by card and $61.20 from the terminal face a total of $61.20. In the
// second, $50 by card and $100 of credit face $68. Once the card payment is given back, the credit
// is still 100 - 68 = $32 too much, which `keptTooMuch` reports without blocking the sale.
it.each([
  ['the terminal has taken all', 'use_macaupass_ecr_payment_array', { macaupass: { '1-2': '61.2' } }, '6.8', 61.2, 0],
  ['credit has taken too much, which stays so here', 'voucher_array', { V1: '100' }, '50', 68, 32],
] as const)(
  'has staff first give back what was paid in another way once %s',
  async (_, kind, taken, given, price, kept) => {
    payWith('信用卡', given)
    store.set(kind, taken)
    store.set('show_cart_data', { 'A-1': line(price, 0) })
    pos.updateAmount()
    await pay()
    // The tap on cash must leave the card payment as it is: staff have really taken that money,
    // and replacing it would hide that they owe it.
    expect([missing(), store.get('pay_array')]).toEqual([expect.anything(), expect.objectContaining({ 信用卡: given })])
    pos.reset_payment()
    expect([missing(), keptTooMuch()]).toEqual([undefined, kept])
  },
)

// The coupon leaves nothing to pay, but the $30 by card is still there, so the first tap on cash
// changes nothing. After the reset the sale needs a method even at a total of 0, because `isPaid`
// wants at least one.
it('lets staff pick a method for goods that cost nothing after their coupon was redeemed, once the rest is given back', async () => {
  payWith('信用卡', '30')
  store.set('use_macaupass_ecr_payment_array', { simplepay_coupon: { '1-2': '68' } })
  store.set('show_cart_data', { 'A-1': line(0, 0) })
  pos.updateAmount()
  await pay()
  expect(store.get('pay_array')).toEqual({ 信用卡: '30' })
  pos.reset_payment()
  await pay()
  await on_gogocheckoutbtn_click()
  expect(orders()).toHaveLength(1)
})

// One submission makes one stock check and two orders, for `cs_id` 0 and 12. If the second call
// got through as well, the list would be longer.
it('sends nothing before a method was picked, and only one submission at a time', async () => {
  await on_gogocheckoutbtn_click()
  expect(sent).toEqual([])
  await pay()
  await Promise.all([on_gogocheckoutbtn_click(), on_gogocheckoutbtn_click()])
  expect(sent.map((fields) => fields.get('todo'))).toEqual(['check_stock', 'checkout_pos_v4', 'checkout_pos_v4'])
})

// Only the orders are compared, as other requests may have gone out before the goods were found to
// be returned.
it('places no order for goods that another till has just taken back', async () => {
  pos.check_return = async () => false
  await pay()
  await on_gogocheckoutbtn_click()
  expect(orders()).toEqual([])
})

// After the name, the columns are the arguments of `confirm_order`. A question counts as usual if
// its status is 200 or 300 and there is no second argument, which here is another total.
it.each<[what: string, ...Parameters<typeof confirm_order>]>([
  ['the usual question at once', { status: 300, ok: true } as never],
  ['the usual question at once, whatever other status the service has for it', { status: 200 } as never],
  ['a question about missing goods only after a moment to read it', { status: 400 } as never],
  ['a question about unchecked stock only after a moment', { status: 0, lost: true } as never],
  ['a question about another total only after a moment', { status: 300, ok: true } as never, '$68'],
])('accepts the answer to %s', async (_, ...question) => {
  vi.useFakeTimers()
  append(document.body, html`<div class="modal-overlay"></div>`)
  // The overlay has been there for a second before the question comes, so if it counts as just
  // moved afterwards, that is due to `confirm_order`.
  await vi.advanceTimersByTimeAsync(1000)
  await confirm_order(...question)
  const isUsual = [200, 300].includes(question[0].status) && !question[1]
  // Looks 200 ms ahead: an unusual question must still turn down a tap by then, while the usual
  // one must take it at once.
  expect(hasJustMoved(document.querySelector('.modal-overlay')!, performance.now() + 200)).toBe(!isUsual)
  vi.useRealTimers()
})

it('asks before an order goes out at prices that nobody has confirmed', async () => {
  // Asks for itself again whenever it is run, so the prices stay unconfirmed however often the
  // sale tries.
  const unanswered = () => saleWork.askAgain('prices', unanswered)
  unanswered()
  await pay()
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await on_gogocheckoutbtn_click()
  expect([vi.mocked(window.confirm).mock.lastCall?.join(), orders()]).toEqual([
    expect.stringContaining('did not confirm the prices. The total of $150.00'),
    [],
  ])
})

// A new gift leaves the total at $150, so staff are asked, and here they say no. A new price of
// $90 makes it 90 + 50 = $140, which is only announced. No order goes out either way, since the
// customer agreed to other terms.
it('tells the new gifts or total if the sale changes while staff send it', async () => {
  await pay()
  // Returns a function, so the lines are merged into the cart as it is when the prices come in,
  // during the submission, and not when the test sets this up.
  const priced = (cart: object) => () => {
    store.set('show_cart_data', { ...store.get('show_cart_data'), ...cart })
    pos.updateAmount()
  }
  const tea = { ...line(0, 0), discount_product: 1, item_name: '茶', item_name_en: 'Tea' }
  saleWork.askAgain('prices', priced({ d_9: tea }))
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await on_gogocheckoutbtn_click()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('The gifts are now: Tea × 1.')
  saleWork.askAgain('prices', priced({ 'A-1': line(90, 0) }))
  await on_gogocheckoutbtn_click()
  expect(vi.mocked(window.alert).mock.lastCall?.join()).toContain('The total is now $140.00 (it was $150.00).')
  expect(orders()).toEqual([])
})

// The coupon belongs to member 128. It holds the sale up only while it takes effect: with
// `coupon_buyup` at 500, goods of $150 are too few for it, and no member is needed.
it('sends no member’s own coupon without that member', async () => {
  const coupon = { coupon_code: 'GOLD50', user_id: '128', discount_type: '1', discount_val: '50' }
  changeSale({ coupons: { 0: coupon } })
  pos.updateAmount()
  await pay()
  expect(missing()?.markup).toContain('who owns the coupon')
  // The order goes without a coupon that needs more goods.
  changeSale({ coupons: { 0: { ...coupon, coupon_buyup: '500' } } })
  pos.updateAmount()
  await pay()
  expect(missing()).toBeUndefined()
  // The member's id is a number here and the coupon's is text. They have to match all the same.
  changeSale({ coupons: { 0: coupon }, member: { user_id: 128 } as Member })
  pos.updateAmount()
  await pay()
  expect(missing()).toBeUndefined()
})

// An unfinished credit charge of $50 may already have paid a part of the $150. After $100 in cash,
// $50 is still open, enough for that charge, so nobody is asked. The card would take this last
// $50, so it needs a yes first.
it('asks once before a customer pays again what credit may have paid, and not while enough is left for that', async () => {
  const spent = {
    id: 'a',
    state: 'crediting',
    kind: 'credit',
    amount: '50.0',
    purpose: 'spend',
    member: '128',
  } as const
  // The charge carries the code of the current sale, which ties it to this customer's goods.
  store.set('open_charges', { a: { ...spent, sale: codeOfSale() } })
  const asked = () => vi.mocked(window.confirm).mock.calls.map(String)
  el('payamtinput').value = '100'
  await pay()
  expect([store.get('pay_array'), asked()]).toEqual([{ 現金支付: '100' }, []])
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await on_clickpaylist_click(el('card'), new Event('click'))
  expect([store.get('pay_array'), asked().join()]).toEqual([
    { 現金支付: '100' },
    expect.stringMatching(/\$50.00 was taken from the voucher of member 128.*Take \$50.00 anyway/s),
  ])
  await on_clickpaylist_click(el('card'), new Event('click'))
  await on_gogocheckoutbtn_click()
  // Each of the two taps on the card asked once, the one that was declined and the one that was
  // accepted. Submitting adds no third question.
  expect([orders().length, asked().filter((text) => text.includes('pay twice')).length]).toEqual([2, 2])
})

// A typed $30 is money in the till. With an empty field, cash is only picked for the whole rest,
// which `isHandedOver` doesn't count, so the cart may still be parked or cleared.
it.each([
  ['30', true],
  ['', false],
])('lets nobody park or clear what a customer has begun to pay: $%s', async (received, isPaid) => {
  el('payamtinput').value = received
  await pay()
  expect([cartIsPaidInto(), pos.warn_of_taken_money()]).toEqual([isPaid, isPaid])
})

it('counts a double tap on a method as one tap, but never a tap on another method', async () => {
  // On a tablet, both taps of a double tap have `detail` 1.
  const tap = (method: string) => on_clickpaylist_click(el(method), new MouseEvent('click', { detail: 1 }))
  el('payamtinput').value = '30'
  // The first tap waits for the price, and another total empties the field.
  let answer = () => {}
  // Holds back whatever waits for the sale's work, until `answer` is called. Both taps on cash
  // thus come before the first one has taken effect.
  saleWork.add(new Promise((done) => (answer = done)))
  const first = tap('cash')
  store.set('show_cart_data', { 'A-1': line(90, 0) })
  pos.updateAmount()
  // By now the total is $90 and the field is empty. If this tap counted, `pick` would replace the
  // $30 with the whole $90.
  const second = tap('cash')
  answer()
  await Promise.all([first, second])
  expect(store.get('pay_array')).toEqual({ 現金支付: '30' })
  await tap('card')
  expect(store.get('pay_array')).toHaveProperty('信用卡')
})

// The payment has to use the amount as it was typed, but the total as it is once the price has
// come. $500 in cash for goods that now cost $180 is stored as the $180 that cash really pays.
it('counts a typed amount once, though the total changes and staff tap again meanwhile', async () => {
  const tap = (method: string, received: string) => {
    el('payamtinput').value = received
    const button = html`<button datatext="${method}"></button>`
    append(document.body, button)
    return on_clickpaylist_click(document.body.lastElementChild as HTMLElement, new Event('click'))
  }
  // The order matters: the taps have to be waiting before the new price is set, and are let go
  // only after `updateAmount`. Otherwise they would simply see one total.
  const priced = async (price: number, tapped: () => Promise<void>[]) => {
    let answer = () => {}
    saleWork.add(new Promise((done) => (answer = done)))
    const taps = tapped()
    store.set('show_cart_data', { 'A-1': line(price, 0) })
    pos.updateAmount()
    answer()
    await Promise.all(taps)
    return store.get('pay_array')
  }
  expect(await priced(180, () => [tap('現金支付找續', '500')])).toEqual({ 現金支付找續: '180' })
  expect(el('payamtinput').value).toBe('500')
  pos.reset_payment()
  expect(await priced(200, () => [tap('現金支付', '100'), tap('現金支付', '100')])).toEqual({ 現金支付: '100' })
  // The card pays the whole rest, though that has grown since the page proposed it.
  expect(await priced(300, () => [tap('信用卡', '100')])).toEqual({ 現金支付: '100', 信用卡: '200' })
})

// The cart is cleared and filled with other goods while the tap still waits for the price. The
// dialog must not open then, as it would ask the new customer for the last one's payment.
it.each([on_call_terminal_click, on_call_voucher_pay_click])(
  'proposes nothing to the next customer that the last one was to pay: %o',
  async (tap) => {
    const open = vi.spyOn(modal, 'open')
    let answer = () => {}
    saleWork.add(new Promise((done) => (answer = done)))
    const tapped = tap(el('card'), new Event('click'))
    pos.cleancart()
    replaceCart({ 'A-3': line(70, 0) })
    answer()
    await tapped
    expect(open).not.toHaveBeenCalled()
  },
)

// A total of -$68 means that money goes out, and 500 points are more than the 90 that the member
// has. Both the terminal and credit have to refuse before their dialog opens.
it.each([
  ['who gets some back', { ...line(-68, 0), item_qty: -1 }, 'Nothing is left to pay'],
  ['who has too few points for the goods', { ...line(68, 0), item_ptu_total: 500 }, 'Not enough membership points'],
])('takes no money from a customer %s', async (_, goods, reason) => {
  const open = vi.spyOn(modal, 'open')
  changeSale({ member: { user_id: '128', now_pt: 90 } as Member })
  store.set('show_cart_data', { 'A-1': goods })
  pos.updateAmount()
  for (const tap of [on_call_terminal_click, on_call_voucher_pay_click]) {
    // Removes the message of the tap before, so that the second way to pay can't pass on the text
    // of the first.
    toast.clearErrors()
    await tap(el('card'), new Event('click'))
    expect(document.querySelector('.toast.error')?.textContent).toBe(reason)
  }
  expect(open).not.toHaveBeenCalled()
})

// While the sale waits for its price, the dialog must stay. If it closed, staff could take the
// money in another way, and the terminal might still charge the card afterwards.
it('lets nobody turn from the card to another way to pay once the terminal is only waiting for the price', async () => {
  append(document.body, html`<dialog id="macaupass_ecr_payModal"><input id="macaupass_ecr_amount"></dialog>`)
  modal.open('macaupass_ecr_payModal')
  el('macaupass_ecr_amount').value = '999'
  let answer = () => {}
  saleWork.add(new Promise((done) => (answer = done)))
  const tapped = on_macaupass_ecr_sale_click()
  const pressEscape = () =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, composed: true }))
  // The keys are handled by these rows, so they have to be listening before Escape is pressed.
  listen(navigationRows)
  pressEscape()
  expect(modal.isOpen('macaupass_ecr_payModal')).toBe(true)
  // Declines whatever is asked from here on, so the tap ends without a payment. After that, Escape
  // has to close the dialog again.
  window.confirm = () => false
  answer()
  await tapped
  pressEscape()
  expect(modal.isOpen('macaupass_ecr_payModal')).toBe(false)
})

// The 500 points belong to member 7, who bought the goods. Without a member they would reach
// nobody, and with member 8 they would go to the wrong account, so both cases need a warning.
it('warns if points have paid for returned goods, and their member isn’t in the sale to get them back', async () => {
  const back = { ...line(60, 0), item_qty: -1, item_subtotal: -60, item_ptu: -500, item_ptu_total: -500 }
  store.set('show_cart_data', { 'B-pt-1': back })
  changeSale({ returnedBy: '7' })
  pos.updateAmount()
  await pay()
  // Each question is declined, so no order goes out and the same cart can be tried with all three
  // members. The third question, with member 7, is about something else.
  vi.mocked(window.confirm).mockReturnValue(false)
  for (const present of [undefined, member('8'), member('7')]) {
    changeSale({ member: present })
    await on_gogocheckoutbtn_click()
  }
  const [without, withOther, withTheirs] = vi.mocked(window.confirm).mock.calls.map(String)
  expect(without).toContain('500 points')
  expect(withOther).toContain('go to Ann')
  expect(withTheirs).not.toContain('points')
})

// The split concerns the lines, not the money: both orders state the total of $150 and the whole
// payment, and share one `setrand`. The discounts are in one order only, or they would count
// twice.
it("sends each consignor's lines with the whole sale's amounts, and the discounts with the shop's own", async () => {
  await pay()
  await on_gogocheckoutbtn_click()
  const [own, other] = orders()
  for (const fields of [own!, other!]) {
    expect(fields.get('checkoutprice')).toBe('150.00')
    // One method pays everything, so `pick` passes on the text of the total, which is 150.0 and
    // not 150.
    expect(fields.get('pay_array[現金支付]')).toBe('150.0')
    expect(fields.get('voucher_array')).toBe('')
    expect(fields.get('setrand')).toBe(own!.get('setrand'))
  }
  expect([own!.has('cart_list[A-1][item_qty]'), own!.has('cart_list[A-2][item_qty]')]).toEqual([true, false])
  expect([own!.get('cs_id'), other!.get('cs_id')]).toEqual(['0', '12'])
  // A `Set` keeps the order of insertion, so this checks the order of the fields as well as their
  // names.
  expect([...new Set([...own!.keys()].map((name) => name.split('[')[0]))].join(' ')).toBe(
    'todo txtToken shop_id setshop checkoutprice discard_floor_val discard_floor pay_array voucher_array ' +
      'use_macaupass_ecr_payment_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name ' +
      'lv_off sel_eco setshiptel warehouse_id discount_info_array coupon_discount_info_array return_order_id ' +
      'order_pt_get order_pt_use other_fee drawer_id cs_id payment_cost',
  )
  expect([own!, other!].map((fields) => fields.has('discount_info_array[0][disval]'))).toEqual([true, false])
  expect(pos.print_order_receipts).toHaveBeenCalledTimes(2)
  const thanks = () => vi.mocked(pos.publish_to_display).mock.calls.filter(([{ type }]) => type === 'finish')
  // Two orders and two receipts, but one sale, so the customer is thanked once.
  expect(thanks()).toHaveLength(1)

  // Without a network, the thanks would arrive late, and the next customer would see them.
  append(document.body, html`<input id="offline_mode" value="1">`)
  pos.order_accepted({ order: {}, paidBy: '', cash: { received: 0, change: 0 }, member: '', again: false }, {})
  expect(thanks()).toHaveLength(1)
})

// No goods are the shop's own, so the order for consignor 12 carries the $45 and the one for 13
// doesn't. If 12 is placed and 13 refused, the retry has no discount, as it is used up. If 12 is
// refused, its retry needs it again.
it.each([
  ['and not again once that is placed', [300, 400], [true, false, false]],
  ['and again if that was refused', [400, 300], [true, false, true]],
])('sends the discounts on consignors’ goods with the first of their orders, %s', async (_, statuses, discounted) => {
  store.set('show_cart_data', { 'A-1': line(100, 12), 'A-2': line(50, 13) })
  changeSale({ discounts: { 0: { discount_type: '1', 'discount-percent': '45' } } })
  pos.updateAmount()
  await pay()
  answers = statuses.map((status) => () => ({ status }))
  await on_gogocheckoutbtn_click()
  await on_gogocheckoutbtn_click()
  expect(orders().map((fields) => fields.get('discount_info_array[0][discount_amount]') === '45')).toEqual(discounted)
})

// The gift is first in the cart and has `cs_id` 0, but an order of nothing but gifts has no amount
// to reduce. The order for consignor 12 therefore goes first and takes the $45.
it('takes the discounts off goods, not off gifts that are ordered alone', async () => {
  store.set('show_cart_data', { d_9: { ...line(0, 0), discount_product: 1 }, 'A-1': line(100, 12) })
  changeSale({ discounts: { 0: { discount_type: '1', 'discount-percent': '45' } } })
  pos.updateAmount()
  await pay()
  await on_gogocheckoutbtn_click()
  expect(
    orders().map((fields) => [fields.get('cs_id'), fields.get('discount_info_array[0][discount_amount]')]),
  ).toEqual([
    ['12', '45'],
    ['0', null],
  ])
})

/**
 * Type 0 takes a percentage and type 1 an amount. This has to stand above the table below, which
 * is evaluated while the module loads.
 */
const half = { discount_type: '0', 'discount-percent': '50' }
const couponForTea = {
  ...{ coupon_code: 'TEA', discount_type: '0', discount_val: '50', with_sale: '2' },
  item_id_json: '[{"item_id":"tea","sub_id":"1"}]',
}

// A discount of 50% makes the refund for the cake 180 / 2 = $90, and for the tea 36 / 2 = $18. At
// 100% off, nothing was paid, so no refund is named. The coupon is for tea only, so the cake is
// refunded at its full $180.
it.each<[what: string, Partial<Sale>, refused: 'A-1' | 'A-2', refund: string | undefined, isWrong: boolean]>([
  ['half price', { discounts: { 0: half } }, 'A-2', '90.00', true],
  ['half price, which their order had', { discounts: { 0: half } }, 'A-1', '18.00', true],
  ['nothing at all', { discounts: { 0: { ...half, 'discount-percent': '100' } } }, 'A-2', undefined, true],
  ['less than the others', { discounts: { 0: { ...half, discount_sp: '1' } } }, 'A-2', '180.00', false],
  ['more than the others', { coupons: { 0: couponForTea } }, 'A-2', '180.00', false],
])(
  'has staff refund what was paid for refused goods that were sold at %s',
  async (_, off, refused, refund, isWrong) => {
    store.set('show_cart_data', {
      'A-1': { ...line(36, 0), super_price: 0, item_id: 'tea', item_subid: '1' },
      'A-2': { ...line(180, 12), super_price: 1, item_id: 'cake' },
    })
    changeSale(off)
    pos.updateAmount()
    await pay()
    // The orders go out in the order of the cart here, so the first reply is for `A-1` and the
    // second for `A-2`.
    answers = ['A-1', 'A-2'].map((key) => () => ({ status: key === refused ? 400 : 300 }))
    await on_gogocheckoutbtn_click()
    pos.removecart(refused)
    await answered()
    const asked = vi.mocked(window.confirm).mock.lastCall?.join()
    // Without a refund in the question there is no match, and the result is `undefined`, as the
    // table has it for free goods.
    expect(/refund \$(\S+) to the customer/.exec(asked!)?.[1]).toBe(refund)
    expect(asked?.includes('has the wrong discount')).toBe(isWrong)
  },
)

// The lost order included the discount, so its refund is 100 - 45 = $55. The goods that were
// scanned later must cost their full $60. With the discount still in the sale, they would cost
// $15.
it('leaves no discount of an order that may be placed to what was scanned after it', async () => {
  store.set('show_cart_data', { 'A-1': line(100, 0) })
  changeSale({ discounts: { 0: { discount_type: '1', 'discount-percent': '45' } } })
  pos.updateAmount()
  await pay()
  answers = [() => Promise.reject(new Error('lost'))]
  await on_gogocheckoutbtn_click()
  store.set('show_cart_data', { ...store.get('show_cart_data'), 'A-3': line(60, 0) })
  pos.removecart('A-1')
  await answered()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain(
    'If it is not there and you remove them, refund $55.00',
  )
  expect(sale.totals?.grand).toBe('60.0')
})

it('has staff refund nothing for goods that were to be paid on delivery', async () => {
  payWith('貨到支付', '')
  answers = [() => ({ status: 300 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  pos.removecart('A-2')
  // The two sentences follow each other directly. A refund would have to be named between them, so
  // this shows that there is none.
  const question = 'Some goods in the cart are not ordered yet.\nRemove them?'
  expect(vi.mocked(window.confirm).mock.lastCall).toEqual([expect.stringContaining(question)])
})

/**
 * The unit price stays positive here. The negative quantity and subtotal make it a return.
 */
const returned = { ...line(300, 0), item_qty: -1, item_subtotal: -300 }

// $150 in cash was handed over, so it stays, and at a new total of $100 it is stored as cash with
// change that pays 100. Pay on delivery is a promise, and the refund of $150 was still to be paid
// out, so both go when the total changes.
it.each([
  ['cash', '現金支付', {}, { 現金支付找續: '100' }],
  ['no promise to pay on delivery', '貨到支付', {}, {}],
  ['no refund', '現金支付', { 'B-3': returned }, {}],
])('keeps %s after an order was refused and its goods cost less', async (_, method, back, paid) => {
  store.set('show_cart_data', { ...store.get('show_cart_data'), ...back })
  pos.updateAmount()
  payWith(method, '')
  answers = [() => ({ status: 400 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  store.set('show_cart_data', { 'A-1': line(100, 0), ...back })
  pos.updateAmount()
  expect(store.get('pay_array')).toEqual(paid)
})

// The gift belongs to consignor 12, so it is refused together with `A-2`. The refund is only $50,
// as the order for the other $100 was accepted.
it('keeps refused lines, paid as they were, and sends only them again', async () => {
  const gift = { ...line(0, 12), discount_product: 1, item_qty: 2 }
  store.set('show_cart_data', { ...store.get('show_cart_data'), d_9: gift })
  await pay()
  answers = [() => ({ status: 300 }), () => ({ status: 400, msg: '格主未開倉' })]
  await on_gogocheckoutbtn_click()
  expect(vi.mocked(window.alert).mock.calls.join()).toContain('格主未開倉')
  expect(el('refused_reason').textContent).toBe('格主未開倉')
  expect(Object.keys(store.get('show_cart_data'))).toEqual(['A-2', 'd_9'])
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  on_cleancart_click()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('refund $50.00 to the customer')

  // What is left of the cart earns other prices and fewer gifts, and the next customer's goods are scanned.
  store.set('show_cart_data', { 'A-2': line(60, 12), d_9: { ...gift, item_qty: 1 }, 'A-3': line(30, 0) })

  await on_gogocheckoutbtn_click()
  const [, refused, again] = orders()
  // The whole body is compared. The new price of $60 and the smaller gift must not get in, because
  // the customer has paid for the lines as they were first sent.
  expect(String(again)).toBe(String(refused))
  expect(Object.keys(store.get('show_cart_data'))).toEqual(['A-3'])
})

// The replies for the member are queued behind those for the orders. If a late lookup still
// reached the sale, `memberId()` would be 7 and not empty.
it('never adds the last customer’s member to the next sale, however late the network is back', async () => {
  const lost = () => Promise.reject(new TypeError())
  const accepted = () => ({ status: 300 })
  const member = () => ({ status: 300, user_id: 7 })
  answers = [lost, lost, accepted, accepted, member, member]
  await pos.addmyidfn('66000128')
  await pay()
  await on_gogocheckoutbtn_click()
  await saleWork.done()
  expect([orders().length, currentCart(), memberId()]).toEqual([2, {}, ''])
})

// The first order takes the return and its fee of $10. Once it is accepted, the sale forgets both,
// and what is left costs $50. The refused order was sent with a fee of 0, and its retry has to
// repeat that.
it('charges the fee of a return once, though other goods of the sale were refused and are sent again', async () => {
  const back = { ...line(100, 0), item_qty: -1, item_subtotal: -100 }
  store.set('show_cart_data', { 'B-1': back, 'A-2': line(50, 12) })
  changeSale({ returnOf: '9005', otherFee: '10' })
  pos.updateAmount()
  await pay()
  answers = [() => ({ status: 300 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  expect([sale.returnOf, sale.totals?.grand]).toEqual(['0', '50.0'])
  await on_gogocheckoutbtn_click()
  const [accepted, refused, again] = orders()
  expect([accepted, refused].map((order) => order!.get('other_fee'))).toEqual(['10', '0'])
  expect(String(again)).toBe(String(refused))
})

// Only `A-2` is sent again. The return that came in since is a sale of its own, with -20 + 2 =
// -$18 as its total, and must keep the number and the fee that belong to it.
it('keeps a return that began while an order waited to be sent again', async () => {
  await pay()
  answers = [() => ({ status: 300 }), () => ({ status: 0 })]
  await on_gogocheckoutbtn_click()
  const back = { ...line(20, 0), item_qty: -1, item_subtotal: -20 }
  store.set('show_cart_data', { 'A-2': line(50, 12), 'B-9': back })
  changeSale({ returnOf: '9005', otherFee: '2' })
  pos.updateAmount()
  await on_gogocheckoutbtn_click()
  expect([Object.keys(currentCart()), sale.returnOf, sale.totals?.grand]).toEqual([['B-9'], '9005', '-18.0'])
})

// `A-3` is from the same consignor as the refused line. Still, it can't join the retry, as it
// wasn't part of what the customer paid for.
it('sends refused lines again without goods that were added since', async () => {
  await pay()
  answers = [() => ({ status: 300 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  store.set('show_cart_data', { 'A-2': line(50, 12), 'A-3': line(10, 12) })
  pos.updateAmount()
  await on_gogocheckoutbtn_click()
  const [, refused, again] = orders()
  expect(String(again)).toBe(String(refused))
  expect(Object.keys(store.get('show_cart_data'))).toEqual(['A-3'])
})

/**
 * Also used in a test further up. That works because the tests run only after the whole module has
 * been evaluated.
 */
const member = (user_id: string) => ({ user_id, info_name: 'Ann' }) as Member

// The columns are who paid, who is in the sale at the retry, the goods that are left, and the
// lookups that follow. The new member is looked up again only if goods remain and somebody else
// had paid: with no goods left, there is no sale to put them in.
it.each([
  ['the customer who paid', '128', '128', ['A-3'], []],
  ['the next customer', '128', '204', ['A-3'], [['204']]],
  ['a member after a walk-in', '', '204', ['A-3'], [['204']]],
  ['a member without other goods', '', '204', [], []],
])(
  'leaves nothing of a repeated sale to the next one, though %s was added to it meanwhile',
  async (_, buyer, now, left, attached) => {
    // Stubbed so that no lookup takes a reply from the queue, and so that its calls can be
    // counted.
    vi.spyOn(pos, 'addmyidfn').mockResolvedValue()
    if (buyer) changeSale({ member: member(buyer), foundBy: buyer })
    // $10 by card first, then cash for the other $140, so the payment that has to vanish consists
    // of two methods.
    el('payamtinput').value = '10'
    await on_clickpaylist_click(el('card'), new Event('click'))
    await pay()
    answers = [() => Promise.reject(new Error('lost')), () => Promise.reject(new Error('lost'))]
    await on_gogocheckoutbtn_click()
    changeSale({ member: member(now), foundBy: now })
    const added = Object.fromEntries(left.map((key) => [key, line(10, 0)]))
    store.set('show_cart_data', { ...store.get('show_cart_data'), ...added })
    pos.updateAmount()
    await on_gogocheckoutbtn_click()
    expect(Object.keys(store.get('show_cart_data'))).toEqual(left)
    expect([sale.member, store.get('pay_array')]).toEqual([undefined, {}])
    expect(vi.mocked(pos.addmyidfn).mock.calls).toEqual(attached)
  },
)

// The order may have been placed although its answer was lost. If the page dropped these lines in
// the meantime, the retry would differ from the first try, and the same sale could no longer be
// repeated.
it('keeps goods that points paid for, and returned ones, until their order is placed', async () => {
  const points = { ...line(30, 0), item_ptu: 100, pt_use_val: 1 }
  const back = { ...line(20, 0), item_qty: -1, item_subtotal: -20 }
  changeSale({ member: member('128'), foundBy: '128' })
  store.set('show_cart_data', { 'A-1': line(100, 0), 'pt1-2': points, 'B-3': back })
  pos.updateAmount()
  await pay()
  answers = [() => Promise.reject(new Error('lost'))]
  await on_gogocheckoutbtn_click()
  // The page does this when it starts, or when the member is removed.
  pos.remove_return_product(1)
  pos.remove_discount_product(1)
  await on_gogocheckoutbtn_click()
  const [first, again] = orders()
  expect(String(again)).toBe(String(first))
  expect(store.get('show_cart_data')).toEqual({})
})

// An empty amount makes cash pay the whole $150. The $200 is what was handed over, $50 of change
// included, so the text adds a note. Pay on delivery has brought in no money, so no refund is
// named.
it.each([
  ['all', '現金支付', '', 'First refund what the customer has paid: Cash $150.00.\n'],
  ['a part', '現金支付', '30', 'First refund what the customer has paid: Cash $30.00.\n'],
  [
    'more than that',
    '現金支付找續',
    '200',
    'First refund what the customer has paid: Cash with change $200.00 (only what was really paid, less any change).\n',
  ],
  ['nothing yet', '貨到支付', '', ''],
])('clears a refused cart after one question, where the customer has paid %s', async (_, method, received, says) => {
  payWith(method, received)
  answers = [() => ({ status: 400 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  const asked = vi.mocked(window.confirm).mockClear()
  asked.mockReturnValueOnce(false)
  await on_cleancart_click()
  expect(hasGoods(currentCart())).toBe(true)
  await on_cleancart_click()
  const question = `Notice\n\n${says}Do you want to clear the contents of your shopping cart?`
  // Cleared twice, first declined and then accepted, with exactly one question each time.
  expect(asked.mock.calls).toEqual([[question], [question]])
  expect([hasGoods(currentCart()), cartIsPaidInto(), store.get('pay_array')]).toEqual([false, false, {}])
})

it('has credit refunded before the cart is cleared, and then the cash beside it', async () => {
  store.set('voucher_array', { V1: '50.0' })
  pos.updateAmount()
  payWith('現金支付', '30')
  await on_cleancart_click()
  // Credit can't be refunded by hand, so the cart stays without even a question until the voucher
  // is removed.
  expect([vi.mocked(window.confirm).mock.calls.length, hasGoods(currentCart())]).toEqual([0, true])
  pos.remove_voucher_list('V1')
  await answered()
  // The $30 in cash outlasts the refund of the credit, so the card is picked for 150 - 30 = $120.
  payWith('信用卡', '')
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await on_cleancart_click()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain(
    'Cash $30.00 + Credit card $120.00 (only what was really paid',
  )
  await on_cleancart_click()
  expect(hasGoods(currentCart())).toBe(false)
})

// Giving up the order doesn't give back the money that the terminal took. The goods therefore stay
// beside their payment until it is refunded, and only then can the cart be cleared.
it('lets staff give a payment back when its order is never accepted', async () => {
  const payments = { macaupass: { '1-2': '150.00' } }
  store.set('use_macaupass_ecr_payment_array', payments)
  pos.updateAmount()
  answers = [() => Promise.reject(new Error('lost')), () => Promise.reject(new Error('lost'))]
  await on_gogocheckoutbtn_click()
  await on_cleancart_click()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain(
    'If it is not there and you remove them, refund the voucher or terminal payment of $150.00 in the checkout afterwards.',
  )
  expect(store.has('refused_order')).toBe(false)
  expect(vi.mocked(window.alert).mock.lastCall?.join()).toContain('Check the order history first')
  // The payment is shown again. Once it is refunded, the cart can be cleared.
  expect([store.get('use_macaupass_ecr_payment_array'), hasGoods(currentCart())]).toEqual([payments, true])
  // A number that hides the list of the same name in this test. It shows that the next attempt
  // places no further order while the last order's payment is still there.
  const sent = orders().length
  await on_gogocheckoutbtn_click()
  expect([orders().length, vi.mocked(window.alert).mock.lastCall?.join()]).toEqual([
    sent,
    expect.stringContaining('Remove the last order’s payment'),
  ])
  store.remove('use_macaupass_ecr_payment_array')
  await on_cleancart_click()
  expect(hasGoods(currentCart())).toBe(false)
})

// This line would normally go with `remove_discount_product`. As the only goods, it has to stay,
// or $30 would be left without anything that it paid for.
it('keeps the only goods with the money that the terminal took for them', () => {
  store.set('show_cart_data', { 'pt1-2': { ...line(30, 0), pt_use_val: 1 } })
  store.set('use_macaupass_ecr_payment_array', { macaupass: { '1-2': '30.00' } })
  pos.remove_discount_product(1)
  expect(Object.keys(store.get('show_cart_data'))).toEqual(['pt1-2'])
})

// `A-3` has the same consignor as the refused line but is a new sale. The first attempt places
// nothing, and after a method is picked, the order has its own total and another `setrand`, so it
// can't be taken for a repeat.
it('makes another sale of the cart once refused lines have left it', async () => {
  await pay()
  answers = [() => ({ status: 300 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  store.set('show_cart_data', { 'A-3': line(60, 12) })
  pos.updateAmount()
  await on_gogocheckoutbtn_click()
  expect(orders()).toHaveLength(2)
  await pay()
  await on_gogocheckoutbtn_click()
  const [, refused, other] = orders()
  expect(other!.get('checkoutprice')).toBe('60.00')
  expect(other!.get('setrand')).not.toBe(refused!.get('setrand'))
})

// None of the three replies has a status, so the order may or may not exist. The cart stays, and
// the retry is the same down to its `setrand`.
it.each<[string, () => unknown]>([
  ['no answer came', () => Promise.reject(new Error('lost'))],
  ['a gateway answered in place of the service', () => ({ message: 'Endpoint request timed out' })],
  ['an empty list came', () => []],
])('says so when %s, and tries again with the same code', async (_, answer) => {
  store.set('show_cart_data', { 'A-1': line(100, 0) })
  pos.updateAmount()
  await pay()
  answers = [answer]
  await on_gogocheckoutbtn_click()
  expect(vi.mocked(window.alert).mock.calls.join()).toContain('not clear whether the order was placed')
  expect(pos.cleancart).not.toHaveBeenCalled()
  await on_gogocheckoutbtn_click()
  expect(String(orders()[1])).toBe(String(orders()[0]))
})

// The consignors 0, 12 and 30 make three orders, all without an answer. Staff confirm the two with
// goods, and that ends the sale: the gift's order isn't asked about. The change is 200 - 150 =
// $50, without the `A-3` that was scanned later.
it('ends a sale once staff have found all its orders, and leaves what was scanned since to the next customer', async () => {
  // This gift is an order of its own, and belongs to this customer, too.
  store.set('show_cart_data', { ...store.get('show_cart_data'), d_9: { ...line(0, 30), discount_product: 1 } })
  payWith('現金支付找續', '200')
  answers = Array(3).fill(() => Promise.reject(new Error('lost')))
  await on_gogocheckoutbtn_click()
  store.set('show_cart_data', { ...store.get('show_cart_data'), 'A-3': line(30, 0) })
  for (const goods of ['A-2', 'A-1']) await order_is_there({ dataset: { goods } } as unknown as HTMLElement)
  expect([Object.keys(currentCart()), store.get('pay_array'), store.has('refused_order')]).toEqual([['A-3'], {}, false])
  expect([changeDue(), orders().length]).toEqual([{ received: 200, change: 50 }, 3])
})

// In the first round the order was surely refused before, so it can only exist since this try, and
// the date becomes today's. In the second, the try before was lost and may have been placed, so
// the older date has to stay.
it('has staff look for an order since the first try that was not surely refused', async () => {
  await pay()
  answers = [() => ({ status: 300 }), () => ({ status: 400 })]
  await on_gogocheckoutbtn_click()
  const sentOn = '2025-03-07 10:05'
  for (const since of [fullDay(new Date()), sentOn]) {
    store.set('refused_order', { ...store.get('refused_order'), sentOn })
    answers = [() => Promise.reject(new Error('lost'))]
    await on_gogocheckoutbtn_click()
    expect(store.get('refused_order').sentOn).toContain(since)
  }
})

it('ends a sale without a network that is safe, though the device has no room left', async () => {
  // A parked copy with the same sale code. It must be marked as paid once the sale ends, or the
  // same goods could be sold from it again.
  const parked = { cartlist: currentCart(), sale_code: codeOfSale() } as HeldCart
  store.set('savecartlist', [parked])
  await pay()
  const full = leaveRoom(0)
  await on_gogocheckoutbtn_offline_click()
  // Room is given back before the results are read. What counts is that the order is waiting and
  // the cart is empty although the device was full during the checkout.
  full.mockRestore()
  expect([waitingOrders().length, currentCart()]).toEqual([1, {}])
  expect(store.get('savecartlist')).toEqual([{ ...parked, paid: 1 }])
})

it('shows the payment while the order is on its way, whatever is scanned meanwhile, and no lost answer', async () => {
  await pay()
  let shown: unknown
  // Runs as the reply to the first order, so it sees the page while the sale is on its way. The
  // scanned $30 makes the cart worth $180, but the payment has to stay at $150.
  const scanned = () => {
    store.set('show_cart_data', { ...store.get('show_cart_data'), 'A-3': line(30, 0) })
    pos.updateAmount()
    shown = [el('setpayment'), el('refused_reason')].map(({ textContent }) => textContent.trim())
    return { status: 300 }
  }
  answers = [scanned]
  await on_gogocheckoutbtn_click()
  expect(shown).toEqual(['Cash $  150.00', ''])
})

// The order had one piece of `A-1`, and the cart has three when the answer comes, so two are left,
// with 20 of the 31 points. The credit `V1` is spent with the order, while `V2` came in later and
// belongs to the next sale.
it('leaves what came in while the order was on its way to the next sale', async () => {
  store.set('voucher_array', { V1: '150.0' })
  pos.updateAmount()
  const earning = (item_qty: number, points: number) => ({
    ...line(100, 0),
    ...{ item_qty, item_subtotal: 100 * item_qty, item_o_price: 110, item_subototal: 110 * item_qty },
    ...{ item_ptu: 0, item_ptu_total: 0, item_pt: points, item_pt_total: points },
  })
  items.main.set('1', { item_type: '0' } as StockRecord)
  append(document.body, html`<textarea id="edit_arr_date">給陳先生</textarea>`)
  save_arr_date('A-1')
  // The note, the changed price and the other type were made for the piece that was sold. The two
  // that are left go back to the type in the stock record, with no note and no price change.
  const edited = { ...currentCart()['A-1'], stock_id: '1', price_change: 1, itemtype: 1 }
  const meanwhile = () => {
    store.set('voucher_array', { V1: '150.0', V2: '20.0' })
    store.set('show_cart_data', { 'A-1': { ...edited, ...earning(3, 31) }, 'A-2': line(50, 12), 'A-3': line(30, 0) })
    return { status: 300 }
  }
  answers = [meanwhile]
  await on_gogocheckoutbtn_click()
  expect(store.get('voucher_array')).toEqual({ V2: '20.0' })
  expect(store.get('show_cart_data')).toEqual({
    'A-1': { ...earning(2, 20), stock_id: '1', price_change: 0, itemtype: '0', arr_date: '' },
    'A-3': line(30, 0),
  })
})

// The stored date is set back so that it differs from today's. The list of orders then has to
// start from the day the order was sent, not from the day somebody looks.
it.each([
  ['removes its goods', on_cleancart_click],
  ['sells it without a network', () => on_gogocheckoutbtn_offline_click().then(() => viewhistory_offline(0))],
])('has staff look for an order without an answer among those since it was sent once somebody %s', async (_, goOn) => {
  await pay()
  answers = [() => Promise.reject(new Error('lost'))]
  await on_gogocheckoutbtn_click()
  const refused = store.get('refused_order')
  expect(refused.sentOn).toMatch(new RegExp(`^${fullDay(new Date())} \\d\\d:\\d\\d$`))
  store.set('refused_order', { ...refused, sentOn: '2025-03-07' })
  const since = vi.spyOn(pos, 'list_orders_since')
  await goOn()
  expect(since.mock.calls).toEqual([['2025-03-07']])
})
