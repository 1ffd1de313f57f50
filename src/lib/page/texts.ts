import { lastOf, present } from '../lists.ts'
import { store } from '../store/store.ts'
import { type Html, html } from './html.ts'

/** A text in both languages. */
export type Words = readonly [zh: string, en: string]

/** A name that a shop has written in one language or in both. Where one is missing, the other stands. */
export function named(zh: unknown, en: unknown): Words {
  const written = [zh, en].filter(present).map(String)
  return [written[0] ?? '', lastOf(written) ?? '']
}

/** The interface language: '' Chinese, '_en' English. */
export type Language = '' | '_en'

let known: Language | undefined

/** Kept until the running script ends: hundreds of texts may be drawn at once, and the store is slow to ask. */
export function language(): Language {
  if (known === undefined) {
    known = store.get('clang') === '_en' ? '_en' : ''
    queueMicrotask(() => (known = undefined))
  }
  return known
}

const reworded = new Map<string | number, string>()

/**
 * Replaces the Chinese text of some messages on an older sales screen. The English text is the key: the Chinese one could also
 * be a name that the shop has given, such as 沒紙 ("no paper") for a gift without wrapping.
 */
export function reword(words: Record<string, string>): void {
  for (const [en, zh] of Object.entries(words)) reworded.set(en, zh)
}

/** A message in the language of the screen. Before anybody has signed in no language is chosen, and both are shown. */
export function t(zh: string, en: string): string {
  const text = reworded.get(en) ?? zh
  return store.has('getToken') ? (language() ? en : text) : `${text}\n${en}`
}

/** A text on the page in both languages; `change_clang_active` switches it. `more` names further classes. */
export function both(zh: string | number, en: string | number, more = ''): Html {
  const text = reworded.get(en) ?? zh
  return html`<span class="clang_text${more && ` ${more}`}" data-lang="${text}" data-lang_en="${en}">${language() ? en : text}</span>`
}

/** The name of a button that shows only an icon; `change_clang_active` switches its language. */
export const titled = (zh: string, en: string): Html =>
  html`title="${language() ? en : zh}" data-title="${zh}" data-title_en="${en}"`

/** A text in both languages at once, for customers, who can't choose one. */
export const bilingual = ([zh, en]: Words): Html => html`${zh}${zh !== en && html` <small lang="en">${en}</small>`}`

/** A name on its way to a printer or its display. Control characters are commands there: one of them opens the drawer. */
export const printable = (name: unknown): string => String(name ?? '').replace(/\p{Cc}/gu, '')

export const option = (value: string | number, zh: string, en = zh, chosen = false): Html =>
  html`<option class="clang_text" value="${value}" data-lang="${zh}" data-lang_en="${en}"${chosen && html` selected`}>${language() ? en : zh}</option>`
