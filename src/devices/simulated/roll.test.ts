/*
 * Checks how `read` splits a text with commands into lines, cuts and drawer kicks, in both printer
 * languages.
 */
import { expect, it } from 'vitest'
import { type Part, read } from './roll.ts'

/**
 * Spells a span as the first letter of its alignment, its marks and its text: 'c↕* $1' is centred,
 * tall and bold.
 */
const spell = (part: Part) =>
  typeof part === 'string'
    ? part
    : part.map(({ text, look }) => `${look.align[0]}${look.tall ? '↕' : ''}${look.bold ? '*' : ''} ${text}`).join('|')

it.each<['star' | 'escPos', string, string[]]>([
  [
    'escPos',
    '\x1b@\x1ba\x01\x1d!\x01茶莊\x1d!\x00 A\nB\x1bd\x03\x1dVB\x1eC',
    ['c↕ 茶莊|c  A', 'c B', '', 'cut', 'c C'],
  ],
  [
    'star',
    '\x1bi\x01\x00\x1b\x1da\x01\x1bF\x1b5Receipt\n\x07\x1bE$1\x1bd\x03',
    ['c↕ Receipt', 'drawer', 'c↕* $1', 'cut'],
  ],
  ['escPos', 'A\x1blB', ['l A␛lB']],
])('reads %s as a printer does: %j', (language, text, parts) => {
  expect(read(text, language).map(spell)).toEqual(parts)
})
