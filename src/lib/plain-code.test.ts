import { expect, it } from 'vitest'
import { readPhone } from './plain-code.ts'

it.each([
  ['+853 6600 0128', '66000128', '853'],
  ['85366000128', '66000128', '853'],
  ['6600-0128', '66000128', undefined],
  // As phone books copy it, between signs that nobody sees.
  ['\u202a(852) 6123‑4567\u202c', '61234567', '852'],
  ['+86 138 0000 1234', '13800001234', '86'],
  // A card, a barcode of the same length, and a phone that is still being typed.
  ['8536600012800', '8536600012800', undefined],
  ['8690000101014', '8690000101014', undefined],
  ['+8536600', '+8536600', undefined],
  ['a-chan@shop.test', 'a-chan@shop.test', undefined],
])('reads “%s” as the phone %s with the area code %s', (text, phone, area) => {
  expect(readPhone(text)).toEqual({ phone, area })
})
