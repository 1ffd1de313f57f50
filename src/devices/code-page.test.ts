/*
 * Checks `encode` against known bytes, and against the browser's own decoder.
 */
import { expect, it } from 'vitest'
import { type CodePage, encode } from './code-page.ts'

const hex = (bytes: Uint8Array) => [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join(' ')

// The escape character and `@` stay single bytes, and the emoji, which code page 950 lacks,
// becomes `3f`, a question mark.
it.each<[CodePage, string, string]>([
  [950, '\x1b@一A茶', '1b 40 a4 40 41 af f9'],
  [950, '￥│═€🍵', 'a2 44 a2 78 a2 a4 a3 e1 3f'],
  [936, '茶叶莊', 'b2 e8 d2 b6 c7 66'],
])('writes in code page %i: %j', (page, text, bytes) => {
  expect(hex(encode(text, page))).toBe(bytes)
})

it.each<[CodePage, string]>([
  [950, 'big5'],
  [936, 'gbk'],
])('page %i reads back as it was written', (page, label) => {
  const text = '雨前茶莊 收據：「總計」 MOP 1,280.00，謝謝！'
  expect(new TextDecoder(label).decode(encode(text, page))).toBe(text)
})
