/** Markup that our own code composed. Everything else is text. */
export class Html {
  readonly markup: string
  constructor(markup: string) {
    this.markup = markup
  }
  toString(): string {
    return this.markup
  }
}

export type Content = Html | string | number | boolean | null | undefined | readonly Content[]

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
const special = /[&<>"']/
const escapeText = (text: string) => (special.test(text) ? text.replace(/[&<>"']/g, (sign) => entities[sign]!) : text)

function render(value: Content): string {
  if (value instanceof Html) return value.markup
  if (Array.isArray(value)) return value.map(render).join('')
  if (value == null || typeof value === 'boolean') return ''
  return escapeText(String(value))
}

/** Composes markup: every value is escaped, nested `html` is kept, lists are joined; null, true and false leave nothing. */
export function html(strings: TemplateStringsArray, ...values: Content[]): Html {
  let markup = strings[0]!
  for (let i = 0; i < values.length; i++) markup += render(values[i]) + strings[i + 1]
  return new Html(markup)
}

/** A picture of icons.svg. */
export const icon = (name: string): Html =>
  html`<svg class="icon" aria-hidden="true"><use href="#i-${name}"></use></svg>`

/** Somebody's text with its line breaks; the service writes some of them as `<br>`. */
export const lines = (text: string | Html): Html =>
  text instanceof Html
    ? text
    : html`${text.split(/\r\n|\n|<br\s*\/?>/i).flatMap((line, i) => (i ? [html`<br>`, line] : line))}`

/** The one place where markup enters the page. */
export function put(element: Element, markup: Html): void {
  element.innerHTML = markup.markup
}

/** For what is written often and is mostly the same. (Not for fields: what is typed into them is no markup.) */
export function putChanged(element: Element, markup: Html): void {
  if (element.innerHTML !== markup.markup) put(element, markup)
}

export function append(element: Element, markup: Html): void {
  element.insertAdjacentHTML('beforeend', markup.markup)
}

/** Makes a part of the page what another one is. Only where they differ does the browser have anything to do. */
function become(node: ChildNode, fresh: ChildNode): void {
  if (node.isEqualNode(fresh)) return
  const alike = node.nodeName === fresh.nodeName && node.childNodes.length === fresh.childNodes.length
  if (!alike || !(node instanceof Element && fresh instanceof Element)) {
    node.replaceWith(fresh)
    return
  }
  for (const name of node.getAttributeNames()) if (!fresh.hasAttribute(name)) node.removeAttribute(name)
  for (const { name, value } of fresh.attributes) node.setAttribute(name, value)
  const parts = [...fresh.childNodes]
  for (const [i, part] of [...node.childNodes].entries()) become(part, parts[i]!)
}

/** What stands in a list, entry by entry. */
const entriesOf = new WeakMap<Element, string[]>()
const later = new WeakMap<Element, ReturnType<typeof setTimeout>>()

/** The entries that a person sees. Asked before anything is written, so that it costs no layout of its own. */
function inSight(list: Element): (entry: Element) => boolean {
  const frame = list.parentElement?.getBoundingClientRect()
  return (entry) => {
    const { top, bottom } = entry.getBoundingClientRect()
    return !frame || (bottom >= frame.top && top <= frame.bottom)
  }
}

const wanted = new WeakMap<Element, string[]>()

/** A list as it was put into the page last, wherever its drawing has got to. */
export const listMarkup = (list: Element): string => (wanted.get(list) ?? []).join('')

/**
 * Puts the entries of a list into the page, one element each. Those that stand there already are left alone: a long
 * list costs no more than its difference. Where much of it has changed, what is in sight comes first, and the rest
 * after the frame.
 */
export function putList(list: Element, entries: readonly Html[]): void {
  clearTimeout(later.get(list))
  const now = entries.map(({ markup }) => markup)
  wanted.set(list, now)
  const before = entriesOf.get(list) ?? []
  if (before.length !== list.children.length) {
    entriesOf.set(list, now)
    put(list, html`${entries}`)
    return
  }
  const shorter = Math.min(before.length, now.length)
  let same = 0
  while (same < shorter && before[same] === now[same]) same++
  let behind = 0
  while (behind < shorter - same && before.at(-1 - behind) === now.at(-1 - behind)) behind++

  const old = [...list.children].slice(same, before.length - behind)
  const next = list.children[before.length - behind] ?? null
  const fresh = now.slice(same, now.length - behind)
  const seen = new Set(Math.min(old.length, fresh.length) > 1 ? old.filter(inSight(list)) : old)
  const shown = [...now.slice(0, same), ...before.slice(same, same + Math.min(old.length, fresh.length))]
  const replace = (entry: Element, at: number) => {
    const template = document.createElement('template')
    template.innerHTML = fresh[at]!
    become(entry, template.content.firstElementChild!)
    shown[same + at] = fresh[at]!
  }
  for (const [at, entry] of old.entries()) {
    if (at >= fresh.length) entry.remove()
    else if (before[same + at] !== fresh[at] && seen.has(entry)) replace(entry, at)
  }
  const template = document.createElement('template')
  template.innerHTML = fresh.slice(old.length).join('')
  list.insertBefore(template.content, next)
  entriesOf.set(list, [...shown, ...fresh.slice(old.length), ...now.slice(now.length - behind)])
  if (entriesOf.get(list)!.some((markup, at) => markup !== now[at])) {
    later.set(list, setTimeout(putRest, 30, list, now))
  }
}

/** The entries out of sight, a few at a time: whoever taps meanwhile comes first. */
function putRest(list: Element, now: readonly string[]): void {
  const shown = entriesOf.get(list)!
  let left = 12
  for (const [at, entry] of [...list.children].entries()) {
    if (shown[at] === now[at]) continue
    if (!left--) {
      later.set(list, setTimeout(putRest, 0, list, now))
      return
    }
    const template = document.createElement('template')
    template.innerHTML = now[at]!
    become(entry, template.content.firstElementChild!)
    shown[at] = now[at]!
  }
}
