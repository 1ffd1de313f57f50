import { html, put, putList } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'

/** The keywords that every shop has, each with the class of its list. */
const fixed = [
  ['setsitem', '組合', 'Packages'],
  ['setsitem', '超級選項', 'Options'],
  ['setsitem_pt', '積分換購', 'Points'],
  ['setsitem_addon', '加購品', 'Add-ons'],
] as const

/**
 * Shows the chips above the catalogue and in the keyword dialog. Older sales screens pass other fixed keywords, since the
 * current ones would find nothing there.
 */
export function show_keywords(always: readonly (typeof fixed)[number][] = fixed): void {
  const keywords = store.get('savekeyword')
  for (const strip of all('.savekeywordarea')) {
    put(
      strip,
      html`${always.map(([list, zh, en]) => html`<li><button class="chip ${list}">${both(zh, en)}</button></li>`)}
      ${keywords.map((keyword) => html`<li><button class="chip setsitem">${keyword}</button></li>`)}`,
    )
  }
  put(
    el('savekeywordarea'),
    html`${keywords.map(
      (keyword) => html`<span class="chip pair"><button class="setsitem" data-close>${keyword}</button
        ><button class="delkeyword" kvalue="${keyword}">✕</button></span>`,
    )}`,
  )
}

export function showOffers(titles: string[]): void {
  putList(
    el('addon_keyword_html'),
    titles.map((title) => html`<li><button class="chip setsitem_addon">${title}</button></li>`),
  )
}

function save(keywords: string[]): void {
  store.set('savekeyword', keywords)
  pos.show_keywords()
  pos.upload_tmp()
}

/** Fills in the current search, so that staff can save it. */
function on_searchtag_btn_click(): void {
  el('skeywords').value = el('search_input').value
  pos.show_keywords()
}

function on_savekeyword_click(): void {
  const keyword = el('skeywords').value
  if (!keyword.trim()) return
  save([...new Set([...store.get('savekeyword'), keyword])])
  el('skeywords').value = ''
}

const on_delkeyword_click = (mark: HTMLElement): void =>
  save(store.get('savekeyword').filter((keyword) => keyword !== mark.getAttribute('kvalue')))

export const keywordsRows: Row[] = [
  ['click', '#searchtag_btn', on_searchtag_btn_click],
  ['click', '#savekeyword', on_savekeyword_click],
  ['click', '.delkeyword', on_delkeyword_click],
]
