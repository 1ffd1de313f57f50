import { type Html, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'

/** A category as the service sends it: its text may be an element that carries the `cgid`. */
interface Node {
  text: string
  cgid?: string
  nodes?: Node[] | null
}

function label({ text, cgid }: Node): { name: string; cgid: string } {
  const body = new DOMParser().parseFromString(text, 'text/html').body
  return { name: body.textContent.trim(), cgid: cgid ?? body.querySelector('[cgid]')?.getAttribute('cgid') ?? '' }
}

/** The two trees differ in their language alone. */
const branch = (nodes: Node[], english: Node[]): Html =>
  html`<ul>${nodes.map((node, i) => {
    const { name, cgid } = label(node)
    const other = english[i] ? label(english[i]).name : name
    return html`<li><button class="category_class bare" cgid="${cgid}">${both(name, other)}</button>
      ${!!node.nodes?.length && branch(node.nodes, english[i]?.nodes ?? [])}</li>`
  })}</ul>`

export function show_category_tree(
  nodes = store.get('store_category'),
  english = store.get('store_category_en'),
): void {
  put(el('tree'), branch(nodes as Node[], english as Node[]))
}
