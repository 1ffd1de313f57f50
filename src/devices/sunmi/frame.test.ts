import { expect, it } from 'vitest'
import { cleanForSunmi, shortenDashes, sunmiFrame } from './frame.ts'

it('frames a receipt: centred, in Big5, cut at the end', () => {
  expect(sunmiFrame('茶')).toBe('\x1b@\x1ba\x01\x1c&\x1cC\x01茶\x1dV\x00')
})

it('drops the commands that this printer would print as letters, and only those', () => {
  expect(cleanForSunmi('\x1bl\x02a\x1bF\x1bl\x00b\x1bl\x01c\x1bF')).toBe('ab\x1bl\x01c')
})

it.each([
  [19, 19],
  [20, 10],
  [21, 10],
  [25, 12],
  [48, 24],
])('a line of %i dashes prints as %i', (dashes, printed) => {
  const line = '－-'.repeat(24).slice(0, dashes)
  expect(shortenDashes(`a${line}b`)).toBe(`a${line.slice(0, printed)}b`)
})
