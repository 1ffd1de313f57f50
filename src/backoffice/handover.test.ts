/*
 * Runs the handover dialog on a small page, with a mocked service in place of the real one. Before
 * each test the sheet of drawer 31 is opened and the right cash is typed in, so a click on the
 * handover button would go through unless the test changes something. That click loads the sheet
 * again and compares it with the one staff saw, so many tests swap the service's answers between
 * opening and clicking. What would be handed over collects in `sent`.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el, enter } from '../lib/page/page.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { get_handover, on_handover_btn_click, on_handover_pay_val_change } from './handover.ts'

/**
 * Only a float of 100, so the cash expected is 100 and a count of '100' leaves no difference.
 */
const figures = { prev_shift_amount: '100', cash_list: null, offline_payment_list: null, noncash_list: null }
const loaded = { ok: true, status: 300, ...figures } as Reply
const lost = { status: 0, lost: true } as Reply
let sent: Fields[]
const logout = vi.fn<() => void>()

/** Answers every request for a sheet alike, and each handover with the next answer. */
const serviceAnswers = (sheet: Reply, ...handovers: Reply[]) =>
  vi.spyOn(service, 'post').mockImplementation(async (todo, fields = {}) => {
    // Loading a sheet is not recorded, so `sent` holds handovers alone.
    if (todo === 'get_handover') return sheet
    sent.push(fields)
    // Once the prepared answers are used up, a handover counts as unanswered.
    return handovers.shift() ?? lost
  })

beforeEach(async () => {
  sent = []
  // The mock is shared by the whole file, so its calls must be cleared here.
  logout.mockClear()
  Object.assign(pos, { get_handover, on_handover_pay_val_change })
  put(
    document.body,
    html`<select id="drawer_id"><option>31</option><option>32</option></select>
      <dialog id="hand_over_modal"><input id="handover_pay_val" value="0"><input id="handover_balance_reason">
      <input id="handover_remark"><div id="handover_waiting"></div></dialog><button id="logout_btn"></button>`,
  )
  el('logout_btn').addEventListener('click', logout)
  serviceAnswers(loaded, { ok: true, status: 300 })
  await get_handover()
  // The count goes in after the sheet is loaded, because loading another drawer's sheet empties
  // the fields.
  enter('handover_pay_val', '100')
})

it('hands over what was counted, then asks to sign out', async () => {
  enter('handover_pay_val', '100.')
  // Two taps at once must make one handover. The expected list has one item, so a second one would
  // fail the match.
  await Promise.all([on_handover_btn_click(), on_handover_btn_click()])
  expect(sent).toMatchObject([
    { drawer_id: '31', handover_balance: 0, handover_pay_val: '100', detail_json_cash: '{}' },
  ])
  expect(logout).toHaveBeenCalledOnce()
  // Emptying the form brings back the '0' from the markup.
  expect(el('handover_pay_val').value).toBe('0')
})

it('names what was moved by hand in the language that was chosen since', async () => {
  store.set('clang', '_en')
  const cash_list = [{ order_id: 0, amount: '-30', remark: 'Ice', total_amount: '0' }]
  serviceAnswers({ ...loaded, cash_list } as Reply)
  // Replaces the content of the dialog with the table body that the cash rows are drawn into,
  // which the common page lacks.
  put(el('hand_over_modal'), html`<table><tbody id="handover_cash_rows"></tbody></table>`)
  await get_handover()
  expect(el('handover_cash_rows').textContent).toContain('(expenses) Ice')
})

it.each([
  ['for the goods in the cart', 'voucher_array', { 7: '20' }, '已收款但未確定落單'],
  ['for goods that are parked', 'savecartlist', [{ cartlist: {}, sent: { refused_order: {} } }], '暫存清單中'],
  ["for a member's credit", 'open_charges', { 7: { purpose: 'top_up', state: 'crediting' } }, '提示中的款項'],
] as const)('tells of money that was taken %s and may be in no figures yet', async (_, key, taken, told) => {
  // The setup opened the sheet with nothing to warn of. The notes are worked out at each opening,
  // so the sheet is loaded again after the store changes.
  expect(el('handover_waiting').hidden).toBe(true)
  store.set(key, taken as never)
  await get_handover()
  expect(el('handover_waiting').textContent).toContain(told)
})

// The count stays at 100 in each case. The card payment leaves the expected cash at 100, so the
// handover goes on with the new figures. Cash of 68 raises it to 168, a difference of -68 instead
// of 0. In the last case 0 + 100 is again 100, and only the changed float shows that this is
// another shift.
it.each([
  [
    'a payment by card',
    { offline_payment_list: [{ pay_name: '信用卡', total_amount: '68', status: 0 }] },
    ['{"信用卡":"68"}'],
  ],
  [
    'cash, which is to be counted first',
    { offline_payment_list: [{ pay_name: '現金支付', total_amount: '68', status: 0 }] },
    [],
  ],
  [
    'nothing, for the shift was handed over there',
    { prev_shift_amount: '0', offline_payment_list: [{ pay_name: '現金支付', total_amount: '100', status: 0 }] },
    [],
  ],
])('looks at what another till took since the sheet was opened: %s', async (_, taken, handedOver) => {
  serviceAnswers({ ...loaded, ...taken } as Reply, { ok: true, status: 300 })
  await on_handover_btn_click()
  expect(sent.map(({ detail_json_noncash }) => detail_json_noncash)).toEqual(handedOver)
  expect(window.alert).toHaveBeenCalledTimes(handedOver.length ? 0 : 1)
})

// Float and difference are the same in both sheets here. What gives the other handover away is the
// card row of 68, which was seen before and is now gone.
it('notices that another till has handed over a shift without cash, though each one begins with the same float', async () => {
  const offline_payment_list = [{ pay_name: '信用卡', total_amount: '68', status: 0 }]
  // This sheet has to be loaded before the answers change, since it is the one that counts as
  // seen.
  serviceAnswers({ ...loaded, offline_payment_list } as Reply)
  await get_handover()
  serviceAnswers(loaded, { ok: true, status: 300 })
  await on_handover_btn_click()
  expect(sent).toEqual([])
  expect(window.alert).toHaveBeenCalledOnce()
})

// A reason doesn't make up for an unreadable count. In the last case 99.9 - 100 = -0.1 needs a
// reason, and a blank is trimmed to nothing.
it.each([
  ['nothing was counted', '', ''],
  ['the count is no number', '1o0', 'typo'],
  ['a difference has no reason', '99.9', ' '],
])('sends nothing while %s', async (_, counted, reason) => {
  enter('handover_pay_val', counted)
  enter('handover_balance_reason', reason)
  await on_handover_btn_click()
  expect(sent).toEqual([])
  expect(window.alert).toHaveBeenCalledOnce()
})

it("never hands a drawer over with another one's figures, or with old ones", async () => {
  // Only the choice changes; the open sheet still belongs to drawer 31. The click loads drawer 32,
  // finds that the drawers differ and stops.
  el('drawer_id').value = '32'
  el('handover_remark').value = 'The last note was torn'
  await on_handover_btn_click()
  expect(sent).toEqual([])
  // The sheet now shows drawer 32, whose cash staff haven't counted yet.
  expect([el('handover_pay_val').value, el('handover_remark').value]).toEqual(['0', ''])

  serviceAnswers({ status: 400 } as Reply)
  await get_handover()
  expect(el<HTMLDialogElement>('hand_over_modal').open).toBe(false)
})

it('tells that a handover without an answer may stand, and has the cash counted again before the next one', async () => {
  serviceAnswers({ ...loaded, prev_shift_amount: '100' } as Reply, lost)
  await on_handover_btn_click()
  expect(window.alert).toHaveBeenCalledWith(expect.stringContaining('可能已經交班'))
  // The lost answer has emptied the count, so it is 0 against 100 with no reason given, and this
  // click sends nothing.
  await on_handover_btn_click()
  expect([sent.length, logout.mock.calls.length]).toEqual([1, 0])
})

it('stays open when the first of two answers comes last', async () => {
  // Keeps the resolver of each request, so that the test decides which is answered first.
  const answers: ((reply: Reply) => void)[] = []
  vi.spyOn(service, 'post').mockImplementation(() => new Promise((answer) => answers.push(answer)))
  const both = [get_handover(), get_handover()]
  // The drawer is awaited before the request goes out, so the requests aren't there at once.
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!(loaded)
  await both[1]
  // A failed reply closes the sheet unless it is marked `over`. Without that check, this late one
  // would close what the second answer opened.
  answers[0]!({ status: 0, over: true })
  await both[0]
  expect(el<HTMLDialogElement>('hand_over_modal').open).toBe(true)
})
