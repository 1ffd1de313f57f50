import { store } from '../store/store.ts'
import { type Html, html } from './html.ts'

/** A text in both languages. */
export type Words = readonly [zh: string, en: string]

/** The interface language: '' Chinese, '_en' English. */
export type Language = '' | '_en'

let known: Language | undefined

/** Hundreds of texts are drawn at once, and ask the store once. */
export function language(): Language {
  if (known === undefined) {
    known = store.get('clang') === '_en' ? '_en' : ''
    queueMicrotask(() => (known = undefined))
  }
  return known
}

/** A message in the language of the screen. Before anyone has signed in nobody has chosen one: it shows both. */
export const t = (zh: string, en: string): string => (store.has('getToken') ? (language() ? en : zh) : `${zh}\n${en}`)

/** A text on the page in both languages; `change_clang_active` switches it. `more` names further classes. */
export const both = (zh: string | number, en: string | number, more = ''): Html =>
  html`<span class="clang_text${more && ` ${more}`}" data-lang="${zh}" data-lang_en="${en}">${language() ? en : zh}</span>`

/** The name of a control that shows none, for markup that is there before the language is known. */
export const titled = (zh: string, en: string): Html =>
  html`title="${language() ? en : zh}" data-title="${zh}" data-title_en="${en}"`

/** A text in both languages at once: on a customer's screen nobody has chosen one. */
export const bilingual = ([zh, en]: Words): Html => html`${zh}${zh !== en && html` <small lang="en">${en}</small>`}`

/** A name on its way to a printer or its display. Control characters are commands there: one of them opens the drawer. */
export const printable = (name: unknown): string => String(name ?? '').replace(/\p{Cc}/gu, '')

/** An entry of a select, in both languages. */
export const option = (value: string | number, zh: string, en = zh, chosen = false): Html =>
  html`<option class="clang_text" value="${value}" data-lang="${zh}" data-lang_en="${en}"${chosen && html` selected`}>${language() ? en : zh}</option>`
