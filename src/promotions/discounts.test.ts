import { expect, it } from 'vitest'
import { typedAmount } from './discounts.ts'

it.each([
  ['12.34', 12.3],
  ['150', 100],
  ['-5', 0],
  ['', undefined],
  ['10%', undefined],
])('a percentage typed as "%s" is %s', (text, percent) => {
  expect(typedAmount(text, 100)).toBe(percent)
})
