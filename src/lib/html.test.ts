/*
 * Compares composed markup as plain strings. Values are escaped and nested `Html` passes through
 * as it is; 0 is printed, although null and booleans leave nothing. In `lines`, `<br>` breaks the
 * line while `<i>` becomes text.
 */
import { describe, expect, it } from 'vitest'
import { html, lines } from './html.ts'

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
