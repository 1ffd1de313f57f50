import { present, wholeList } from '../lib/lists.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both, named } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'

/** A category as the service sends it. Its text may be markup, with the `cgid` as an attribute. */
interface Node {
  text: string
  cgid?: string
  /** At the end of a branch, the service writes nothing, null, '' or 'null'. */
  nodes?: Node[] | string | null
}

function label({ text, cgid }: Node): { name: string; cgid: string } {
  const body = new DOMParser().parseFromString(text, 'text/html').body
  return { name: body.textContent.trim(), cgid: cgid ?? body.querySelector('[cgid]')?.getAttribute('cgid') ?? '' }
}

interface Category {
  cgid: string
  name: string
  english: string
  below: Category[]
}

/** Joins the Chinese and the English tree, which have the same shape. */
const read = (nodes: unknown, english: unknown): Category[] => {
  const others = wholeList<Node>(english)
  return wholeList<Node>(nodes).flatMap((node, i) => {
    if (!present(node)) return []
    const { name, cgid } = label(node)
    const other = others[i]
    const below = read(node.nodes, other?.nodes)
    return { cgid, name, english: other ? label(other).name : name, below }
  })
}

const button = ({ cgid, name, english }: Category, kind: string): Html =>
  html`<button class="category_class ${kind}" cgid="${cgid}">${both(...named(name, english))}</button>`

const branch = (categories: Category[]): Html =>
  html`<ul>${categories.map((one) => html`<li>${button(one, 'bare')}${!!one.below.length && branch(one.below)}</li>`)}</ul>`

/** All categories in one row, each followed by its subcategories. */
const sideBySide = (categories: Category[], kind = 'top'): Html[] =>
  categories.flatMap((one) => [button(one, kind), ...sideBySide(one.below, '')])

export function show_category_tree(
  nodes = store.get('store_category'),
  english = store.get('store_category_en'),
): void {
  const categories = read(nodes, english)
  put(el('tree'), branch(categories))
  put(el('start_categories'), html`${sideBySide(categories)}`)
}
