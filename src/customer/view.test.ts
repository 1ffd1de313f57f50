import { expect, it } from 'vitest'
import { parts } from './view.ts'

it.each([
  ['', []],
  ['<li>tea</li>\n<li>cup</li>', ['tea', 'cup']],
  // Some tills may send markup that is no plain list.
  ['<li>set<ul><li>tea</li><li>cup</li></ul></li><li>jar</li>', ['setteacup', 'jar']],
  ['<li>tea<li>cup', ['tea', 'cup']],
  ['<div>return</div><li>tea</li>', ['return', 'tea']],
])('takes the lines of a cart apart: %s', (markup, expected) => {
  expect(parts(markup).map((part) => String(part).replace(/<[^>]*>/g, ''))).toEqual(expected)
})
