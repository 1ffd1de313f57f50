/*
 * Checks the arithmetic of a drawer's handover without a page or service. Plain figures go into
 * `handoverSheet`, whose sums, rows and labelled details are compared, and `balance` is tried with
 * counts as staff might type them.
 */
import { expect, it } from 'vitest'
import { balance, handoverSheet } from './handover-sheet.ts'

/**
 * An entry with `order_id` 0 counts as moved by hand; a test spreads another id over it to make it
 * a sale.
 */
const moved = (amount: string | number, remark: string, pay_name = '') => ({
  ...{ order_id: 0, amount, remark, pay_name },
  total_amount: '180.50',
})

it('adds up what a drawer took, moved and was left with', () => {
  const sheet = handoverSheet({
    prev_shift_amount: '200',
    cash_list: [
      moved('-12.10', 'Ice'),
      moved(-8, 'Ice'),
      moved('50', 'Change'),
      { ...moved('180.50', ''), order_id: '9' },
    ],
    offline_payment_list: [
      { pay_name: '現金支付', total_amount: '100.50', status: 0 },
      { pay_name: '現金支付找續', total_amount: '80', status: 0 },
      { pay_name: '信用卡', total_amount: 99.95, status: '0' },
      { pay_name: '支付寶', total_amount: '70', status: 1 },
    ],
    noncash_list: [moved('12.34', 'Deposit', '信用卡'), { ...moved('99.95', '', '信用卡'), order_id: 10 }],
  })
  // The total is -12.10 - 8 + 50 + 100.50 + 80 = 210.4. The sale of 180.50 in `cash_list` only
  // fills `orders`, or it would count twice.
  expect(sheet.cash).toMatchObject({ total: 210.4, out: -20.1, in: 50, orders: 180.5 })
  expect(sheet.expected).toBe(410.4)
  // Totals round each amount to one decimal first: 99.95 gives 100 and 12.34 gives 12.3. The
  // payment with status 1 is left out.
  expect(sheet.noncash).toMatchObject({ total: 112.3, out: 0, in: 12.3, orders: 100 })
  expect(sheet.noncash.rows.map(({ label, amount }) => [label, amount])).toEqual([
    ['信用卡', 99.95],
    ['信用卡-Deposit', '12.34'],
  ])
  // The two Ice entries share a label, so they merge into the number -20.1. A label used once
  // keeps its amount as it came, here the string '50'.
  expect([sheet.cash, sheet.noncash].map(({ details, details_en }) => [details, details_en])).toEqual([
    [
      { 銷售款: '180.50', '支出: Ice': -20.1, '存入: Change': '50' },
      { 'expenses: Ice': -20.1, 'revenue: Change': '50' },
    ],
    [{ 信用卡: 99.95, '存入: Deposit(信用卡)': '12.34' }, { 'revenue: Deposit(信用卡)': '12.34' }],
  ])
})

it('reads amounts with thousands separators', () => {
  const rent = moved('-1,500.00', 'Rent')
  const { cash, expected } = handoverSheet({ prev_shift_amount: '2,234.50', cash_list: [rent] })
  expect([cash.out, cash.in, expected]).toEqual([-1500, 0, 734.5])
})

it('shows a shift in which nothing happened', () => {
  // Without cash entries nothing sets the sales label, so the details stay empty, while the cash
  // side still gets its order row.
  const { cash, noncash, expected } = handoverSheet({ prev_shift_amount: '0.00', cash_list: null })
  expect([cash.rows, noncash.rows, expected]).toEqual([[{ kind: 'order', label: '', amount: 0 }], [], 0])
  expect(cash.details).toEqual({})
})

// Counts are tidied before they are judged: '.4' becomes 0.4, and 0.4 - 410.4 = -410. A sign or a
// letter gives undefined, not 0, which would mean that the count is right.
it.each([
  ['410.4', 0],
  ['410', -0.4],
  [' 411. ', 0.6],
  ['.4', -410],
  ['.', undefined],
  ['', undefined],
  ['4l0', undefined],
  ['-5', undefined],
])('compares a count of "%s" with what should be there', (counted, difference) => {
  expect(balance(counted, 410.4)).toBe(difference)
})
