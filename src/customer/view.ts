import { fromOtherPage } from '../lib/page/foreign.ts'
import { type Html, html } from '../lib/page/html.ts'
import { fingerprint } from '../lib/store/fingerprint.ts'

/** Both languages of a text stand in the sales screen's markup; a customer gets both where they differ. */
export function inBothLanguages(text: HTMLElement): void {
  const { lang: zh, lang_en: en } = text.dataset
  if (zh === undefined || text.children.length || text.closest('s')) return
  text.textContent = zh
  if (!en || en.trim() === zh.trim()) return
  const small = document.createElement('small')
  small.textContent = en
  text.append(' ', small)
}

/** A part of the sales screen's markup, in both languages. It is cleaned, since outsiders might publish on the channel. */
function readable(part: Element): Html {
  // Older sales screens use `display: none` to hide rows. `fromOtherPage` removes such styles, and the rows would appear.
  for (const row of part.querySelectorAll<HTMLElement>('[style]')) row.hidden ||= row.style.display === 'none'
  for (const text of part.querySelectorAll<HTMLElement>('.clang_text')) inBothLanguages(text)
  return fromOtherPage(part.outerHTML)
}

/**
 * Markup that was read lately, by its fingerprint: a tap changes only one line of a hundred. Once there is too much, what wasn't
 * used for longest goes.
 */
const known = new Map<string, Html>()
const enough = 1000

function recall(code: string): Html | undefined {
  const part = known.get(code)
  if (part) {
    known.delete(code)
    known.set(code, part)
  }
  return part
}

function read(text: string, part: () => Element): Html {
  const code = fingerprint(text)
  const before = recall(code)
  if (before) return before
  const fresh = readable(part())
  known.set(code, fresh)
  if (known.size > enough) known.delete(known.keys().next().value!)
  return fresh
}

const elements = (markup: string): Element[] => [...new DOMParser().parseFromString(markup, 'text/html').body.children]

/** Splits the markup of a cart into its lines without parsing it, which is faster. Only a plain list can be split. */
function linesOf(markup: string): string[] | undefined {
  const lines = markup.split(/(?=<li[\s>])/)
  return lines.every((line) => line.indexOf('</li>') === line.trimEnd().length - 5) ? lines : undefined
}

/** The elements that some markup of the sales screen consists of. */
export function parts(markup = ''): Html[] {
  const lines = linesOf(markup)
  if (lines) return lines.map((line) => read(line, () => elements(line)[0]!))
  return elements(markup).map((part) => read(part.outerHTML, () => part))
}

/** The lines with these fingerprints, if all of them are known. */
export function recalled(codes: string): Html[] | undefined {
  const lines = codes ? codes.split(' ').map(recall) : []
  return lines.includes(undefined) ? undefined : (lines as Html[])
}

/** Markup that the sales screen has sent, inside a `<span>`: `parts` would leave out a text that is in no element. */
export const label = (markup = ''): Html => html`${parts(`<span>${markup}</span>`)}`
