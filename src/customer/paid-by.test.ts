import { expect, it } from 'vitest'
import { paidBy } from './paid-by.ts'

it.each([
  ['現金支付找續[$500] > 找續[$1344.0]', '現金支付 Cash $ 500.00 找續 Change $ 1,344.00'],
  ['中銀分期[$50.5]+A+B[$-10.0]+', '中銀分期 $ 50.50 A+B $ -10.00'],
  // Older sales screens tell the payment in this way.
  ['現金支付[全數]', '現金支付[全數]'],
])('tells customers how they pay: %s', (record, expected) => {
  const text = String(paidBy(record)).replace(/<[^>]*>/g, '')
  expect(text.replace(/\s+/g, ' ').trim()).toBe(expected)
})
