/*
 * Runs the upload of queued offline orders against a mocked `service.post` and checks which
 * requests go out and what state each box is left in. The queue is filled anew for each test with
 * two sales, `one` with boxes 3 and 0 and `two` with box 0, so an undisturbed upload makes three
 * requests. A test scripts the answers through `replies`, which are used up in the order of the
 * requests, and then compares `sent` with what `left()` finds still waiting.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { type Reply, service } from '../lib/service/service.ts'
import { table } from '../lib/store/database.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { order } from './offline-fixture.ts'
import { append, idOf, offlineOrders, restore_offline_orders, sentOf, waitingOrders } from './queue.ts'
import * as upload from './upload.ts'
import { checkout_offline_order, del_offline_order_upload, order_stands } from './upload.ts'

/**
 * `send` goes by the flags `lost`, `over` and `ok`, not by the status numbers. A reply with none
 * of the three is stored as a refusal with its `reason`.
 */
const accepted = { status: 300, ok: true } as const
const lost = { status: 0, lost: true } as const
const refused = { status: 400, refused: true, reason: '沒有此會員' }
const signedOut = { status: 0, over: true }

/**
 * Counted up before each test, so that no two tests share a `store_id`; the first one runs with
 * 101.
 */
let merchant = 100
/** What was sent: the sale's code, and the consignors' boxes from which its goods come. */
let sent: string[]
/** What the service says to the next orders; after that it accepts them. */
let replies: Reply[]
let isThere: boolean

beforeEach(async () => {
  store.set('store_id', String(++merchant))
  store.set('getToken', 'T')
  ;[sent, replies, isThere] = [[], [], true]
  Object.assign(pos, upload, { show_offline_state: vi.fn(), show_upload: vi.fn(), list_orders_since: vi.fn() })
  vi.spyOn(service, 'post').mockImplementation(async (todo, fields = {}) => {
    // Login checks are answered before anything is recorded, so `sent` holds orders alone and no
    // entry of `replies` is spent on them.
    if (todo === 'checktoken') return (isThere ? { status: 200, ok: true } : lost) as never
    sent.push(`${fields.setrand} ${(fields.cart_list as { box_id: string }[]).map(({ box_id }) => box_id)}`)
    return (replies.shift() ?? accepted) as never
  })
  await restore_offline_orders()
  await append(order('one', 3, 0), { sent: {} })
  await append(order('two', 0), { sent: {} })
})
const left = () => waitingOrders().map((order) => [order.setrand, sentOf(order)])
const alerts = () => vi.mocked(window.alert).mock.calls.join()

it('sends a request for each box, in the order of their numbers, and only once', async () => {
  // Neither call is awaited before the other starts. `alone` turns the second away with a toast,
  // and the third call finds nothing to send.
  const [first, second] = [checkout_offline_order(), checkout_offline_order()]
  await Promise.all([first, second])
  await checkout_offline_order()
  expect(sent).toEqual(['one 0', 'one 3', 'two 0'])
  expect(offlineOrders().map(({ offline_status }) => offline_status)).toEqual([1, 1])
  await del_offline_order_upload()
  expect(offlineOrders()).toEqual([])
})

it('gives the discounts of a sale with the first of its boxes alone', async () => {
  const coupons = { 0: { coupon_code: 'GOLD50', coupon_discount_amount: 50 } }
  await append({ ...order('gold', 3, 7), coupon_discount_info_array: coupons }, { sent: {} })
  // Three replies go to `one` and `two`, the fourth to box 3 of `gold`, and the refusal to its box
  // 7. When box 7 is sent again it still has no discounts, because its position is counted before
  // the boxes already sent are filtered out.
  replies = [accepted, accepted, accepted, accepted, refused]
  await checkout_offline_order()
  await checkout_offline_order()
  const given = vi.mocked(service.post).mock.calls.filter(([, fields]) => fields?.setrand === 'gold')
  expect(given.map(([, fields]) => fields!.coupon_discount_info_array)).toEqual([coupons, {}, {}])
})

it('sends again only what was refused, and says why it was', async () => {
  replies = [accepted, refused]
  await checkout_offline_order()
  expect(left()).toEqual([['one', { 0: 'accepted', 3: { refused: '沒有此會員' } }]])
  expect(alerts()).toContain('#2025370 (2025-3-7 9:5:3, $68.00)\n沒有此會員\n服務拒絕')
  await checkout_offline_order()
  expect(sent.slice(3)).toEqual(['one 3'])
})

it('asks before it sends an order again that got no answer, and lets staff say that the order exists', async () => {
  replies = [accepted, accepted, lost]
  await checkout_offline_order()
  expect(left()).toEqual([['two', { 0: 'unanswered' }]])
  // Staff agree to the upload but not to a repetition, so `two` is dropped from the entries and
  // nothing goes out.
  vi.mocked(window.confirm).mockImplementation((text) => !text?.includes('可能已經成立'))
  await checkout_offline_order()
  expect(sent).toHaveLength(3)
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await order_stands('1')
  expect(left()).toHaveLength(1)
  await order_stands('1')
  expect(left()).toEqual([])
})

it('uploads the part of a sale that was never sent, though staff have found the rest in the order history', async () => {
  ;[replies, isThere] = [[lost], false]
  // The login check at the start takes this answer. The check after the lost order gets the usual
  // reply, which `isThere` now makes a lost one, so the upload stops after a single request.
  vi.mocked(service.post).mockResolvedValueOnce({ status: 200, ok: true } as never)
  await checkout_offline_order()
  await order_stands('0', '0')
  const question = vi.mocked(window.confirm).mock.lastCall?.join()
  expect([question?.includes('茶 0 × 1'), question?.includes('茶 3')]).toEqual([true, false])
  isThere = true
  await checkout_offline_order()
  expect([sent, left()]).toEqual([['one 0', 'one 3', 'two 0'], []])
})

it.each([
  [['0'], ['one 0', 'one 3', 'two 0']],
  [
    ['0', '3'],
    ['one 0', 'two 0'],
  ],
])('sends nothing again that is refused after staff have marked it as found (boxes %j)', async (settled, expected) => {
  let answer = (_: Reply) => {}
  replies = [new Promise<Reply>((done) => (answer = done)) as never]
  const upload = checkout_offline_order()
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  // Mark all parts of the sale together: the second comes while the first is still being written.
  await Promise.all(settled.map((box) => order_stands('0', box)))
  // The late refusal must not overwrite `accepted`: `send` notes it only if the box is still to be
  // sent.
  answer(refused)
  await upload
  expect([sent, left()]).toEqual([expected, []])
})

it('sends nothing again that staff have marked as found in another tab during the request', async () => {
  const sales = table<{ sent: object }>('sales.db', 'sales', 'strict')
  // Writes to the table directly, past this tab's queue, while the request is pending. It also
  // takes the place of the mock that records, so `one 0` is missing from `sent`.
  const settleElsewhere = async () => {
    const id = idOf(offlineOrders()[0]!)
    await sales.set(id, { ...(await sales.get(id))!, sent: { 0: 'accepted', 3: 'accepted' } })
    return refused
  }
  vi.mocked(service.post)
    .mockResolvedValueOnce(accepted as never)
    .mockImplementationOnce(settleElsewhere as never)
  await checkout_offline_order()
  expect([sent, left()]).toEqual([['two 0'], []])
})

it.each([
  ['found in the order history', async () => {}],
  ['found there and deleted here', del_offline_order_upload],
])('sends nothing that staff have %s while the upload was running', async (_, afterwards) => {
  await append(order('three', 0), { sent: { 0: 'unanswered' } })
  let answer = (_: Reply) => {}
  replies = [new Promise<Reply>((done) => (answer = done)) as never]
  const upload = checkout_offline_order()
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  // Index 2 is `three`, whose request comes last in the running upload, so `sendAll` has to look
  // at its state again just before sending.
  await order_stands('2')
  await afterwards()
  answer(accepted)
  await upload
  expect([sent, left()]).toEqual([['one 0', 'one 3', 'two 0'], []])
})

it('stops after three orders without an answer, and asks once about all that may exist', async () => {
  for (const code of ['three', 'four', 'five']) await append(order(code, 0), { sent: {} })
  replies = Array(9).fill(lost)
  await checkout_offline_order()
  expect(sent).toEqual(['one 0', 'one 3', 'two 0'])
  replies = []
  vi.mocked(window.confirm).mockClear()
  await checkout_offline_order()
  const questions = vi.mocked(window.confirm).mock.calls.map(String)
  expect(questions).toEqual([
    expect.stringContaining('上傳所有'),
    expect.stringMatching(/#2025370.*#2025371.*可能|可能.*#2025370.*#2025371/s),
  ])
  expect(left()).toEqual([])
})

it('has staff look for an order among those since it was first sent', async () => {
  await append(order('three', 0), { sent: { 0: 'unanswered' }, sentOn: '2025-03-07' })
  replies = [accepted, accepted, accepted, lost]
  await checkout_offline_order()
  // One call comes from the question before the second request, the other from the closing
  // message. Both name the day of the first request, not today.
  expect(vi.mocked(pos.list_orders_since).mock.calls).toEqual([['2025-03-07'], ['2025-03-07']])
})

it('asks about the goods of the box alone whose answer was lost', async () => {
  replies = [accepted, lost]
  await checkout_offline_order()
  await checkout_offline_order()
  const [question] = vi.mocked(window.confirm).mock.calls.findLast(([text]) => text?.includes('可能已經成立'))!
  expect(question).toContain('茶 3 × 1')
  expect(question).not.toContain('茶 0')
})

it.each<[string, Reply, boolean, object]>([
  ['the network goes', lost, false, { 0: 'unanswered' }],
  ['the login is replaced', signedOut, true, {}],
])('stops when %s, and marks only a request without an answer as sent', async (_, reply, there, state) => {
  // After a lost answer the box stays `unanswered`, as the order may exist. With `over`, `send`
  // puts back the earlier state, here none, since the service ignored the request.
  replies = [reply]
  vi.mocked(service.post).mockResolvedValueOnce({ status: 200, ok: true } as never)
  isThere = there
  await checkout_offline_order()
  expect(left()).toEqual([
    ['one', state],
    ['two', {}],
  ])
})

it('still asks about an order without an answer when its second request comes after the login has ended', async () => {
  // The first three replies serve the first upload. In the second, box 0 is sent again and, as the
  // login has ended, gets back the state it had before, so staff are still asked about it.
  replies = [lost, accepted, accepted, signedOut]
  await checkout_offline_order()
  await checkout_offline_order()
  expect(left()).toEqual([['one', { 0: 'unanswered', 3: 'accepted' }]])
})
