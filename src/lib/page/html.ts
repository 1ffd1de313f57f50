import { lastOf } from '../lists.ts'

/** Markup that our own code composed, or that `foreign.ts` has cleaned. Everything else is text. */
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

/** A picture from icons.svg. */
export const icon = (name: string): Html =>
  html`<svg class="icon" aria-hidden="true"><use href="#i-${name}"></use></svg>`

/** Shows a text with its line breaks, which the service may write as `<br>`. */
export const lines = (text: string | Html): Html =>
  text instanceof Html
    ? text
    : html`${text.split(/\r\n|\n|<br\s*\/?>/i).flatMap((line, i) => (i ? [html`<br>`, line] : line))}`

/** Markup enters the page only through this file. */
export function put(element: Element, markup: Html): void {
  element.innerHTML = markup.markup
}

/**
 * Writes markup only if it differs, for parts that are drawn often and seldom change. Not for parts with fields: what was
 * typed into a field isn't in its markup, and would stay.
 */
export function putChanged(element: Element, markup: Html): void {
  if (element.innerHTML !== markup.markup) put(element, markup)
}

export function append(element: Element, markup: Html): void {
  element.insertAdjacentHTML('beforeend', markup.markup)
}

/** Changes a part of the page into another one, and touches only what differs: the browser has less to draw. */
function become(node: ChildNode, fresh: ChildNode): void {
  if (node.isEqualNode(fresh)) return
  if (node instanceof Text && fresh instanceof Text) {
    node.data = fresh.data
    return
  }
  const alike = node.nodeName === fresh.nodeName && node.childNodes.length === fresh.childNodes.length
  if (!alike || !(node instanceof Element && fresh instanceof Element)) {
    node.replaceWith(fresh)
    return
  }
  for (const name of node.getAttributeNames()) if (!fresh.hasAttribute(name)) node.removeAttribute(name)
  for (const { name, value } of fresh.attributes) if (node.getAttribute(name) !== value) node.setAttribute(name, value)
  const parts = [...fresh.childNodes]
  for (const [i, part] of [...node.childNodes].entries()) become(part, parts[i]!)
}

/** Draws an element anew, but leaves alone what stays the same: staff may be pressing a button in it. */
export const refresh = (element: Element, markup: Html): void => become(element, parse([markup]).firstElementChild!)

interface Entry {
  readonly markup: string
}

/** An entry of a long list whose markup is composed only when it is drawn. If it is out of sight, that can wait. */
export class Deferred {
  private readonly compose: () => Html
  written?: string
  constructor(compose: () => Html) {
    this.compose = compose
  }
  get markup(): string {
    this.written ??= this.compose().markup
    return this.written
  }
}

const isWritten = (entry: Entry): boolean => !(entry instanceof Deferred) || entry.written !== undefined
const isSame = (one: Entry, other: Entry): boolean =>
  one === other || (isWritten(one) && isWritten(other) && one.markup === other.markup)

/** The entries that a list shows now, and those that it has to show in the end. */
interface Drawing {
  shown: Entry[]
  wanted: readonly Entry[]
}
const drawings = new WeakMap<Element, Drawing>()

/** The entries that a list was last given, also while some of them are still to be drawn. */
export const entriesIn = (list: Element): readonly Entry[] => drawings.get(list)?.wanted ?? []

function parse(entries: readonly Entry[]): DocumentFragment {
  const template = document.createElement('template')
  template.innerHTML = entries.map(({ markup }) => markup).join('')
  return template.content
}

/** The entries that are scrolled out of sight. To measure them when they are needed would cost a layout of the page. */
const outOfSight = new WeakSet<Element>()
let watcher: IntersectionObserver | undefined

function watch(entry: Element): void {
  watcher ??= new IntersectionObserver((changes) => {
    for (const { target, isIntersecting } of changes) {
      if (isIntersecting) outOfSight.delete(target)
      else outOfSight.add(target)
    }
  })
  watcher.observe(entry)
}

function insert(list: Element, entries: readonly Entry[], next: Element | null): void {
  const added = parse(entries)
  for (const entry of added.children) watch(entry)
  list.insertBefore(added, next)
}

/** More entries than any screen has room for. */
const screenful = 20

/**
 * Shows the entries of a list, one element each. Entries that are shown already aren't touched, so a small change to a
 * long list is quick. If many entries differ, those in sight are drawn first, and the others when the page has time.
 */
export function putList(list: Element, entries: readonly Entry[]): void {
  const { shown } = drawings.get(list) ?? { shown: [] }
  if (shown.length !== list.children.length) {
    list.textContent = ''
    shown.length = 0
  }
  const shorter = Math.min(shown.length, entries.length)
  let start = 0
  while (start < shorter && isSame(shown[start]!, entries[start]!)) start++
  let sameAtEnd = 0
  while (sameAtEnd < shorter - start && isSame(lastOf(shown, sameAtEnd)!, lastOf(entries, sameAtEnd)!)) sameAtEnd++

  const old = [...list.children].slice(start, shown.length - sameAtEnd)
  const next = list.children[shown.length - sameAtEnd] ?? null
  const fresh = entries.slice(start, entries.length - sameAtEnd)
  const replaced = Math.min(old.length, fresh.length)
  const seen = old.slice(0, replaced).map((entry) => replaced === 1 || !outOfSight.has(entry))
  for (const entry of old.slice(replaced)) entry.remove()
  const added = fresh.slice(replaced)
  const canWait = !sameAtEnd && added.every((entry) => entry instanceof Deferred)
  const first = canWait ? added.slice(0, screenful) : added
  insert(list, first, next)
  shown.splice(start + replaced, old.length - replaced, ...first)

  const drawing = { shown, wanted: entries }
  drawings.set(list, drawing)
  redraw(
    list,
    drawing,
    seen.flatMap((isSeen, at) => (isSeen ? start + at : [])),
  )
  if (shown.length < entries.length || seen.includes(false)) whenIdle(() => drawRest(list, drawing))
}

function redraw(list: Element, { shown, wanted }: Drawing, places: readonly number[]): void {
  const changed = places.filter((at) => shown[at]!.markup !== wanted[at]!.markup)
  // Parsed together: the browser takes longer to start its parser than to read an entry.
  const fresh = [...parse(changed.map((at) => wanted[at]!)).children]
  for (const [i, at] of changed.entries()) {
    become(list.children[at]!, fresh[i]!)
    watch(list.children[at]!)
  }
  for (const at of places) shown[at] = wanted[at]!
}

const whenIdle = (work: () => void): unknown =>
  'requestIdleCallback' in globalThis ? requestIdleCallback(work, { timeout: 1000 }) : setTimeout(work, 100)

/** Draws the entries out of sight, a few at a time, so that a tap meanwhile needn't wait for all of them. */
function drawRest(list: Element, drawing: Drawing): void {
  const { shown, wanted } = drawing
  const end = performance.now() + 8
  const isNewest = () => drawings.get(list) === drawing && shown.length === list.children.length
  for (let at = 0; at < wanted.length && isNewest(); at++) {
    if (shown[at] === wanted[at]) continue
    if (performance.now() > end) {
      whenIdle(() => drawRest(list, drawing))
      return
    }
    if (at < shown.length) redraw(list, drawing, [at])
    else {
      const next = wanted.slice(at, at + screenful)
      insert(list, next, null)
      shown.push(...next)
    }
  }
}
