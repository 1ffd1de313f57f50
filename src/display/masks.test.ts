/*
 * Checks what both masks leave readable, and that masking a second time changes nothing.
 */
import { expect, it } from 'vitest'
import { maskEmail, maskPhone } from './masks.ts'

it.each([
  [maskPhone, '66000128', '****0128'],
  [maskPhone, '128', '****128'],
  [maskPhone, '66000128 (ada)', '****0128'],
  [maskPhone, '', ''],
  [maskEmail, 'someone@member.example', 'som***.example'],
  [maskEmail, 'a@b.test', 'a@b***a@b.test'],
  [maskEmail, '', ''],
])('hides what others in the shop may not read, also if it is hidden already: %o %s', (mask, text, shown) => {
  // The second pass removes the old stars first: ****128 becomes 128 again, where its last four
  // characters would be *128.
  expect([mask(text), mask(mask(text))]).toEqual([shown, shown])
})
