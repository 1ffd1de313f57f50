import { append, html, icon, put, refresh } from '../lib/page/html.ts'
import { noteMove } from '../lib/page/moved.ts'
import { whenNear } from '../lib/page/near.ts'
import { afterFrame, all, el } from '../lib/page/page.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { findItems, hasCatalogue, items, type ListName } from './items.ts'
import { product_tile, stockIsText } from './tile.ts'

const places: Record<ListName, string> = {
  main: 'search_result',
  points: 'search_pt_result',
  addons: 'search_addon_result',
}

/**
 * How many tiles a section has. The browser lays out only the sections in sight. 60 makes full rows of 2 to 6 tiles.
 */
const section = 60
/** How many tiles are drawn at a time: three rows on a tablet. With more, the next tap would have to wait. */
const batch = 12

/** The search that is shown: its list, its text, how it finds products, what it found, and how many of those have tiles. */
let shown: { list: ListName; query: string; find: typeof findItems; found: string[]; drawn: number } | undefined

function draw(): void {
  if (!shown || shown.drawn >= shown.found.length) return
  const { list, found, drawn } = shown
  shown.drawn += batch
  if (drawn % section === 0) append(el(places[list]), html`<div class="tiles"></div>`)
  append(
    el(places[list]).lastElementChild!,
    html`${found.slice(drawn, shown.drawn).map((id) => product_tile(items[list].get(id)!, list))}`,
  )
  whenNear(el('search_end'), el('products'), draw)
}

/**
 * With so few products, their tiles have room for all details: codes, other prices, and buttons to change and print
 * them.
 */
const few = 4
/** Whether staff have chosen to see the details on all tiles. */
let wanted = false

function showDetails(): void {
  el('show_codes').setAttribute('aria-pressed', String(wanted))
  el('products').classList.toggle('detailed', wanted || (shown?.found.length ?? 0) <= few)
}

export function on_show_codes_click(): void {
  wanted = !wanted
  showDetails()
  for (const stock of all('.xchgqty')) stock.tabIndex = stockIsText() ? -1 : 0
}

function arrange(): void {
  for (const [list, id] of Object.entries(places)) {
    if (shown?.list !== list) put(el(id), html``)
    el(id).hidden = shown?.list !== list
  }
  const count = shown?.found.length ?? 0
  // Even if staff have chosen no shop, the service may have sent products.
  const hasShop = store.has('warehouse_id') || items.main.size > 0
  el('addon_keyword_html').hidden = shown?.list !== 'addons'
  el('no_shop').hidden = hasShop
  el('search_start').hidden = !!shown || !hasShop
  el('search_nothing').hidden = !shown || !hasShop || count > 0 || !hasCatalogue()
  el('search_unknown').hidden = !shown || !hasShop || hasCatalogue()
  put(el('hitext'), html`${count}${icon('close')}`)
  el('hitext').hidden = !shown || !hasCatalogue()
  showDetails()
  for (const chip of all('.chips .chip')) chip.classList.toggle('selected', chip.textContent === shown?.query)
}

/** Shows the products of a list that match a text: the first ones at once, the others when staff scroll. */
export function showFound(list: ListName, query: string, find = findItems, found = find(list, query)): void {
  // The same text may find others now, because a product has got another barcode.
  if (shown?.list === list && shown.query === query && String(shown.found) === String(found)) return
  shown = { list, query, find, found, drawn: 0 }
  put(el(places[list]), html``)
  el('products').scrollTop = 0
  arrange()
  draw()
}

/** The products that a text has found, if they are still shown. */
export const foundBy = (query: string): string[] | undefined => (shown?.query === query ? shown.found : undefined)

export function showNone(): void {
  shown = undefined
  arrange()
}

/** Brings the tiles up to date, a few in each frame: with all at once, the next tap would have to wait. */
async function refreshTiles({ list, found, drawn }: NonNullable<typeof shown>): Promise<void> {
  const isShown = still(() => shown)
  for (let at = 0; at < drawn && isShown(); at += batch) {
    for (const id of found.slice(at, at + batch)) refresh(el(`items${id}`), product_tile(items[list].get(id)!, list))
    await afterFrame()
  }
}

/** Repeats the search in a changed catalogue. Staff may be tapping a tile or scrolling, so as little as possible moves. */
export function redraw(): void {
  if (!shown?.query) {
    showNone()
    return
  }
  const { list, query, find, found, drawn } = shown
  if (find(list, query).join() === found.join()) {
    refreshTiles(shown)
    arrange()
    return
  }
  const { scrollTop } = el('products')
  showNone()
  showFound(list, query, find)
  while (shown.drawn < Math.min(drawn, shown.found.length)) draw()
  el('products').scrollTop = scrollTop
  noteMove('.tiles')
}
