import { fromService } from '../lib/foreign.ts'
import { type Html, html } from '../lib/html.ts'

/** Both languages of a text stand in the sales screen's markup; a customer gets both where they differ. */
function inBothLanguages(text: HTMLElement): void {
  const { lang: zh, lang_en: en } = text.dataset
  if (zh === undefined || text.children.length || text.closest('s')) return
  text.textContent = zh
  if (!en || en.trim() === zh.trim()) return
  const small = document.createElement('small')
  small.textContent = en
  text.append(' ', small)
}

/** A part of the sales screen's markup as a customer may see it. Others can write to the channel too. */
function readable(part: Element): Html {
  // Earlier sales screens hide with a style, which doesn't pass the list.
  for (const row of part.querySelectorAll<HTMLElement>('[style]')) row.hidden ||= row.style.display === 'none'
  for (const text of part.querySelectorAll<HTMLElement>('.clang_text')) inBothLanguages(text)
  return fromService(part.outerHTML)
}

/** What was read lately: a tap changes one line of a hundred. */
const known = new Map<string, Html>()

function read(text: string, part: () => Element): Html {
  const before = known.get(text)
  if (before) return before
  if (known.size > 1000) known.clear()
  const fresh = readable(part())
  known.set(text, fresh)
  return fresh
}

const elements = (markup: string): Element[] => [...new DOMParser().parseFromString(markup, 'text/html').body.children]

/** The lines that a cart consists of, by their text alone. Nothing where it is no plain list. */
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

/** A label with the markup inside it. */
export const label = (markup = ''): Html => html`${parts(`<span>${markup}</span>`)}`
