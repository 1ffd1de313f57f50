import { beforeEach, expect, it, vi } from 'vitest'
import { voucherPackages } from '../../service/catalogue-offers.ts'
import { el } from '../lib/page.ts'
import { resume, store, wipe } from '../lib/store.ts'
import { pos } from '../pos.ts'
import type { TerminalAnswer } from '../terminal/terminal.ts'
import { complaint, fill, lost, openCounter } from './credit-fixture.ts'
import { complete_top_up, forget_top_up } from './give.ts'
import { on_sale_voucher_list_click, on_voucher_pay_click, perks, show_voucher_list } from './packages.ts'
import { check_voucher_user_qrcode, search_voucher, search_voucher_tel } from './top-up.ts'

let counter: ReturnType<typeof openCounter>
const approved: TerminalAnswer = { approved: true, said: { STATUS: 'A', INVOICENO: '7', TOTALAMT: '920.0' } }

/** Chooses the package of $1000 for $920 and a way to pay. */
function choose(method: string): void {
  const button = document.createElement('button')
  button.className = 'voucher_pay'
  button.setAttribute('datatext', method)
  el('voucher_payment_option').replaceChildren(button)
  on_voucher_pay_click(button)
  on_sale_voucher_list_click(document.querySelectorAll<HTMLElement>('.sale_voucher_list')[1]!)
}
const onTerminal = async (answer: TerminalAnswer | undefined) => {
  vi.mocked(pos.voucher_payment).mockResolvedValue(answer)
  choose('澳門通支付平台')
  fill({ voucher_add_qrcode: 'ctoken128' })
  await check_voucher_user_qrcode()
}
const notice = () => !el('open_top_up').hidden && el('open_top_up_text').textContent

beforeEach(() => {
  counter = openCounter()
  show_voucher_list(voucherPackages)
  vi.mocked(pos.show_payment_result).mockResolvedValue({ ok: true, status: 300 })
})

const plain = { ...voucherPackages[0]!, get_coupon: '{}' }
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
  fill({ voucher_add_tel: '6600 0128' })
  vi.mocked(window.prompt).mockReturnValue('0128')
  counter.fates.push((work) => {
    on_sale_voucher_list_click(document.querySelector<HTMLElement>('.sale_voucher_list')!)
    fill({ voucher_add_tel: '66000305' })
    return work()
  })
  await Promise.all([search_voucher_tel(), search_voucher()])
  expect(counter.shop.kept.topUps).toEqual([{ member: '128', voucher_id: '2', voucher_pay: '現金支付' }])
  expect(counter.credit()).toBe(1300)
  expect(pos.print_voucher_receipts).toHaveBeenCalledWith(expect.anything(), 'package')
  expect(store.has('open_top_ups')).toBe(false)
})

it('leaves nothing open when the service refuses a sale that staff are paid for', async () => {
  choose('現金支付')
  fill({ voucher_add_qrcode: 'nobody' })
  await search_voucher()
  expect([complaint('voucher_buy_Modal'), notice()]).toEqual([expect.stringContaining('No member'), false])
})

it('charges nobody whom the service does not know, and gives no credit for a refused payment', async () => {
  choose('澳門通支付平台')
  fill({ voucher_add_qrcode: 'nobody' })
  await check_voucher_user_qrcode()
  expect(pos.voucher_payment).not.toHaveBeenCalled()
  await onTerminal({ approved: false, said: {}, reason: 'Card expired' })
  expect([complaint('voucher_buy_Modal'), notice(), counter.credit()]).toEqual(['Card expired', false, 300])
})

it('keeps money without credit in sight through a sign-out, and gives the credit without charging again', async () => {
  counter.fates.push(
    (work) => work(),
    () => ({ status: 400, msg: 'Busy<br>now' }),
  )
  await onTerminal(approved)
  expect(notice()).toContain('Busynow')
  wipe()
  Object.assign(localStorage, { getToken: 'T', my_id: '101' })
  resume('1536')
  await complete_top_up()
  expect([notice(), counter.credit(), store.has('open_top_ups')]).toEqual([false, 1300, false])
  expect(pos.voucher_payment).toHaveBeenCalledOnce()
  expect(pos.show_payment_result).toHaveBeenCalledOnce()
})

it('does not claim to know what became of a request without an answer', async () => {
  choose('現金支付')
  fill({ voucher_add_qrcode: 'ctoken128' })
  counter.fates.push(lost)
  await search_voucher()
  expect(notice()).toContain('may or may not have got')
  forget_top_up()
  expect(notice()).toBe(false)
})

it('asks staff what a silent terminal did, and puts the top-up back if it took the money after all', async () => {
  await onTerminal(undefined)
  expect(notice()).toContain('did not answer')
  forget_top_up()
  const late = vi.mocked(pos.voucher_payment).mock.lastCall![2]
  late(approved)
  expect(notice()).toContain('was paid')
  await complete_top_up()
  late(approved)
  expect([notice(), counter.credit()]).toEqual([false, 1300])
})
