import { byKeys } from '../lib/page/keys.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { pos, type Row, run } from '../pos.ts'
import { priceList } from '../sale/price-list.ts'
import { toFirstTile } from './arrows.ts'
import { findCategory, findCode, findItems, items, type ListName, namesOne } from './items.ts'
import { productNames } from './names.ts'
import { listPrice } from './prices.ts'
import { on_show_codes_click, showFound, showNone } from './results.ts'
import { kindClass } from './tile.ts'

/**
 * Searches for a text. If it names only one product, that is sold as if its tile had been tapped. A scanned text is compared with
 * whole codes first. Gives true if a product was sold; false if it still needs a choice, or if none or several were found.
 */
export function searchproduct(text: string, isScanned = false): boolean {
  const query = text.replace(/\r?\n/g, '')
  if (!query) {
    showNone()
    return false
  }
  const find = isScanned ? findCode : findItems
  const found = find('main', query)
  const item = namesOne(query, found) ? items.main.get(found[0]!) : undefined
  const isPlain = !!item && kindClass(item, 'main') === 'addtoclass'
  // Asked before the tiles are drawn, so that the service can begin meanwhile.
  if (isPlain) run([() => pos.add_product(item.id)])
  showFound('main', query, find, found)
  if (!item || isPlain) return isPlain
  if (pos.wait_for_choice(query, isScanned)) return false
  el(item.id).click()
  pos.show_on_customer_display(productNames(item)[0], listPrice(item, priceList()) ?? 0)
  return false
}

function on_search_input_keyup(field: HTMLInputElement): void {
  if (!field.value) return
  pos.searchproduct(field.value)
  // On a tablet, the keyboard closes, so that the products can be seen.
  if (matchMedia('(pointer: coarse)').matches) field.blur()
}

/** When the field loses the focus, shows the products, but sells nothing. */
function on_search_input_change({ value }: HTMLInputElement): void {
  if (value) showFound('main', value)
  else showNone()
}

function on_hitext_click(): void {
  el('search_input').value = ''
  showNone()
  el('search_input').focus()
}

function chip(list: ListName, tapped: HTMLElement): void {
  // It may be cut off at the edge of a phone.
  tapped.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  const text = tapped.textContent.trim()
  el('search_input').value = text
  if (text) showFound(list, text)
  else showNone()
}
const on_setsitem_click = (tapped: HTMLElement): void => chip('main', tapped)
const on_setsitem_pt_click = (tapped: HTMLElement): void => chip('points', tapped)
const on_setsitem_addon_click = (tapped: HTMLElement): void => chip('addons', tapped)

/** Shows the products of a category: the search finds them by its `cgid`. */
function on_category_class_click(entry: HTMLElement): void {
  const category = entry.getAttribute('cgid')
  // The typed text has nothing to do with these products.
  el('search_input').value = ''
  if (category) showFound('main', category, findCategory)
  else showNone()
  panels.close()
  // The category's button may have disappeared with the start view, and the focus with it.
  if (byKeys()) toFirstTile()
}

/** On some older sales screens, each typed letter searches at once: staff look up prices in this way. */
export const searchWhileTyping: Row = ['input', '#search_input', on_search_input_change]

export const searchRows: Row[] = [
  ['change', '#search_input', on_search_input_change],
  ['Enter', '#search_input', on_search_input_keyup],
  ['click', '#hitext', on_hitext_click],
  ['click', '#show_codes', on_show_codes_click],
  ['click', '.setsitem', on_setsitem_click],
  ['click', '.setsitem_pt', on_setsitem_pt_click],
  ['click', '.setsitem_addon', on_setsitem_addon_click],
  ['click', '.category_class', on_category_class_click],
]
