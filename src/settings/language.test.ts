/*
 * Checks that one call of `change_clang_active` brings a small page into the language stored under
 * `clang`, first English and then back to Chinese.
 */
import { expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { change_clang_active } from './language.ts'

it('switches every text, placeholder and title of the page, and leaves alone what has none for the language', () => {
  put(
    document.body,
    html`<p>${both('商品', 'Product')}</p><p class="clang_text">原文</p>
      <p class="clang_text" data-lang="全" data-lang_en="ALL">${both('差', 'DIFF')}</p>
      <input id="search" class="placeholder_clang_text" data-lang="搜尋" data-lang_en="Search">
      <button id="less" data-title="減一" data-title_en="One less"></button>`,
  )
  // The texts are those of the three paragraphs, then placeholder, title and `aria-label`. 原文 has
  // no `data-lang`, so it stays. The third paragraph has `ALL` there but keeps `DIFF`, since
  // `both` has put elements into it.
  for (const [language, ...texts] of [
    ['_en', 'Product', '原文', 'DIFF', 'Search', 'One less', 'One less'],
    ['', '商品', '原文', '差', '搜尋', '減一', '減一'],
  ]) {
    store.set('clang', language)
    change_clang_active()
    const shown = [...document.querySelectorAll('p')].map(({ textContent }) => textContent)
    expect([...shown, el('search').placeholder, el('less').title, el('less').getAttribute('aria-label')]).toEqual(texts)
  }
})
