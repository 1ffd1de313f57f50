/*
 * Turns an open sheet into page content. What is drawn comes from the `OpenSheet` passed in, apart
 * from the unsaved number and the shop's name, which are looked up. `show` in showing.ts draws the
 * heading first, then the lines, the unknown barcodes, the ticks and the unsaved number. Long
 * sheets are filled in as staff scroll, so a line may have no element yet; functions that update
 * drawn lines pass over it, and it gets its current state when its section is drawn.
 */
import { present } from '../lib/lists.ts'
import { append, type Html, html, icon, put } from '../lib/page/html.ts'
import { whenNear } from '../lib/page/near.ts'
import { afterFrame, all, el, setText, show } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { itemPicture } from '../products/pictures.ts'
import { shopServedBy } from '../settings/shops.ts'
import { isCounting, mayCount, type OpenSheet, unsavedCounts, warehouseOf } from './open-sheet.ts'
import { canCorrect, difference, differs, isCorrected, isCounted, type StocktakeLine } from './sheet.ts'

/** Whether a line is ticked for the correction. Counted lines are, unless staff untick them. */
export const isTicked = ({ lines, ticks }: OpenSheet, key: string): boolean =>
  canCorrect(lines[key]!) && (ticks.get(key) ?? isCounted(lines[key]!))

/**
 * Shows whole pieces only. A count of 5 against a stock of 3 gives +2, but 3.5 against 3 gives
 * 0.5, which is cut to 0, although `differs` still picks that line.
 */
function differenceOf(line: StocktakeLine): Html {
  const more = difference(line)
  // NaN is falsy, so without this line a count such as "x" would end as a plain 0 and look right.
  if (Number.isNaN(more)) return html`<b class="less">?</b>`
  const whole = Math.trunc(more)
  return whole ? html`<b class="${whole > 0 ? 'more' : 'less'}">${whole > 0 && '+'}${whole}</b>` : html`0`
}

/**
 * `redrawLine` finds the row by its id, and `showTicks` reads `data-key` from the box, so both
 * must hold the line's key. The count is a field at status 0 alone, and disabled for staff who may
 * not count.
 */
function row(from: OpenSheet, key: string): Html {
  const line = from.lines[key]!
  const { main_photo, item_name, sub_barcode, sub_sku, item_qty, inventory_qty } = line
  const counting = isCounting(from.about)
  const mayCorrect = Number(from.about.status) === 11 && canCorrect(line)
  return html`<li id="line_${key}">
    ${mayCorrect ? html`<button class="select_inventory" role="checkbox" aria-checked="${String(isTicked(from, key))}" data-key="${key}" aria-label="${item_name}">${icon('check')}</button>` : html`<i></i>`}
    <img src="${itemPicture(main_photo, 50)}" alt="" loading="lazy">
    <span class="name"><b>${item_name}</b><small class="soft num">${[sub_barcode, sub_sku].filter(present).join(' ')}</small></span>
    <span class="num stock">${item_qty}</span>
    <span class="num counted">${
      counting
        ? html`<input class="edit_inventory_qty" inputmode="numeric" autocomplete="off" data-key="${key}" value="${inventory_qty}" aria-label="${item_name}"${!mayCount(from) && html` disabled`}>`
        : html`${inventory_qty || 0} ${isCorrected(line) && html`<span class="label status blue">${both('已校正', 'Corrected')}</span>`}`
    }</span>
    ${!counting && html`<span class="num inventory_different">${differenceOf(line)}</span>`}
  </li>`
}

/** How many lines a section has. Only the sections near the screen are drawn. */
const section = 20

/** Draws the first lines, so that staff needn't wait for a long sheet. A gap stands for the rest until they scroll. */
export function drawLines(from: OpenSheet, onlyDifferent: boolean): void {
  // The choice of keys is fixed here for all sections, but `row` reads each line when its section
  // is drawn.
  const keys = Object.keys(from.lines).filter((key) => !onlyDifferent || differs(from.lines[key]!))
  const rows = (at: number) => html`${keys.slice(at, at + section).map((key) => row(from, key))}`
  const gap = (lines: number) => html`<ul style="--lines: ${lines}"></ul>`
  const place = el('inventory_item_html')
  // With 45 lines, 20 are drawn now and one gap stands for the other 25.
  put(place, html`<ul>${rows(0)}</ul>${keys.length > section && gap(keys.length - section)}`)
  const rest = place.children[1]
  if (!rest) return
  afterFrame().then(() => {
    // If the sheet was drawn again before this frame, the old gap is no longer in the page. Going
    // on would append this call's gaps to the newer list.
    if (!rest.isConnected) return
    rest.remove()
    // Index 0 is left out, as its section is drawn already. With 45 keys this gives 20 and 40, and
    // then gaps of 20 and 5 lines.
    const begins = keys.flatMap((_, at) => (at && at % section === 0 ? at : []))
    append(place, html`${begins.map((at) => gap(Math.min(section, keys.length - at)))}`)
    for (const [i, at] of begins.entries()) {
      // Child 0 is the first section and the big gap is gone, so gap `i` is child `i + 1`.
      const list = place.children[i + 1]!
      whenNear(list, el('inventory_lines'), () => put(list, rows(at)))
    }
  })
}

/**
 * Changes the field's value alone, so the row and its place stay. Does nothing if the line's
 * section isn't drawn yet or the sheet has no count fields.
 */
export function redrawLine(from: OpenSheet, key: string): void {
  const input = document.getElementById(`line_${key}`)?.querySelector<HTMLInputElement>('.edit_inventory_qty')
  if (input) input.value = String(from.lines[key]!.inventory_qty)
}

/**
 * Takes no sheet, so the unsaved counts must be up to date before the call, as in `sendCounts`.
 */
export function showUnsaved(): void {
  const count = unsavedCounts()
  setText('#inventory_unsaved', count ? `(${count})` : '')
}

/**
 * A code that is in the list twice gets two rows of 1; equal codes aren't added up.
 */
export function drawUnknown({ unsaved }: OpenSheet): void {
  const { unknown } = unsaved
  setText('#inventory_unknown_count', unknown.length ? `(${unknown.length})` : '')
  const none = html`<li class="soft">${both('沒有不知明條碼', 'No unknown barcode')}</li>`
  put(
    el('inventory_unknown_html'),
    unknown.length ? html`${unknown.map((code) => html`<li class="row num"><b>${code}</b><span>1</span></li>`)}` : none,
  )
}

/** Draws the sheet's heading, and the buttons for its status. */
export function drawHead(from: OpenSheet): void {
  // The status may come as a number or a text, so it is converted once for the strict comparisons
  // below.
  const { about, own } = from
  const status = Number(about.status)
  setText('#inventory_name', `${about.inventory_no} ${about.title_name}`)
  // Staff may have changed the shop since they began to count.
  const [zh, en] = shopServedBy(warehouseOf(about.id)) ?? ['', '']
  put(el('inventory_shop'), both(zh && `(${zh})`, en && `(${en})`))
  setText('#inventory_staff', `${about.staff_email} (${about.item_qty})`)
  setText('#inventory_up_date', `(${about.up_date})`)
  show('#save_inventory, #comp_inventory', status === 0)
  show('#inventory_stock', status === 11)
  show('.inventory_righttop_btn', own)
  show('.inventory_edit_area', own && status === 0)
  show('.correct_area', own && status === 11)
  show('#inventory_visable, .inventory_different', status !== 0)
  el('inventory_order').classList.toggle('correcting', own && status === 11)
  el('inventory_order').classList.toggle('counting', status === 0)
  el('inventory_lines').hidden = Number(about.item_qty) === 0
}

/**
 * Sets the boxes that are drawn already. The box for all looks at the whole sheet instead, so an
 * unticked line further down clears it too. If no line can be corrected, `every` gives true.
 */
export function showTicks(from: OpenSheet): void {
  for (const box of all('.select_inventory')) box.setAttribute('aria-checked', String(isTicked(from, box.dataset.key!)))
  const offered = Object.keys(from.lines).filter((key) => canCorrect(from.lines[key]!))
  el('select_inventory_all').setAttribute('aria-checked', String(offered.every((key) => isTicked(from, key))))
}
