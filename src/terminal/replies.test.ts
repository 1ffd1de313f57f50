/*
 * Checks how the terminal's answers are read, booked and worded for staff, along with the steps of
 * a reload amount. The cases pass plain values in and compare what comes back. Only those that
 * expect Chinese text set the store first, because it decides the language.
 */
import { expect, it } from 'vitest'
import { store } from '../lib/store/store.ts'
import { errorLines } from './error-texts.ts'
import { bookPayment, dropPayment, invoiceOf, kindOf, paymentCode, sumPayments } from './replies.ts'
import { balanceLines, paymentLines } from './results.ts'
import { stepReload } from './services.ts'
import { summaryLines } from './summary.ts'

const inChinese = () => store.set('getToken', 'T')

// Booking `1-2` twice overwrites the same key, so it counts once. Added as plain numbers, 10.1 and
// 20.2 give 30.299999999999997, which `toBe(30.3)` would refuse.
it('books each payment once, sums in whole cents, and drops a kind with its last payment', () => {
  let payments = bookPayment({}, 'macaupass', '1-1', '10.1')
  payments = bookPayment(payments, 'simplepay', '1-2', '20.2')
  payments = bookPayment(payments, 'simplepay', '1-2', '20.2')
  expect(sumPayments(payments)).toBe(30.3)
  expect(dropPayment(payments, '1-1')).toEqual({ simplepay: { '1-2': '20.2' } })
})

it('finds the invoice number behind a date with hyphens', () => {
  const code = paymentCode({ TXNDATE: '2026-12-23', TXNTIME: '12:00', INVOICENO: '000123' })
  expect([code, invoiceOf(code)]).toEqual(['2026-12-2312:00-000123', '000123'])
})

// An empty `CARDTYPE` still marks a card, while the text `null` counts as absent and lets
// `PAY_MODE` decide.
it.each([
  [{ CARDTYPE: '', PAY_MODE: 'mpay' }, 'macaupass'],
  [{ CARDTYPE: 'null', PAY_MODE: 'mpay' }, 'simplepay'],
  [{ COUPONSSUMAMT: '5' }, 'simplepay_coupon'],
  [{ TOTALAMT: '5' }, undefined],
])('%j was paid with %s', (said, kind) => {
  expect(kindOf(said as never)).toBe(kind)
})

// 2980 stays because 3030 would pass 3000, and 60 stays because 10 is under 50. Stepping down from
// 3100 works, but 3050 still hides “+”.
it.each([
  ['950', 50, '1000', false, true],
  ['2980', 50, '2980', false, true],
  ['3100', -50, '3050', false, true],
  ['60', -50, '60', true, false],
  ['100', -50, '50', true, false],
] as const)('a reload of %s, %i: %s', (typed, by, amount, up, down) => {
  expect(stepReload(typed, by)).toEqual({ amount, up, down })
})

it('says what the terminal did, without the rows in which it did nothing', () => {
  inChinese()
  const summary = summaryLines({ MSNUM: '0003', MSAMT: '50.00', CSNUM: '0', CANUM: '1', CSCHAR: '2' })
  expect(summary.split('------\n')[1]!.split('\n')).toEqual([
    '銀聯閃付卡->售卡數量: 1',
    '銀聯閃付卡->售卡總額: ',
    '銀聯閃付卡->售卡按金總額: ',
    '銀聯閃付卡->卡售卡手續費總額: 2',
    '澳門通卡->消費次數: 0003',
    '澳門通卡->消費總額: 50.00',
  ])
  expect(balanceLines({ PAN: '8', CARDTYPE: '80', PURSETYPE1: 'MOP', BALANCE1: '9' })).toBe(
    '澳門通卡號: 8\n卡片類型: M1 CARD\n卡內餘額: MOP 9',
  )
  expect(paymentLines({ PAY_MODE: 'new', TOTALAMT: '5' })).toContain('支付方式: new')
})

// 530 has a heading of its own and 9999 has none, yet both end in the same general advice.
it.each([
  ['203', '用戶未放置卡!\n203: 請提示重新拍卡'],
  ['1388', '澳門通系統錯誤！\n1388 澳門通系統錯誤,請聯繫澳門通'],
  ['530', '掃碼支付失敗！\n530 請查看終端機顯示的原因，然後重試'],
  ['9999', '終端機拒絕了這項操作！\n9999 請查看終端機顯示的原因，然後重試'],
])('explains the return code %s', (code, text) => {
  inChinese()
  expect(errorLines(code)).toBe(text)
})
