/*
 * Checks `compose` on small pieces of markup, each next to the exact page that it has to give,
 * down to the order of attributes.
 */
import { expect, it } from 'vitest'
import { compose } from './fragments.ts'

// The `%s` names each test after its markup. The last row shows that a field with its own
// `autocomplete` stays as it is.
it.each([
  ['<p>{{a.html}}</p>', '<p><b>x</b></p>'],
  [
    '<h2 class="big">{設置|Settings}</h2>',
    '<h2 class="clang_text big" data-lang="設置" data-lang_en="Settings">設置</h2>',
  ],
  ['<p>1 {件|pc}</p>', '<p>1 <span class="clang_text" data-lang="件" data-lang_en="pc">件</span></p>'],
  [
    '<input placeholder="{電話|Phone}" id="t">',
    '<input autocomplete="off" id="t" class="placeholder_clang_text" placeholder="電話" data-lang="電話" data-lang_en="Phone">',
  ],
  [
    '<pair id="newsku" class="big" maxlength="9" />',
    '<input autocomplete="off" id="newsku" readonly class="form-control nokeyboard big" maxlength="9">' +
      '<input autocomplete="off" id="newskus" class="form-control hadkeyboard big" maxlength="9">',
  ],
  ['<input id="email" autocomplete="username">', '<input id="email" autocomplete="username">'],
])('%s', (markup, page) => {
  // The reader gives the same text for any file, so no fragment is read from disk.
  expect(compose(markup, () => '<b>x</b>')).toBe(page)
})
