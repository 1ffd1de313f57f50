/*
 * Drives paying with a member's credit, from the typed amount and scanned code or phone to the
 * stored payments. Before each test `openCounter` sets up the page and a service that lists its
 * requests in `counter.sent`. A function pushed to `counter.fates` decides how a request is
 * answered, and may call `work` to let the service act as usual. With `lost` the credit is taken
 * but no answer arrives, so many tests go on to settle the open charge through `complete_charge`.
 * Results are read from three places that must agree: the payments in the store, the member's
 * balance, and the notice about an open charge.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { mayPayAgain } from '../charges/charge-notices.ts'
import { cartIsPaidInto, mayBeReturned } from '../charges/ledger.ts'
import { complete_charge } from '../charges/open-charges.ts'
import { cashGiven, payWith } from '../checkout/checkout.ts'
import { orderFields } from '../checkout/order.ts'
import { spendPayments } from '../checkout/submit.ts'
import type { Totals } from '../checkout/totals.ts'
import { append, html } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { lost } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { restore_sale } from '../sale/restore.ts'
import { changeSale, sale } from '../sale/sale.ts'
import type { Member } from '../sale/types.ts'
import { complaint, fill, openCounter, paidOtherwise } from './credit-fixture.ts'
import { doubt_credit, on_call_voucher_pay_click, search_inv_id, use_voucher_tel } from './pay.ts'
import { on_voucher_list_click, return_checkout_voucher } from './undo.ts'

let counter: ReturnType<typeof openCounter>
beforeEach(() => {
  counter = openCounter()
})
const payments = () => store.get('voucher_array')

it.each([
  ['70.1', 'ctoken128', 'Only $70 is left to pay'],
  ['0.04', 'ctoken128', 'Please enter an amount above 0'],
  ['', 'ctoken128', 'Please enter the amount'],
  ['', '', 'Please scan the member’s code'],
])('sends nothing for the amount "%s" and the code "%s"', async (amount, inv_id, reason) => {
  fill({ amount, inv_id })
  await search_inv_id()
  expect(complaint('voucher_payModal')).toContain(reason)
  expect(counter.sent).toEqual([])
})

// Of the $118.55 due, credit can pay 118.5, as the service takes only tenths: 11855 cents less the
// remainder of 5. A typed 50.5 is cut to 50. For 0.5 the cut leaves 0, so the whole 118.5 is
// proposed, just as for an empty field. An amount that covers everything due is no part payment,
// so 118.55 and 200 also lead to 118.5.
it.each([
  ['', '118.5'],
  ['118.55', '118.5'],
  ['50.5', '50'],
  ['0.5', '118.5'],
  ['200', '118.5'],
])('proposes to pay the rest, or whole dollars of it: with "%s" in the checkout, %s', async (received, proposed) => {
  append(document.body, html`<input id="payamtinput">`)
  pos.amount_due = () => 118.55
  fill({ payamtinput: received })
  await on_call_voucher_pay_click(el('amount'), new MouseEvent('click', { detail: 1 }))
  expect(el('amount').value).toBe(proposed)
})

// The first call reads its code and empties the field before the second code is filled in. The
// second call starts while the first is still running, so `alone` must not let it send anything.
// The amount 12.25 is rounded to 12.3 before it is sent, which leaves 287.7 of the 300.
it('takes credit once, however often the code is scanned meanwhile', async () => {
  fill({ amount: '12.25', inv_id: 'ctoken128' })
  const paid = search_inv_id()
  fill({ inv_id: 'ctoken406' })
  await Promise.all([paid, search_inv_id()])
  expect(counter.sent).toHaveLength(1)
  expect([payments(), counter.credit()]).toEqual([{ V1001: '12.3' }, 287.7])
  expect(document.querySelector('#voucher_result')?.textContent).toContain('287.70')

  // The first payment emptied the code field again when it ended, so the code scanned in between
  // is gone and this call stops at the check for a code.
  await search_inv_id()
  expect(counter.sent).toHaveLength(1)
})

it('says that the credit may be gone when no answer comes, and closes the dialog that would take it again', async () => {
  counter.fates.push(lost)
  modal.open('voucher_payModal')
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  expect(el('open_charge').textContent).toContain('not clear whether $50.00 was taken')
  expect(modal.isOpen('voucher_payModal')).toBe(false)
  expect(payments()).toEqual({})
  // Until staff answer the notice, they can't leave the sale. The credit never pays for another sale.
  expect([cartIsPaidInto(), pos.warn_of_taken_money()]).toEqual([true, true])
  expect(vi.mocked(window.alert).mock.lastCall?.join()).toContain('Answer the notice')
  // Without its code the open sale is no longer the one that the charge was saved for. The charge
  // stays in the ledger, so the notice must remain with other words, while the cart is free again.
  store.remove('sale_code')
  pos.show_open_charges()
  expect([cartIsPaidInto(), el('open_charge').textContent]).toEqual([
    false,
    expect.stringContaining('not for the open sale'),
  ])
})

it('counts no payment whose number is missing, until staff have looked it up', async () => {
  // The service takes the credit and says so, but gives no number. `spend` treats that like a lost
  // answer and keeps the charge, because an order needs the number.
  counter.fates.push((work) => ({ ...work(), order_no: undefined }))
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  expect([payments(), el('open_charge').textContent]).toEqual([{}, expect.stringContaining('not clear whether')])
  vi.mocked(window.prompt).mockReturnValue('V1001')
  await complete_charge()
  expect([payments(), counter.credit()]).toEqual([{ V1001: '50.0' }, 250])
})

it('tells which balance the member had, and counts what was taken though nobody knows its number', async () => {
  counter.fates.push(lost)
  // The balance must be in the sale before the request: `creditBefore` reads it first, and
  // `moveCredit` then sets it to 0.00.
  changeSale({ member: { user_id: '128', info_name: '陳大文', total_sum: '300.00' } as Member })
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  expect(el('open_charge').textContent).toContain('陳大文, the sale’s member, had $300.00 before')
  changeSale({ totals: { grand: '70.0', coupon_discount: {} } as Totals })
  // An empty answer means that nobody knows the number, whereas a cancelled prompt would leave the
  // charge open. `count_credit` then files the amount under "?".
  vi.mocked(window.prompt).mockReturnValue('')
  await complete_charge()
  pos.show_payment()
  expect([payments(), store.get('pay_array'), el('open_charge').hidden]).toEqual([
    { '?': '50.0' },
    { 現金購物禮券: '50' },
    true,
  ])
  // The order can't carry "?" as a payment number, so the 50 moves from `voucher_array` to the
  // gift certificates in `pay_array`. `spendPayments` must recognise it there and still clear the
  // stored entry.
  const order = orderFields('abc123')
  expect([order.pay_array, order.voucher_array]).toEqual([{ 購物禮券: '50' }, ''])
  spendPayments(order)
  expect(payments()).toEqual({})
})

// The last number is both the cash received and the change expected. Credit pays the full $70 in
// the end, so cash taken after the request is all change: 70 received, 70 back. A method that was
// only picked beforehand brought in no money, so nothing may be given back, even if a reload
// brings that choice back.
it.each([
  ['the customer has paid in cash meanwhile', { isBefore: false, reloads: false }, 70],
  ['cash was only picked before credit was asked for', { isBefore: true, reloads: false }, 0],
  ['cash was only picked, and the page was loaded anew before the answer', { isBefore: true, reloads: true }, 0],
])('gives back only cash that was taken, once credit has paid: %s', async (_, { isBefore, reloads }, change) => {
  counter.fates.push(lost)
  changeSale({ totals: { grand: '70.0' } as Totals })
  pos.show_payment()
  if (isBefore) payWith('現金支付', '')
  // Kept from before the request, since any reply that isn't a refusal drops the picked method.
  const { payment } = sale
  fill({ amount: '70', inv_id: 'ctoken128' })
  await search_inv_id()
  if (reloads) {
    // The new page finds the payment as it was before credit was asked for.
    changeSale({ payment })
    restore_sale()
  } else expect(await mayPayAgain()).toBe(true)
  if (!isBefore) payWith('現金支付', '')
  vi.mocked(window.prompt).mockReturnValue('V1001')
  await complete_charge()
  pos.show_payment()
  expect([store.get('pay_array'), cashGiven()]).toEqual([{ 現金購物禮券: '70' }, { received: change, change }])
})

// V9 is remembered in `typedCredit` together with its charge, so `doubt_credit` removes the
// payment and opens the notice again. On the second round the number is left empty. Nothing typed
// can be wrong then, so the payment "?" stays and the notice remains closed.
it('asks again about credit whose number was wrong, once an order is refused', async () => {
  counter.fates.push(lost)
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  for (const [number, left] of [
    ['V9', {}],
    ['', { '?': '50.0' }],
  ] as const) {
    vi.mocked(window.prompt).mockReturnValue(number)
    await complete_charge()
    doubt_credit()
    expect([payments(), el('open_charge').hidden]).toEqual([left, !number])
  }
})

it('pays no other sale with credit whose answer comes when its own is over, as it may be in another tab', async () => {
  // The sale ends while the request is under way. The answer is good and has a number, but `spend`
  // compares the charge with the open sale only after the answer, and so leaves it to staff.
  counter.fates.push((work) => {
    store.remove('sale_code')
    return work()
  })
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  expect([payments(), el('open_charge').textContent]).toEqual([{}, expect.stringContaining('not for the open sale')])
})

it.each(paidOtherwise)('gives credit back that was taken for a sale which %s', async (_, end) => {
  counter.fates.push(lost)
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  end()
  // V9 is refused by the service, so the charge is kept with the reason and the balance stays at
  // 250. V1001 is the real number: the 50 goes back, and only then is the charge dropped.
  vi.mocked(window.prompt).mockReturnValueOnce('V9').mockReturnValueOnce('V1001')
  await complete_charge()
  expect([counter.credit(), el('open_charge').textContent]).toEqual([250, expect.stringContaining('No such payment')])
  await complete_charge()
  expect([counter.credit(), payments(), el('open_charge').hidden]).toEqual([300, {}, true])
})

it('lets staff close the notice where credit can only be refunded elsewhere', async () => {
  counter.fates.push(lost)
  fill({ amount: '50', inv_id: 'ctoken128' })
  // Refunds on this screen depend on this button being there. Without it, `count_credit` asks for
  // no number once the sale is over, and sends nothing. It drops the charge as soon as staff
  // confirm that the matter is settled.
  el('return_checkout_voucher').remove()
  await search_inv_id()
  expect(el('complete_charge').textContent).toBe('Taken: count as paid')
  store.remove('sale_code')
  pos.show_open_charges()
  expect([el('open_charge_text'), el('complete_charge')].map((place) => place.textContent)).toEqual([
    expect.stringContaining('This screen cannot refund it.'),
    'Refunded elsewhere',
  ])
  const asked = counter.sent.length
  await complete_charge()
  expect([counter.sent.length, el('open_charge').hidden]).toEqual([asked, true])
})

// The payment that the chip names is V1. Its presence in `givenUp` alone decides between the two
// wordings.
it.each([
  ['it was refunded elsewhere', [], 'Refunded elsewhere'],
  ['nothing is refunded, as its order may stand', ['V1'], 'Remove only, no refund'],
])('says before a payment is removed where credit can’t be refunded here: %s', (_, givenUp, says) => {
  el('return_checkout_voucher').remove()
  changeSale({ givenUp })
  const chip = document.createElement('button')
  chip.dataset.id = 'V1'
  on_voucher_list_click(chip)
  expect(el('drop_voucher').textContent).toBe(says)
})

it('asks for no code if none was sent', async () => {
  // Status 500 leads to a question for the phone code only if the member was named by phone. Here
  // a code was scanned, so it is a plain refusal, whose text is shown without its tags.
  counter.fates.push(() => ({ status: 500, msg: '<b>Out</b> of order' }))
  fill({ amount: '50', inv_id: 'ctoken128' })
  changeSale({ member: { user_id: '128', total_sum: '300.00' } as Member })
  await search_inv_id()
  expect(complaint('voucher_payModal')).toBe('Out of order')
  // No credit was taken, so the stored balance is right.
  expect(store.get('open_sale').member?.total_sum).toBe('300.00')
})

it('wants the code that was sent to the phone, and looks at the sale again before it goes on', async () => {
  fill({ amount: '50', checkout_tel: '66000128' })
  // The first request goes out without a code and is answered with status 500, which brings up
  // this prompt. The wrong code is then sent in a second request, which fails too.
  vi.mocked(window.prompt).mockReturnValueOnce('9999')
  await use_voucher_tel()
  expect(complaint('voucher_payModal')).toContain('授權驗證碼不正確')
  // The phone stays for another try.
  expect(el('checkout_tel').value).toBe('66000128')

  vi.mocked(window.prompt).mockReturnValue('0128')
  // This fate meets the request without a code, so the sum due falls to 30 before staff type the
  // code. The attempt with the code runs the checks again, finds 50 above 30 and sends nothing.
  counter.fates.push((work) => {
    Object.assign(pos, { amount_due: () => 30 })
    return work()
  })
  await use_voucher_tel()
  expect(complaint('voucher_payModal')).toContain('Only $30')

  fill({ amount: '30' })
  await use_voucher_tel()
  expect([payments(), counter.credit()]).toEqual([{ V1001: '30.0' }, 270])
})

it('drops a payment once its credit is back, and keeps it while that is not sure', async () => {
  fill({ amount: '50', inv_id: 'ctoken128' })
  await search_inv_id()
  const chip = document.createElement('button')
  chip.dataset.id = 'V1001'
  // Tapping the chip chooses the payment that `return_checkout_voucher` gives back, so it has to
  // come first.
  on_voucher_list_click(chip)
  counter.fates.push(() => ({ status: 400, msg: 'Try later' }))
  await return_checkout_voucher()
  expect(vi.mocked(window.alert).mock.lastCall).toEqual(['Try later'])
  expect([payments(), mayBeReturned()]).toEqual([{ V1001: '50.0' }, false])

  // After a clear refusal the credit is surely still spent, so staff may try again. After a lost
  // answer it may be back already, so the next try must send nothing until `complete_charge` has
  // settled the question.
  counter.fates.push(lost)
  await return_checkout_voucher()
  expect([payments(), mayBeReturned()]).toEqual([{ V1001: '50.0' }, true])
  const asked = counter.sent.length
  await return_checkout_voucher()
  expect(counter.sent).toHaveLength(asked)
  await complete_charge()
  expect([payments(), mayBeReturned(), counter.credit()]).toEqual([{}, false, 300])
})
