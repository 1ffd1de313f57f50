/*
 * Checks rounding on plain numbers first, then the markup of prices by its text. Halves go away
 * from zero because the sign is set aside: -0.25 becomes 2.5 tenths, then 3, then -0.3. '1,5' has
 * no valid thousands group and counts as 0.
 */
import { expect, it } from 'vitest'
import { amount, amount_round, cents, now_currency_price, plainAmount } from './money.ts'

it.each([
  [0.15, 0.2],
  [0.25, 0.3],
  [0.149, 0.1],
  [-0.25, -0.3],
  [8.35, 8.4],
  [10.15, 10.2],
  [30.299999999999997, 30.3],
  ['12.34', 12.3],
  ['none', 0],
  ['1,234.56', 1234.6],
  ['1,5', 0],
])('%s rounds to %s', (value, expected) => expect(amount_round(value)).toBe(expected))

it('counts in cents without the noise of doubles', () => {
  expect(amount(cents(33.3) - cents(3.3))).toBe(30)
  // In doubles 1.005 * 100 is 100.49999999999999; cutting it to 14 digits gives 100.5, which
  // rounds to 101.
  expect(cents('1.005')).toBe(101)
})

it.each([
  [1234.5, '$  1,234.50'],
  [-1234567.891, '$  -1,234,567.89'],
  ['', '$  0.00'],
  ['1,234.50', '$  1,234.50'],
  [Number.NaN, '$  0.00'],
])('%s shows as %s', (price, expected) => {
  // Two spaces follow the "$": one inside the sign's element, one after it.
  expect(now_currency_price(price).markup.replace(/<[^>]+>/g, '')).toBe(expected)
})

it.each([
  ['1234567.5', '1|234|567.50'],
  [-1234, '-1|234.00'],
  [999.999, '1|000.00'],
  [0, '0.00'],
])('sets the thousands of %s apart, and leaves a plain number', (price, expected) => {
  const parts = [...plainAmount(price).markup.matchAll(/<span[^>]*>([^<]+)/g)].map(([, digits]) => digits)
  expect(parts.join('|')).toBe(expected)
})
