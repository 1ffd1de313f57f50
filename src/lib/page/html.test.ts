/*
 * Checks the exact markup that `html` and `lines` compose, and then that `putList` brings a list
 * to its new entries without redrawing those that stay.
 */
import { describe, expect, it } from 'vitest'
import { html, lines, putList } from './html.ts'

describe('html', () => {
  it.each([
    [
      'escapes texts',
      html`<b title="${'"a" & <b>'}">${"it's"}</b>`,
      '<b title="&quot;a&quot; &amp; &lt;b&gt;">it&#39;s</b>',
    ],
    [
      'keeps nested markup and joins lists',
      html`<ul>${['a', 'b'].map((x) => html`<li>${x}</li>`)}</ul>`,
      '<ul><li>a</li><li>b</li></ul>',
    ],
    ['leaves nothing for null and conditions', html`${null}${undefined}${false}${true}${0}`, '0'],
    ['breaks lines, and nothing else, in texts', lines('a\nb<br>c<i>'), 'a<br>b<br>c&lt;i&gt;'],
  ])('%s', (_, markup, expected) => expect(markup.markup).toBe(expected))
})

// The third text names the entries left alone: from "a b" to "a a b", the first "a" matches from
// the start and "b" from the end, so only the middle one is new.
it.each([
  ['a b c', 'a B c', 'ac'],
  ['a b c', 'a c', 'ac'],
  ['a b', 'a a b', 'ab'],
  ['a b c d', 'x c d', 'cd'],
  ['a b c', '', ''],
  ['', 'a b', ''],
])('turns the list %j into %j and leaves alone what stays', (before, after, stays) => {
  const list = document.createElement('ul')
  const entries = (text: string) => text.split(' ').flatMap((entry) => (entry ? html`<li>${entry}</li>` : []))
  putList(list, entries(before))
  const old = new Map([...list.children].map(({ firstChild, textContent }) => [firstChild, textContent]))
  putList(list, entries(after))
  expect([...list.children].map(({ textContent }) => textContent).join(' ')).toBe(after)
  // An entry can be redrawn inside its old text node, as "b" to "B", so the node must also still
  // hold its old text.
  const kept = [...list.children].filter(({ firstChild, textContent }) => old.get(firstChild) === textContent)
  expect(kept.map(({ textContent }) => textContent).join('')).toBe(stays)
})
