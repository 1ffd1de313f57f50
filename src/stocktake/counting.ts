import { change, tellUnread } from '../lib/change.ts'
import { html, put } from '../lib/html.ts'
import { parsed } from '../lib/lists.ts'
import { el } from '../lib/page.ts'
import { panels } from '../lib/panels.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { sure } from '../lib/sure.ts'
import { both, t } from '../lib/texts.ts'
import { toast } from '../lib/toast.ts'
import { isEnter, op, pos, type Row } from '../pos.ts'
import {
  count,
  dropLate,
  isCounting,
  keep,
  type OpenSheet,
  open,
  take,
  takesCounts,
  unsavedCounts,
} from './open-sheet.ts'
import { type Lines, nameOf, oneMore, type StocktakeSheet, stillUnsaved } from './sheet.ts'
import { drawHead, drawLines, drawUnknown, redrawLine, showTicks, showUnsaved } from './sheet-view.ts'
import { asked, succeeded } from './sheets.ts'

/** Whether a completed sheet shows only the lines that differ. */
let onlyDifferent = false

export function show_inventory_item(): void {
  const { sheet } = open
  if (!sheet) return
  // While it's being counted a line must not leave as soon as it's right.
  drawLines(sheet, onlyDifferent && !isCounting(sheet.sheet))
  drawUnknown(sheet)
  showTicks(sheet)
  showUnsaved()
}

/** Shows a sheet as the service has it, on the panel where it is or from the one where staff tapped it. */
export async function inventory_order_detail(inventory_order_id: string, from = 'inventory_order'): Promise<void> {
  const reply = await service.post<{ inventory_list: StocktakeSheet[] }>(
    'inventory_order_detail',
    { ...asked(), inventory_order_id },
    { busy: true, latest: true },
  )
  const [found] = reply.inventory_list ?? []
  if (!reply.ok || !found) return tellUnread(reply)
  const { item_list_json, ...about } = found
  const lines = parsed<Lines>(item_list_json)
  if (!lines && item_list_json && item_list_json !== 'null') {
    toast.error(
      t('盤點單的商品清單無法讀取，請重新開啟。', "The sheet's products cannot be read. Please open it again."),
      6000,
    )
    return
  }
  const before = open.sheet?.sheet.id
  const sheet = take(about, lines ?? {})
  const late = dropLate(sheet)
  if (late) {
    const [zh, en] = [
      `此盤點單已在別處完成，有 ${late} 項盤點未計入。`,
      `This sheet was completed elsewhere. ${late} counts of this device are not in it.`,
    ]
    toast.warning(t(zh, en), 8000)
  }
  drawHead(sheet)
  pos.show_inventory_item()
  if (before !== about.id) {
    put(el('inventory_last'), html``)
    el('inventory_lines_tab').click()
  }
  // Whoever serves a customer by now isn't called back, and what they scan is sold.
  if (document.body.dataset.panel !== from) return
  if (!panels.isOpen('inventory_order')) {
    panels.open('inventory_order')
    el('inventory_lines').scrollTop = 0
  }
  if (takesCounts(sheet)) pos.set_scan_target('inventory_search')
}

/** Counts that aren't saved stay on this device, where nobody else sees them. Whether they are as staff want them. */
async function leave(): Promise<boolean> {
  leaveField()
  const unsaved = unsavedCounts()
  if (!unsaved) return true
  const name = nameOf(open.sheet!.sheet)
  const [zh, en] = [
    `盤點單 ${name}\n尚有 ${unsaved} 項盤點未儲存，是否現在儲存？`,
    `Inventory sheet ${name}\nCounts not saved: ${unsaved}. Save them now?`,
  ]
  if (!sure(zh, en)) return true
  const saved = await save(open.sheet!)
  if (saved) succeeded()
  return saved
}

/** Asks whoever signs out about each sheet that they have counted on. Whether they may go. */
export async function leave_stocktake(): Promise<boolean> {
  for (const [id, { counts }] of Object.entries(store.see('stocktake_counts'))) {
    if (!Object.keys(counts).length) continue
    if (open.sheet?.sheet.id !== id) await pos.inventory_order_detail(id)
    if (open.sheet?.sheet.id === id && !(await leave())) return false
  }
  return true
}

export async function on_inventory_order_detail_click({ dataset }: HTMLElement): Promise<void> {
  const from = document.body.dataset.panel
  if (open.sheet?.sheet.id !== dataset.id) await leave()
  await pos.inventory_order_detail(dataset.id!, from)
}

/** What is scanned from now on is sold, not counted. */
export async function on_cancel_inventory_order_click(): Promise<void> {
  const left = leave()
  pos.set_scan_target('search_input')
  panels.open('inventory_list')
  await left
  pos.getsearch_inventory(el('inventory_searchorderinfo').value)
}

/** Tells what the last code was, where staff look while they scan. */
function tell(line: string, counted: unknown, isKnown: boolean): void {
  put(el('inventory_last'), html`<span>${line}</span><strong class="num">${counted as string}</strong>`)
  el('inventory_last').classList.toggle('unknown', !isKnown)
}

/** Counts one piece of what has this barcode. */
export function inventory_search(code: string): void {
  el('inventory_search').value = ''
  // What was typed before the reader took over counts first.
  if (document.activeElement?.matches('.edit_inventory_qty')) leaveField()
  const { sheet } = open
  if (!sheet || !takesCounts(sheet)) {
    toast.error(
      t('此盤點單不能再盤點，條碼未計算。', 'This sheet takes no more counts. The code was not counted.'),
      4000,
    )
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

/** A typed count is told when its field is left, which a tap on a button needn't do on every tablet. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()

/** Enter goes on to the next line, so that a shelf can be typed in without a tap. */
function countNext(field: HTMLElement): void {
  const fields = [...el('inventory_item_html').querySelectorAll<HTMLElement>('.edit_inventory_qty')]
  fields[fields.indexOf(field) + 1]?.focus()
}

/** Saves all counts. Those that come while they are on their way stay, to be saved next time. */
export async function save(sheet: OpenSheet): Promise<boolean> {
  const sent = { ...sheet.unsaved.counts }
  const reply = await change('save_inventory', {
    ...asked(),
    inventory_order_id: sheet.sheet.id,
    item_list_json: JSON.stringify(sheet.lines),
  })
  if (!reply.ok) return false
  sheet.unsaved.counts = stillUnsaved(sheet.unsaved.counts, sent)
  keep(sheet)
  return true
}

export async function save_inventory(inventory_order_id: string): Promise<void> {
  leaveField()
  const { sheet } = open
  if (sheet?.sheet.id !== inventory_order_id || !(await save(sheet))) return
  succeeded()
  await pos.inventory_order_detail(inventory_order_id)
}

export function on_inventory_visable_click(toggle: HTMLElement): void {
  onlyDifferent = !onlyDifferent
  put(toggle, onlyDifferent ? both('差', 'DIFF') : both('全', 'ALL'))
  pos.show_inventory_item()
}

export const countingRows: Row[] = [
  ['click', '.inventory_order_detail', op.on_inventory_order_detail_click],
  ['click', '#cancel_inventory_order', op.on_cancel_inventory_order_click],
  ['keyup', '#inventory_search', ({ value }, event) => isEnter(event) && value && pos.inventory_search(value)],
  ['change', '.edit_inventory_qty', op.on_edit_inventory_qty_change],
  ['keydown', '.edit_inventory_qty', (field, event) => isEnter(event) && countNext(field)],
  ['focusin', '.edit_inventory_qty', (field) => field.select()],
  ['click', '#inventory_visable', op.on_inventory_visable_click],
  ['click', '#save_inventory', () => pos.save_inventory(open.sheet!.sheet.id)],
]
