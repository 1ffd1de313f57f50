/*
 * Follows single charges from the terminal through the service into the payments of the open sale,
 * with a fake counter and a fake line. `asked` collects the commands that reach the terminal,
 * `counter.sent` the requests to the service, and `counter.fates` decides how the service's next
 * replies turn out. Most tests start with `charge`, let the terminal or staff answer at an awkward
 * moment, and then look at `payments` and `notice`. Time is faked, so a silent terminal costs no
 * real waiting.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { missing, payWith } from '../checkout/checkout.ts'
import type { Totals } from '../checkout/totals.ts'
import { openCounter, paidOtherwise } from '../credit/credit-fixture.ts'
import { inTurn } from '../lib/one-at-a-time.ts'
import { append, html } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { answer_on_device } from '../offline/answers.ts'
import { lost } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { codeOfSale } from '../sale/code.ts'
import { restore_sale } from '../sale/restore.ts'
import { changeSale } from '../sale/sale.ts'
import type { CartLine } from '../sale/types.ts'
import { mayBecome } from '../sale/unplaced.ts'
import { ask, handleMacauPassData, isBusy } from '../terminal/command.ts'
import { buildFrame, parseFrame, type Said } from '../terminal/frame.ts'
import { line } from '../terminal/line.ts'
import { saleRequest, settlementRequest, summaryRequest } from '../terminal/requests.ts'
import { mayPayAgain } from './charge-notices.ts'
import { type Charge, cartIsPaidInto, keep, type Purpose } from './ledger.ts'
import { complete_charge, forget_charge } from './open-charges.ts'
import { moveMoney } from './settle.ts'

let counter: ReturnType<typeof openCounter>
let asked: Said[]
/**
 * Speaks as the terminal: the answer carries the number of the command that it belongs to.
 */
const say = (to: Said, ...items: string[]) => handleMacauPassData(parseFrame(buildFrame(items, to.TXNNO!)))
/**
 * An approval of $50. Its invoice number is the last part of the payment's key, as in `12-7`.
 */
const approval = ['STATUS=A', 'CARDTYPE=85', 'TXNDATE=1', 'TXNTIME=2', 'INVOICENO=7', 'TOTALAMT=50.00']
/**
 * Gives `false` while the notice is hidden, so one comparison covers both its text and its
 * absence.
 */
const notice = () => !el('open_charge').hidden && el('open_charge_text').textContent
const payments = () => store.get('use_macaupass_ecr_payment_array')

/** Charges $50 for the open sale; the terminal says these items, or nothing. */
async function charge(items?: string[], purpose: Purpose = { purpose: 'sale', sale: codeOfSale() }) {
  const money: Charge = { kind: purpose.purpose === 'void' ? 'VOID' : 'macaupass', amount: '50' }
  const moved = moveMoney({ ...money, ...purpose }, saleRequest('macaupass', '50', true), '')
  // Lets the command reach the line first. Before that, `asked` has no number to answer to.
  await vi.advanceTimersByTimeAsync(0)
  const command = asked.at(-1)!
  if (items) say(command, ...items)
  else await vi.advanceTimersByTimeAsync(21_000)
  return { command, answer: await moved }
}

beforeEach(() => {
  counter = openCounter()
  asked = []
  // Takes the command without answering. The tests answer through `say`.
  line.send = async (frame) => void asked.push(parseFrame(frame))
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

it('keeps money in sight whose record got no answer, and books it once it is recorded', async () => {
  // The next reply of the service gets lost, after the terminal has already approved.
  counter.fates.push(lost)
  await charge(approval)
  expect([payments(), notice()]).toEqual([{}, expect.stringContaining('charged $50.00 #7: do not charge again')])
  // No payment is counted yet, so the open charge itself must keep the goods in the cart.
  expect(cartIsPaidInto()).toBe(true)
  // Sends the record again and doesn't ask the terminal for money a second time.
  await complete_charge()
  expect([payments(), notice()]).toEqual([{ macaupass: { '12-7': '50.00' } }, false])
})

it('counts a payment while offline orders or parked carts are still on their way to the service', async () => {
  // This job never ends. If recording a payment waited for the same queue, `charge` wouldn't
  // return.
  inTurn(() => new Promise(() => {}), 'upload')
  await charge(approval)
  expect(payments()).toEqual({ macaupass: { '12-7': '50.00' } })
})

it('lets no customer pay in another way what the terminal has taken already', async () => {
  store.set('show_cart_data', { 'A-1': { item_price: 70, item_qty: 1, itemtype: 0 } as unknown as CartLine })
  counter.fates.push(lost)
  await charge(approval)
  expect(missing()?.markup).toContain('Count the terminal payment first')
  // For an approved payment the second button counts it at once and leaves the record for later.
  // The sale then still wants a method for the rest.
  await forget_charge()
  expect([payments(), missing()?.markup]).toEqual([
    { macaupass: { '12-7': '50.00' } },
    expect.stringContaining('select payment method'),
  ])
})

/** How the sale is paid once it costs something else. */
function costs(grand: string): object {
  store.set('show_cart_data', { 'A-1': { item_price: 50, item_qty: 1, itemtype: 0 } as unknown as CartLine })
  Object.assign(pos, { updateAmount: pos.show_payment })
  changeSale({ totals: { grand } as Totals })
  pos.show_payment()
  return store.get('pay_array')
}

/** What staff do before they take the money in another way. */
const goOn = [
  ['leave the notice', mayPayAgain],
  ['say that nothing was charged', forget_charge],
] as const

it.each(goOn)(
  'has cash picked again for another total once staff %s, and keeps both if the terminal has charged, too',
  async (_, answer) => {
    costs('50.0')
    const { command } = await charge()
    // The terminal has been silent, so staff have to decide before they may take other money.
    await answer()
    payWith('現金支付', '')
    // Cash was picked but not confirmed as received, so a new total clears the choice.
    expect(costs('60.0')).toEqual({})
    payWith('現金支付', '')
    say(command, ...approval)
    await vi.runAllTimersAsync()
    // The cash of 60.0 now stays beside the terminal's 50. At 60.0 just 10 of it is needed, while
    // at 200.0 both count in full and 90 is still lacking.
    await complete_charge()
    // The customer gets the cash back that is too much.
    expect(['60.0', '40.0', '200.0'].map(costs)).toEqual([
      { 澳門通支付平台: '50', 現金支付找續: '10' },
      { 澳門通支付平台: '50', 現金支付: '60.0' },
      { 澳門通支付平台: '50', 現金支付: '60.0' },
    ])
    // Takes back the cash, but not what the terminal has charged. Cash that is picked afterwards
    // is a mere choice again, which the total of 90.0 clears.
    pos.reset_payment()
    expect(costs('100.0')).toEqual({ 澳門通支付平台: '50' })
    payWith('現金支付', '')
    expect(costs('90.0')).toEqual({ 澳門通支付平台: '50' })
  },
)

it.each(goOn)(
  'keeps cash if the terminal has charged after all, though staff %s, and also once that charge is given back',
  async (_, answer) => {
    costs('50.0')
    const { command } = await charge()
    await answer()
    // The customer has handed over 100 for goods of 50.0, so this cash is a fixed amount and not
    // just a picked method.
    payWith('現金支付找續', '100')
    say(command, ...approval)
    await vi.runAllTimersAsync()
    await complete_charge()
    // The terminal's 50 comes first, and 50 of the cash fills the total of 100.0.
    expect(costs('100.0')).toEqual({ 澳門通支付平台: '50', 現金支付找續: '50' })
    // With the terminal's payment gone, the cash has to cover the full 100 again.
    pos.remove_macaupass_ecr('12-7')
    expect(costs('100.0')).toEqual({ 現金支付找續: '100' })
    // Picking another method replaces the cash. The card is merely picked, so the total of 70.0
    // clears it.
    payWith('信用卡', '')
    expect(costs('70.0')).toEqual({})
  },
)

/**
 * A charge as the store holds it while the terminal owes its answer. The sale is left out, so that
 * each test can add its own.
 */
const silent = { id: '1', state: 'asked', kind: 'macaupass', amount: '50', purpose: 'sale' } as const

/** The page is loaded anew while the terminal is asked. */
function loadAnew(): void {
  // The charge must be stored before the sale is restored, as it would be after a real reload.
  keep({ ...silent, sale: codeOfSale() })
  restore_sale()
  costs('50.0')
}

// In these cases the terminal's $50 gets counted by different routes, while cash is merely picked.
// None of the routes may turn that choice into money received.
it.each([
  ['staff charge the terminal after all', async () => void (await charge(approval))],
  [
    'staff charge the terminal after all, which says so late',
    async () => {
      const { command } = await charge()
      say(command, ...approval)
      await vi.runAllTimersAsync()
    },
  ],
  [
    'the terminal charges late, and both fit since more is sold',
    async () => {
      const { command } = await charge()
      await mayPayAgain()
      // The terminal's 50 leaves 70 of the 120.0 to be paid, so the late charge doesn't compete
      // with the cash.
      costs('120.0')
      say(command, ...approval)
      await vi.runAllTimersAsync()
      payWith('現金支付', '')
    },
  ],
  [
    'the page was loaded anew before it answered, and staff see that it has charged',
    async () => {
      loadAnew()
      vi.mocked(window.prompt).mockReturnValue('000007')
      await complete_charge()
    },
  ],
  [
    'the page was loaded anew before it answered, and staff say that nothing was charged, though it was',
    async () => {
      loadAnew()
      await forget_charge()
      // Staff have put the charge aside, yet the answer still finds it by its number.
      say({ TXNNO: silent.id }, ...approval)
      await vi.runAllTimersAsync()
    },
  ],
  [
    'its payment for an earlier sale, which was then paid in cash, is counted for this one',
    async () => {
      keep({
        ...silent,
        sale: 'earlier',
        state: 'recorded',
        said: parseFrame(buildFrame(approval, '1')),
        paidAgain: true,
      })
      // The charge belongs to another sale. `complete_charge` drops the picked method and gives
      // the charge the open sale's code before it is settled.
      await complete_charge()
    },
  ],
])('has cash picked again where %s', async (_, pay) => {
  costs('50.0')
  payWith('現金支付', '')
  await pay()
  // Cash that counts as received would stay when the total changes.
  expect(costs('100.0')).toEqual({ 澳門通支付平台: '50' })
})

it('keeps a part that is to be paid on delivery where the page is loaded anew before the terminal has answered', () => {
  costs('50.0')
  keep({ ...silent, sale: codeOfSale() })
  // An amount of 30 was entered for delivery, which is an agreement with the customer. Restoring
  // the sale must not treat it like a method that was picked for the whole rest.
  payWith('貨到支付', '30')
  restore_sale()
  expect(costs('50.0')).toEqual({ 貨到支付: '30' })
})

it('keeps cash that was taken while the service did not record what the terminal took', async () => {
  costs('50.0')
  counter.fates.push(lost)
  await charge(approval)
  // The terminal's money is already certain here, though not recorded, so cash taken now comes on
  // top of it.
  payWith('現金支付', '')
  restore_sale()
  await complete_charge()
  // Both payments of 50 add up to the new total. Cash that was merely picked would have vanished
  // with the change.
  expect(costs('100.0')).toEqual({ 澳門通支付平台: '50', 現金支付: '50.0' })
})

it('keeps cash as the picked method if the terminal refuses', async () => {
  costs('50.0')
  payWith('現金支付', '')
  await charge(['STATUS=R', 'RETCODE=201'])
  expect(costs('50.0')).toEqual({ 現金支付: '50.0' })
})

it('tells the next customer of no payment that was counted for the last order and never recorded', async () => {
  counter.fates.push(lost)
  await charge(approval)
  // Counts the payment for the sale. The notice stays, since the service still lacks the record.
  await forget_charge()
  expect(notice()).toContain('charged $50.00 #7: do not charge again')
  // Stands for the order being placed: the payments and the sale code go, but the open charge
  // outlives them.
  for (const key of ['use_macaupass_ecr_payment_array', 'sale_code'] as const) store.remove(key)
  pos.show_open_charges()
  expect(notice()).toContain('charged $50.00 #7 (not for the open sale)')
})

it.each(paidOtherwise)('counts nothing for the next customer that was asked for in a sale which %s', async (_, end) => {
  const { command } = await charge()
  expect(notice()).toContain('whether it charged $50.00')
  end()
  pos.show_open_charges()
  expect([notice(), el('complete_charge').textContent]).toEqual([
    expect.stringContaining('charged $50.00 (not for the open sale)'),
    'Charged',
  ])
  // The answer arrives after its sale has ended. It must show up in the notice and not among the
  // payments of whoever comes next.
  say(command, ...approval)
  await vi.runAllTimersAsync()
  expect([payments(), notice()]).toEqual([{}, expect.stringContaining('has not confirmed its record')])
  // This brings the record to the service. The money still belongs to no open sale, so the notice
  // remains without its first button.
  await complete_charge()
  expect([payments(), notice()]).toEqual([{}, expect.stringContaining('not for the open sale')])
  expect(el('complete_charge').hidden).toBe(true)
  // Once the old order is out of the way and there are new goods, staff may count the money for
  // them.
  for (const key of ['refused_order', 'sale_code'] as const) store.remove(key)
  store.set('show_cart_data', { 'A-1': { item_qty: 1 } as unknown as CartLine })
  pos.show_open_charges()
  expect([notice(), el('complete_charge').hidden]).toEqual([
    expect.stringContaining('or count it for this sale'),
    false,
  ])
})

it('lets the next goods be paid after an order was given up whose payment at the terminal is still open', async () => {
  const [sent, next] = [1, 2].map((at) => ({ [`A-${at}`]: { item_price: 70, item_qty: 1 } as unknown as CartLine }))
  store.set('show_cart_data', { ...sent, ...next })
  const { command } = await charge()
  // The order was given up with the goods of A-1, while A-2 stays in the cart for the next sale.
  store.set('refused_order', { reason: '', order: {}, paidBy: '', cart: sent!, notPlaced: true })
  await mayBecome(next!)
  store.set('show_cart_data', next!)
  // The late approval belongs to the order that was given up, so it must neither pay for A-2 nor
  // hold up its payment.
  say(command, ...approval)
  await vi.runAllTimersAsync()
  expect([payments(), notice()]).toEqual([{}, expect.stringContaining('(not for the open sale)')])
  expect(missing()?.markup).toContain('select payment method')
  // The same approval with another invoice number, which makes it a separate payment.
  await charge([...approval.filter((item) => !item.startsWith('INVOICENO')), 'INVOICENO=8'])
  expect(payments()).toEqual({ macaupass: { '12-8': '50.00' } })
})

it('counts a charge only once if staff type its slip before the terminal answers', async () => {
  const { command } = await charge()
  vi.mocked(window.prompt).mockReturnValue('000123')
  await complete_charge()
  say(command, ...approval)
  await vi.runAllTimersAsync()
  // The amount is 50 and not 50.00: it comes from the charge that staff confirmed, so the
  // terminal's later answer has changed nothing.
  expect(Object.values(payments().macaupass!)).toEqual(['50'])
  expect(counter.sent.map(({ todo }) => todo)).toEqual(['use_macaupass_ecr'])
  expect([notice(), store.has('open_charges')]).toEqual([false, false])
})

it('counts a charge once that the terminal confirms while staff type its slip, and loses none that they put aside', async () => {
  changeSale({ totals: { grand: '50.0' } as Totals })
  const { command } = await charge()
  // The terminal answers while the question is open. The typed number is then outdated and
  // dropped, which the amount of 50.00 shows.
  vi.mocked(window.prompt).mockImplementationOnce(() => {
    say(command, ...approval)
    return '000007'
  })
  await complete_charge()
  await vi.runAllTimersAsync()
  expect(payments()).toEqual({ macaupass: { '12-7': '50.00' } })
  expect(counter.sent.map(({ todo }) => todo)).toEqual(['use_macaupass_ecr'])

  const { command: earlier } = await charge()
  // Without its sale code the second charge isn't for the open sale, so a late approval can't be
  // counted there.
  store.remove('sale_code')
  vi.mocked(window.confirm).mockImplementationOnce(() => {
    say(earlier, ...approval)
    return true
  })
  // Staff say that it is dealt with, but its state has changed in the meantime. The charge
  // therefore stays open instead of being dropped.
  await forget_charge()
  await vi.runAllTimersAsync()
  expect(notice()).toContain('has not confirmed its record')
})

it('tells of each payment that nobody asked for, though the terminal gives all answers one number', () => {
  const other = approval.map((item) => item.replace('NO=7', 'NO=8'))
  // The three answers share a command number. Two differ in their invoice and the third repeats
  // the first, so two charges are open.
  for (const items of [approval, other, approval]) say({ TXNNO: '1' }, ...items)
  expect(el('open_charge_count').textContent).toBe('× 2')
})

it('asks for no refund of a payment that the terminal confirms again before the service has recorded it', async () => {
  counter.fates.push(lost)
  const { command } = await charge(approval)
  // The same answer again, while the first is stored but not yet recorded. It must not pass for a
  // second charge.
  say(command, ...approval)
  await complete_charge()
  expect([payments(), notice()]).toEqual([{ macaupass: { '12-7': '50.00' } }, false])
})

it('takes no money again that the terminal confirms while staff are asked about it', async () => {
  changeSale({ totals: { grand: '50.0' } as Totals })
  const { command } = await charge()
  vi.mocked(window.confirm).mockImplementationOnce(() => {
    say(command, ...approval)
    return true
  })
  // Staff agree to take money again, but the approval has come during the question, so their
  // answer no longer holds.
  expect(await mayPayAgain()).toBe(false)
  await vi.runAllTimersAsync()
  expect([payments(), notice(), store.has('open_charges')]).toEqual([{ macaupass: { '12-7': '50.00' } }, false, false])
})

it.each<[string, string[], readonly string[], Purpose]>([
  ['a balance', ['CMD=BALANCE'], ['STATUS=A', 'BALANCE1=50.00'], { purpose: 'sale', sale: codeOfSale() }],
  ['a settlement', ['CMD=GETTOTAL'], ['STATUS=A', 'MSNUM=0001'], { purpose: 'void', payment: '12-7' }],
])('never takes %s that comes late for an answer about money', async (_, request, says, purpose) => {
  // The first request gets no answer in time. Its late answer then falls into the wait for the
  // next command, which is about money.
  const silent = ask(request)
  await vi.advanceTimersByTimeAsync(21_000)
  await silent
  const earlier = asked.at(-1)!
  store.set('use_macaupass_ecr_payment_array', { simplepay: { '12-7': '50.00' } })
  const charged = charge(undefined, purpose)
  // The answer says `STATUS=A` but bears the earlier command's number. Going by the status alone
  // would count $50 or void the payment `12-7`.
  say(earlier, ...says)
  await vi.advanceTimersByTimeAsync(21_000)
  expect((await charged).answer.outcome).toBe('silent')
  expect(payments()).toEqual({ simplepay: { '12-7': '50.00' } })
})

it('records a reload only once if staff type its slip before the terminal answers', async () => {
  const { command } = await charge(undefined, { purpose: 'reload' })
  vi.mocked(window.prompt).mockReturnValue('000007')
  await complete_charge()
  say(command, ...approval)
  await vi.runAllTimersAsync()
  // One record, as a reload paid in cash. The terminal's later approval adds no second one.
  expect(counter.sent).toMatchObject([{ todo: 'use_macaupass_ecr', macaupass_ecr_reload_type: '1' }])
  expect(JSON.parse(String(counter.sent[0]!.return_data))).toMatchObject({ INVOICENO: '000007', TOTALAMT: '50' })
  expect([notice(), store.has('open_charges')]).toEqual([false, false])
})

it('counts what is paid by card without a network, and has it recorded once the service is back', async () => {
  append(document.body, html`<input id="offline_mode" value="1">`)
  answer_on_device()
  await charge(approval)
  await charge(approval.map((item) => item.replace('NO=7', 'NO=8')))
  // Without a network both payments count for the sale, and nothing has been sent or shown to
  // staff.
  expect([payments(), notice(), counter.sent]).toEqual([{ macaupass: { '12-7': '50.00', '12-8': '50.00' } }, false, []])
  el('offline_mode').value = '0'
  // Sends what was put off, in the order in which the payments were made.
  await pos.record_charges()
  expect(counter.sent.map(({ return_data }) => JSON.parse(String(return_data)).INVOICENO)).toEqual(['7', '8'])
  expect([notice(), store.has('open_charges')]).toEqual([false, false])
})

it('sees to each of several answers that come late together', async () => {
  const asked = [await charge(undefined, { purpose: 'reload' }), await charge(undefined, { purpose: 'reload' })]
  // Both answers name the same invoice, but belong to different commands. Each must get its own
  // record.
  for (const { command } of asked) say(command, ...approval)
  await vi.runAllTimersAsync()
  expect(counter.sent.map(({ todo }) => todo)).toEqual(['use_macaupass_ecr', 'use_macaupass_ecr'])
  expect([notice(), store.has('open_charges')]).toEqual([false, false])
})

it.each([[[]], [['COUPONSNAME=']]])(
  'looks each coupon up until the service knows it, and then no more, whatever the terminal says: %s',
  async (name) => {
    // The first lookup is refused, the second works, and the first record gets lost. Later
    // requests succeed.
    counter.fates.push(
      () => ({ status: 400, msg: 'Busy' }),
      (work) => work(),
      lost,
    )
    await charge(['STATUS=A', 'COUPONSSUMAMT=20.00', ...name])
    expect(notice()).toContain('charged $20.00')
    await complete_charge()
    await complete_charge()
    // The terminal gave a coupon value of 20.00 and no total, so that value counts and not the 50
    // that was asked for.
    expect(Object.values(payments().simplepay_coupon!)).toEqual(['20.00'])
    const [look, record] = ['update_COUPONSNAME', 'use_macaupass_ecr']
    // The second `complete_charge` goes straight to the record, because the finished lookup is
    // remembered with the charge.
    expect(counter.sent.map(({ todo }) => todo)).toEqual([look, look, record, record])
  },
)

it('takes a voided payment out of the sale, and keeps the void until it is recorded', async () => {
  store.set('use_macaupass_ecr_payment_array', { simplepay: { '12-7': '50.00' } })
  counter.fates.push(lost)
  await charge(approval, { purpose: 'void', payment: '12-7' })
  // The terminal has cancelled the payment, so it leaves the sale at once, even though the service
  // hasn't confirmed the void.
  expect([payments(), notice()]).toEqual([{}, expect.stringContaining('Payment #7 ($50.00) is voided')])
  await charge(approval, { purpose: 'void', payment: '12-7' })
  // The second void of the same payment never reaches the terminal while the first one is waiting
  // for its record.
  expect(asked).toHaveLength(1)
})

it('believes a refusal whatever else the answer says, but asks staff where the terminal does not know itself', async () => {
  // `NOTE_STATUS=A` contains the text of an approval, but is another field and must not outweigh
  // `STATUS=R`.
  const { answer } = await charge(['STATUS=R', 'RETCODE=104', 'NOTE_STATUS=A'])
  expect([answer.outcome, notice()]).toEqual(['refused', false])
  await charge(['STATUS=R', 'RETCODE=501'])
  expect(notice()).toContain('whether it charged $50.00')
})

it('forgets what never reached the terminal', async () => {
  line.send = async () => {
    throw new Error('gone')
  }
  const moved = moveMoney(
    { kind: 'macaupass', amount: '50', purpose: 'sale', sale: 'a' },
    saleRequest('macaupass', '50', true),
    '',
  )
  // Sending failed, so the terminal can't have charged. The charge goes away without a question to
  // staff.
  expect([(await moved).outcome, notice()]).toEqual(['unsent', false])
})

it('logs on again when the terminal wants it, and leaves a slow log-on its time', async () => {
  // This refusal makes the till send a log-on by itself, which is then the last command on the
  // line.
  await charge(['STATUS=R', 'RETCODE=305'])
  expect(asked.at(-1)!.CMD).toBe('LOGON')
  const close = vi.fn(async () => {})
  line.link = { close } as never
  await pos.check_macaupass_login()
  // The log-on is still waiting for its answer. Closing the connection now would cut it off.
  expect([isBusy(), close.mock.calls.length]).toEqual([true, 0])
  await vi.advanceTimersByTimeAsync(21_000)
  // The log-on has run out of time without an answer, so this check may close the connection.
  await pos.check_macaupass_login()
  expect(close).toHaveBeenCalledOnce()
})

it('never takes a summary for the answer to an older settlement', async () => {
  const late = vi.fn()
  Object.assign(pos, { hear_late_settlement: late })
  const totals = ['STATUS=A', 'MSNUM=0001', 'MSAMT=50.00']
  // Sends a request and, if a number is given, answers under that number instead of the command's
  // own.
  const inquire = async (request: string[], number?: string) => {
    const answer = ask(request)
    await vi.advanceTimersByTimeAsync(0)
    // This terminal numbers its answers itself.
    if (number) say({ TXNNO: number }, ...totals)
    await vi.advanceTimersByTimeAsync(21_000)
    return (await answer).outcome
  }
  // This settlement stays unanswered, so a later answer with an unfamiliar number could be
  // mistaken for its own.
  expect(await inquire(settlementRequest)).toBe('silent')
  expect(await inquire(settlementRequest, '1')).toBe('approved')
  expect(await inquire(summaryRequest, '2')).toBe('approved')
  // Both answers went to the requests that were waiting, and none was passed on as a late
  // settlement.
  expect(late).not.toHaveBeenCalled()
})
