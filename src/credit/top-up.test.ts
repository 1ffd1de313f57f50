/*
 * Drives the sale of credit packages, paid in cash or through the payment terminal. Each test
 * starts with a new counter and freshly drawn tiles, from which `choose` picks the package and the
 * method. For the terminal, `onTerminal` replaces `line.send`, collects the requests in `asked`,
 * and lets the test answer through `handleMacauPassData`. The tests then compare the member's
 * credit, which begins at 300, with the notice about an open charge: money that was taken must
 * show up in one of the two.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { voucherPackages } from '../../service/products/offers.ts'
import { complete_charge, forget_charge } from '../charges/open-charges.ts'
import { append, html } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { lost } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { changeSale } from '../sale/sale.ts'
import type { Member } from '../sale/types.ts'
import { resume, wipe } from '../sign-in/unsettled.ts'
import { handleMacauPassData } from '../terminal/command.ts'
import { buildFrame, parseFrame, type Said } from '../terminal/frame.ts'
import { line } from '../terminal/line.ts'
import { complaint, fill, openCounter } from './credit-fixture.ts'
import { on_sale_voucher_list_click, on_voucher_pay_click, perks, show_voucher_list } from './packages.ts'
import { check_voucher_user_qrcode, search_voucher, search_voucher_tel } from './top-up.ts'

let counter: ReturnType<typeof openCounter>

/** Chooses the package of $1000 for $920 and a way to pay. */
function choose(method: string): void {
  const button = document.createElement('button')
  button.className = 'voucher_pay'
  // `chosenMethod` reads the method's name from this attribute, not from the button's text.
  button.setAttribute('datatext', method)
  el('voucher_payment_option').replaceChildren(button)
  on_voucher_pay_click(button)
  // The second tile is the package with `voucher_id` 2. A tile must have been drawn by
  // `show_voucher_list` before, or there is nothing to tap.
  on_sale_voucher_list_click(document.querySelectorAll<HTMLElement>('.sale_voucher_list')[1]!)
}
/** The terminal, in the hands of the test: what it's asked for, and what it says. */
const asked: Said[] = []
const answers = (...items: string[]): void => {
  // An answer repeats the transaction number of the newest request, which is how it is matched to
  // that request. So `answers` can only be called once something has been asked.
  const said = parseFrame(buildFrame(items, asked.at(-1)!.TXNNO!))
  handleMacauPassData(said)
}
const approves = () => answers('STATUS=A', 'CARDTYPE=85', 'INVOICENO=7', 'TOTALAMT=920.0')
const onTerminal = async (answer?: () => void) => {
  line.send = async (frame) => {
    asked.push(parseFrame(frame))
    // The timer lets `send` finish first, so the answer comes as a separate event. Without
    // `answer` the terminal stays silent.
    if (answer) setTimeout(answer)
  }
  choose('澳門通支付平台')
  fill({ voucher_add_qrcode: 'ctoken128' })
  await check_voucher_user_qrcode()
}
const notice = () => !el('open_charge').hidden && el('open_charge_text').textContent

beforeEach(() => {
  counter = openCounter()
  show_voucher_list(voucherPackages)
  // The array is shared by all tests, and `answers` uses its last entry, so requests from an
  // earlier test must not remain.
  asked.length = 0
})

/**
 * An object is valid JSON but no list, so it yields no coupons. The 0 points are still listed, as
 * `perks` asks only whether a number is present.
 */
const plain = { ...voucherPackages[0]!, get_coupon: '{}' }
// In the last case the coupon list mixes text and number. Coupon 1 has the name A in the record
// passed to `perks`; 2 has none there, so it appears as "#2".
it.each([
  ['nothing but the points, none included', plain, ['0 points']],
  ['an empty text for no coupons', { ...plain, get_coupon: '""' }, ['0 points']],
  [
    'the level, both plans and each coupon',
    {
      ...plain,
      member_lv: '1',
      member_lv_json: '{"lv_name":"Gold"}',
      rv_setting: 1,
      pt_setting: 1,
      get_coupon: '["1",2]',
    },
    ['0 points', 'Upgrade to Gold', 'Points plan', 'Rebate plan', 'Free: A', 'Free: #2'],
  ],
])('comes with %s', (_, offer, expected) => {
  const given = Object.values(perks(offer, { 1: 'A' }))
  expect(given.flat().map(([, , en]) => en)).toEqual(expected)
})

it('sells the package and to the member that were chosen when the sale began', async () => {
  choose('現金支付')
  fill({ voucher_add_tel: '66000128' })
  vi.mocked(window.prompt).mockReturnValue('0128')
  // While the first request is under way, another tile is tapped and another phone typed. The
  // request that follows with the code 0128 must still carry package 2 and member 128, which
  // brings the credit from 300 to 1300.
  counter.fates.push((work) => {
    on_sale_voucher_list_click(document.querySelector<HTMLElement>('.sale_voucher_list')!)
    fill({ voucher_add_tel: '66000305' })
    return work()
  })
  await Promise.all([search_voucher_tel(), search_voucher()])
  expect(counter.shop.kept.topUps).toEqual([{ member: '128', voucher_id: '2', voucher_pay: '現金支付' }])
  expect(counter.credit()).toBe(1300)
  expect(pos.print_voucher_receipts).toHaveBeenCalledWith(expect.anything(), 'package')
  expect(store.has('open_charges')).toBe(false)
})

it('keeps the member’s code while staff decline, so that they needn’t ask for it again, and removes it once it is sent', async () => {
  choose('現金支付')
  fill({ voucher_add_qrcode: 'ctoken128' })
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await search_voucher()
  expect([el('voucher_add_qrcode').value, counter.credit()]).toEqual(['ctoken128', 300])
  // This time staff agree and the request goes out. The service refuses it, yet the code must go,
  // since it has been used.
  counter.fates.push(() => ({ status: 400 }))
  await search_voucher()
  expect([el('voucher_add_qrcode').value, counter.credit()]).toEqual(['', 300])
})

it('leaves no notice when the service refuses a recharge that is paid in cash', async () => {
  choose('現金支付')
  fill({ voucher_add_qrcode: 'nobody' })
  await search_voucher()
  expect([complaint('voucher_buy_Modal'), notice()]).toEqual([expect.stringContaining('No member'), false])
})

it('keeps cash in sight for which nobody got credit, since the login ended', async () => {
  choose('現金支付')
  fill({ voucher_add_qrcode: 'ctoken128' })
  // Unlike an ordinary refusal of a cash sale, which leaves no notice, an ended login keeps the
  // charge open: the cash may be in the till while the balance is still 300.
  counter.fates.push(() => ({ status: 100 }))
  await search_voucher()
  expect([notice(), counter.credit()]).toEqual([expect.stringContaining('did not get the $1000.00 voucher'), 300])
})

it('charges nobody whom the service does not know, and gives no credit for a refused payment', async () => {
  choose('澳門通支付平台')
  fill({ voucher_add_qrcode: 'nobody' })
  // The member is checked before the terminal is asked for money, so an unknown code must leave
  // `asked` empty.
  await check_voucher_user_qrcode()
  expect(asked).toEqual([])
  await onTerminal(() => answers('STATUS=R', 'RETCODE=201'))
  expect([complaint('voucher_buy_Modal'), notice(), counter.credit()]).toEqual([
    expect.stringContaining('Not enough money'),
    false,
    300,
  ])
})

it('keeps money without credit in sight through a sign-out, and gives the credit without charging again', async () => {
  // Fates are used up in the order of the requests. The first two succeed, and the third is
  // refused after the terminal has approved, so the money is taken but the credit is still 300.
  counter.fates.push(
    (work) => work(),
    (work) => work(),
    () => ({ status: 400, msg: 'Busy<br>now' }),
  )
  await onTerminal(approves)
  expect(notice()).toContain('Busynow')
  wipe()
  Object.assign(localStorage, { getToken: 'T', my_id: '101' })
  resume('1536')
  await complete_charge()
  expect([notice(), counter.credit(), store.has('open_charges')]).toEqual([false, 1300, false])
  expect(el('vchg_val').textContent).toContain('1,000.00')
  // One request to the terminal in total shows that `complete_charge` used the payment already
  // made, even after the sign-out.
  expect([asked.length, counter.sent.filter(({ todo }) => todo === 'use_macaupass_ecr').length]).toEqual([1, 1])
})

it('gives credit that a coupon has paid for, but not before the rest is paid that the coupon lacks', async () => {
  // Makes an answer in which a coupon of the given worth pays. The package costs 920, so a coupon
  // of 920.00 covers it, while one of 20.00 leaves 900 due and the credit has to wait at 1300.
  const coupon = (worth: string) => () => answers('STATUS=A', 'INVOICENO=7', 'COUPONSCODE=C1', `COUPONSSUMAMT=${worth}`)
  await onTerminal(coupon('920.00'))
  expect([notice(), counter.credit()]).toEqual([false, 1300])
  expect(counter.sent.map(({ cmd_paytype }) => cmd_paytype).filter(Boolean)).toEqual(['simplepay_coupon'])

  await onTerminal(coupon('20.00'))
  expect([notice(), counter.credit()]).toEqual([expect.stringContaining('$900.00 is still due'), 1300])
  await complete_charge()
  expect([notice(), counter.credit()]).toEqual([false, 2300])
})

it('does not claim to know what became of a request without an answer, nor what the member has now', async () => {
  append(document.body, html`<p id="voucher_total_sum">$300.00</p>`)
  changeSale({ member: { user_id: '128', info_name: '陳大文', total_sum: '300.00' } as Member })
  choose('現金支付')
  fill({ voucher_add_qrcode: 'ctoken128' })
  // The balance shown on the page must be emptied too: without an answer, both 300 and 1300 are
  // possible. The notice can only quote what was known before the request.
  counter.fates.push(lost)
  await search_voucher()
  expect(notice()).toMatch(/not clear whether member \S+ got.*陳大文, the sale’s member, had \$300\.00 before/)
  expect(el('voucher_total_sum').textContent).toBe('')
  await forget_charge()
  expect(notice()).toBe(false)
})

it('asks staff what a silent terminal did, and puts the top-up back if it took the money after all', async () => {
  // The clock is replaced before the request, so that the wait for the terminal runs on it. The
  // promise is awaited only after the clock has moved 21 seconds, because with no answer it would
  // not end by itself.
  vi.useFakeTimers()
  const charged = onTerminal()
  await vi.advanceTimersByTimeAsync(21_000)
  await charged
  vi.useRealTimers()
  expect(notice()).toContain('did not answer')
  await forget_charge()
  // The approval arrives after staff have closed the notice. It still carries the number of the
  // last request, so the top-up can be found again and completed.
  approves()
  expect(notice()).toContain('was paid')
  await complete_charge()
  expect([notice(), counter.credit()]).toEqual([false, 1300])
})
