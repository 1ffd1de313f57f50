/*
 * Shows one cart line in the panel and turns a quantity typed there into a change of the cart. The
 * key of the open line is kept on the panel element, so each drawing of the cart can call
 * `show_line` again without knowing which line is open. The quantity field's placeholder holds the
 * real quantity, and the handlers restore the field from it.
 */
import { isOn, present } from '../lib/lists.ts'
import { amount_round } from '../lib/money.ts'
import { html, lines, put } from '../lib/page/html.ts'
import { all, el, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { both } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { productName, variantName } from '../products/names.ts'
import { itemPicture } from '../products/pictures.ts'
import { currentCart, lineAround, rowOf } from '../sale/cart.ts'
import { pointsPerLine } from '../sale/points.ts'
import { saleTypeNames } from '../sale/sale-types.ts'

const panel = () => el('contact-information')

function on_cartitem_click(control: Element): void {
  // The key must be stored and the panel opened before the drawing: `show_line` reads the key from
  // the panel and does nothing while that is closed.
  panel().dataset.line = lineAround(control)
  panels.open('contact-information')
  show_line()
}

/** Shows the panel's line as it is now. If it was removed, the panel closes. */
export function show_line(): void {
  if (!panels.isOpen('contact-information')) return
  const key = panel().dataset.line!
  const line = currentCart()[key]
  if (!line) {
    panels.open('pos')
    return
  }

  for (const row of all('.cartitem')) row.classList.toggle('open-chat', row.dataset.line === key)
  el('cartitem_img').src = itemPicture(line.item_img)
  const options = line.super_option_text && html`<p>${lines(line.super_option_text.trim())}</p>`
  const points =
    pointsPerLine() &&
    !!line.item_pt_total &&
    html`<p class="soft">${both('獲取積分', 'Get points')} ${amount_round(line.item_pt_total)}</p>`
  const barcode = present(line.sub_barcode) && html`<p class="soft num">${line.sub_barcode}</p>`
  put(
    el('cartitem_name'),
    html`<strong>${productName(line)}</strong><p class="soft">${variantName(line)}</p>${barcode}${points}${options}`,
  )

  const quantity = el('cartitem_qty')
  quantity.placeholder = String(line.item_qty)
  // The cart may be redrawn while staff are typing. If they have typed 1 of 12, that 1 stays, and
  // only the placeholder follows the cart.
  if (document.activeElement !== quantity) quantity.value = quantity.placeholder
  put(el('cartitem_price'), html`$ ${line.item_price}`)
  // Add-ons and redemptions have the price of their offer.
  el('cartitem_price').disabled = !key.startsWith('A-')
  show('.reset_product_price', isOn(line.price_change))
  const [zh, en] = saleTypeNames[line.itemtype] ?? ['', '']
  put(el('line_type'), both(zh, en))
  el('edit_arr_date').value = line.arr_date ?? ''
}

/** Uses a quantity that was typed into the panel. The field then shows the line's real quantity again. */
export function on_cartitem_qty_change(field: HTMLInputElement): void {
  // An empty field counts as 0 and a text as NaN, so neither changes the cart.
  if (Number(field.value) > 0) pos.addtocart(rowOf(lineAround(field)), field.value, 0)
  field.value = field.placeholder
}

/**
 * A click empties the field, so that typing replaces the old quantity. If nothing is typed,
 * leaving the field brings it back from the placeholder.
 */
export const linePanelRows: Row[] = [
  ['click', '.line button.name', on_cartitem_click],
  ['change', '#cartitem_qty', on_cartitem_qty_change],
  ['click', '#cartitem_qty', (field) => (field.value = '')],
  ['focusout', '#cartitem_qty', (field) => (field.value ||= field.placeholder)],
]
