import { alone, atRest } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { change, pleaseWait, tellSuccess } from '../lib/service/change.ts'
import { pos, type Row } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'
import { asItIsNow, count, keep, know, type OpenSheet, open, takesCounts } from './open-sheet.ts'
import { oneMore, stillUnsaved } from './sheet.ts'
import { drawUnknown, redrawLine, showUnsaved } from './sheet-view.ts'
import { senderOf } from './sheets.ts'

/** Shows the last scanned product in large letters. */
function tell(line: string, counted: Numeric, isKnown: boolean): void {
  put(el('inventory_last'), html`<span>${line}</span><strong class="num">${counted}</strong>`)
  el('inventory_last').classList.toggle('unknown', !isKnown)
}

/** Counts one piece of the product with this barcode. */
export function inventory_search(code: string): void {
  el('inventory_search').value = ''
  // Save a count that staff were typing before they scanned.
  if (document.activeElement?.matches('.edit_inventory_qty')) leaveField()
  const { sheet, isLoading } = open
  if (isLoading) {
    const zh = '盤點單仍在載入，條碼未計算，請再次掃描。'
    toast.error(t(zh, 'The sheet is still loading. The code was not counted: scan it again.'), 4000)
    return
  }
  if (!sheet || !takesCounts(sheet)) {
    toast.error(t('此盤點單不能再盤點，條碼未計算。', 'This sheet is closed. The code was not counted.'), 4000)
    return
  }
  const key = sheet.byBarcode.get(code)
  if (key === undefined) {
    sheet.unsaved.unknown.push(code)
    keep(sheet)
    drawUnknown(sheet)
    tell(code, t('不知明條碼', 'Unknown barcode'), false)
    return
  }
  const line = sheet.lines[key]!
  count(sheet, key, oneMore(line.inventory_qty))
  redrawLine(sheet, key)
  showUnsaved()
  tell(line.item_name, line.inventory_qty, true)
}

export function on_edit_inventory_qty_change({ dataset, value }: HTMLInputElement): void {
  const { sheet } = open
  if (sheet && takesCounts(sheet)) count(sheet, dataset.key!, value)
  showUnsaved()
}

/**
 * Takes the focus from a count field, so that its count is saved. On some tablets, a tap on a button doesn't do that.
 */
export const leaveField = () => document.querySelector<HTMLElement>('input:focus')?.blur()

/** Moves to the next line on Enter, so that staff can type a whole shelf without a tap. */
function countNext(field: HTMLElement): void {
  const fields = [...el('inventory_item_html').querySelectorAll<HTMLElement>('.edit_inventory_qty')]
  fields[fields.indexOf(field) + 1]?.focus()
}

/** Sends all counts. Those that are made while the request is under way are saved next time. */
async function sendCounts(sheet: OpenSheet): Promise<boolean> {
  const sent = { ...sheet.unsaved.counts }
  know(sheet, Object.keys(sent))
  keep(sheet)
  const fields = { ...senderOf(sheet.about.id), item_list_json: JSON.stringify(sheet.lines) }
  sheet.beingSaved = sent
  const reply = await change('save_inventory', fields, true)
  sheet.beingSaved = undefined
  if (!reply.ok) return false
  const { id } = sheet.about
  open.saves[id] = (open.saves[id] ?? 0) + 1
  const now = asItIsNow(sheet)
  now.unsaved.counts = stillUnsaved(now.unsaved.counts, sent)
  keep(now)
  return true
}

/** While a sheet is being saved, this does nothing: see `savesDone`. */
export const save = async (sheet: OpenSheet): Promise<boolean> => !!(await alone(() => sendCounts(sheet), 'stocktake'))

/** Waits for a save to end. Later counts need a second save before the sheet is completed or staff sign out. */
export async function savesDone(): Promise<void> {
  dialog.showPreloader(pleaseWait())
  await atRest('stocktake')
  dialog.hidePreloader()
}

/** Loads a sheet again, unless staff have opened another one: their next scan would be counted on the wrong sheet. */
export async function showAgain(id: string): Promise<void> {
  if (open.sheet?.about.id === id && !open.isLoading && panels.isOpen('inventory_order'))
    await pos.inventory_order_detail(id)
}

export async function save_inventory(inventory_order_id: string): Promise<void> {
  leaveField()
  const { sheet } = open
  if (sheet?.about.id !== inventory_order_id || !(await save(sheet))) return
  tellSuccess()
  await showAgain(inventory_order_id)
}

export const countingRows: Row[] = [
  ['Enter', '#inventory_search', ({ value }) => value && pos.inventory_search(value)],
  ['change', '.edit_inventory_qty', on_edit_inventory_qty_change],
  ['Enter', '.edit_inventory_qty', countNext],
  ['click', '#save_inventory', () => save_inventory(open.sheet!.about.id)],
]
