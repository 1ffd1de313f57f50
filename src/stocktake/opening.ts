import { listed, parsed } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { sure } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { tellSuccess } from '../lib/service/change.ts'
import { mention } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { newest, still } from '../lib/still.ts'
import { session, store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { leaveField, save, savesDone } from './counting.ts'
import {
  asItIsNow,
  countedElsewhere,
  dropLate,
  isCounting,
  isSheetInSight,
  keep,
  mayCount,
  type OpenSheet,
  open,
  take,
  unsavedCounts,
} from './open-sheet.ts'
import { type Lines, nameOf, type StocktakeSheet, stillUnsaved } from './sheet.ts'
import { drawHead, drawLines, drawUnknown, showTicks, showUnsaved } from './sheet-view.ts'
import { getsearch_inventory, senderOf } from './sheets.ts'

/** Whether a completed sheet shows only the lines that differ. */
let onlyDifferent = false

export function show_inventory_item(): void {
  const { sheet } = open
  if (!sheet) return
  // While staff count, a line mustn't disappear as soon as its count is right.
  drawLines(sheet, onlyDifferent && !isCounting(sheet.about))
  drawUnknown(sheet)
  showTicks(sheet)
  showUnsaved()
}

/** Tells staff that their last counts came too late. */
function tellLate(late: number): void {
  if (!late) return
  const [zh, en] = [
    `此盤點單已在別處完成，有 ${late} 項盤點未計入。`,
    `This sheet was completed elsewhere. ${late} counts of this device are not in it.`,
  ]
  toast.warning(t(zh, en), 8000)
}

/** Tells staff about lines that were also counted on another device. The sheet shows this device's counts. */
function tellOfOther(here: OpenSheet, stored: Lines): void {
  const keys = mayCount(here) ? countedElsewhere(here, stored) : []
  if (!keys.length) return
  keep(here)
  const [zh, en] = [
    '以下商品在另一部裝置也有盤點並已儲存（見括號），請核對：',
    'These were counted and saved on another device too (in brackets). Please check them:',
  ]
  const counts = keys.map((key) => {
    const { item_name, inventory_qty } = here.lines[key]!
    return `${item_name}: ${inventory_qty} (${stored[key]!.inventory_qty})`
  })
  dialog.alert([t(zh, en), ...counts].join('\n'))
}

/** Loads and shows a sheet. `from` is the panel on which staff have tapped it. */
export async function inventory_order_detail(inventory_order_id: string, from = 'inventory_order'): Promise<void> {
  const isUpToDate = still(() => open.saves[inventory_order_id])
  const reply = await service.post<{ inventory_list: StocktakeSheet[] }>(
    'inventory_order_detail',
    senderOf(inventory_order_id),
    { busy: true, latest: true },
  )
  const [found] = listed(reply.inventory_list)
  if (!reply.ok || !found) return mention(reply)
  // If a save has ended while the sheet was loading, the answer may have old counts, and the next save would store them.
  if (!isUpToDate()) return inventory_order_detail(inventory_order_id, from)
  const { item_list_json, ...about } = found
  const lines = parsed<Lines>(item_list_json)
  if (!lines && item_list_json && item_list_json !== 'null') {
    toast.error(
      t('盤點單的商品清單無法讀取，請重新開啟。', "The sheet's products cannot be read. Please open it again."),
      6000,
    )
    return
  }
  const before = open.sheet?.about.id
  // While staff type a count, don't draw the lines anew: its last digits would be lost.
  const isTyping = before === about.id && document.activeElement?.matches('.edit_inventory_qty')
  if (isTyping && isCounting(about)) return showUnsaved()
  const sheet = take(about, lines ?? {})
  tellLate(dropLate(sheet))
  drawHead(sheet)
  show_inventory_item()
  if (before !== about.id) {
    put(el('inventory_last'), html``)
    el('inventory_lines_tab').click()
  }
  tellOfOther(sheet, lines ?? {})
  // If staff serve a customer by now, the sheet must not open: their scans would be counted instead of sold.
  if (document.body.dataset.panel !== from) return
  // When the page is loaded again, only a sheet that staff are still counting opens again.
  session.set('stocktake_sheet', mayCount(sheet) ? about.id : '')
  if (!panels.isOpen('inventory_order')) {
    panels.open('inventory_order')
    el('inventory_lines').scrollTop = 0
  }
}

/** Opens a sheet. Codes that are scanned while it is loading aren't sold. Gives false if staff have opened another sheet. */
async function openNow(id: string, from?: string): Promise<boolean> {
  const isLast = newest('stocktake')
  open.isLoading = true
  try {
    await pos.inventory_order_detail(id, from)
  } finally {
    if (isLast()) open.isLoading = false
  }
  return isLast()
}

/** When the page is loaded again, opens the sheet that staff were counting: they go on scanning, and would sell the goods. */
export async function restore_sheet(): Promise<void> {
  const id = session.get('stocktake_sheet')
  if (!id) return
  const opened = openNow(id, 'inventory_list')
  panels.open('inventory_list')
  if (!(await opened) || document.body.dataset.panel !== 'inventory_list') return
  panels.close()
  const zh = '盤點單未能重新開啟。現在掃描的商品會加入購物車。'
  dialog.alert(t(zh, 'The inventory sheet could not be opened again. What you scan now goes into the cart.'))
}

const forgetLeft = () => isSheetInSight() || session.remove('stocktake_sheet')

/** The open sheet, if staff want to save its counts before they leave it: nobody else can see them. */
async function sheetToSave(): Promise<OpenSheet | undefined> {
  leaveField()
  if (!unsavedCounts()) return undefined
  const sheet = open.sheet!
  const { about, beingSaved = {}, unsaved } = sheet
  const count = Object.keys(stillUnsaved(unsaved.counts, beingSaved)).length
  const name = nameOf(about)
  const [zh, en] = [
    `盤點單 ${name}\n尚有 ${count} 項盤點未儲存，是否現在儲存？`,
    `Inventory sheet ${name}\nCounts not saved: ${count}. Save them now?`,
  ]
  // While staff are asked, this sheet may be loaded again and counted on, or another one may open.
  return count > 0 && (await sure(zh, en)) ? asItIsNow(sheet) : undefined
}

async function saveNow(sheet: OpenSheet): Promise<boolean> {
  const saved = await save(sheet)
  if (saved) tellSuccess()
  return saved
}

/** Whether staff may leave the sheet. They may not if they want its counts saved, and that fails. */
async function leave(): Promise<boolean> {
  const sheet = await sheetToSave()
  return !sheet || saveNow(sheet)
}

/** Before a sign-out, asks about each sheet with unsaved counts. Gives false if staff want to stay. */
export async function leave_stocktake(): Promise<boolean> {
  await savesDone()
  const me = store.get('my_email')
  for (const [id, { counts, by = me }] of Object.entries(store.get('stocktake_counts'))) {
    // A colleague's counts stay on this device for that colleague.
    if (!Object.keys(counts).length || by !== me) continue
    if (open.sheet?.about.id !== id) await openNow(id)
    // Staff may still be saving another sheet, and only one can be saved at a time.
    await savesDone()
    if (open.sheet?.about.id === id && !(await leave())) return false
  }
  return true
}

export async function on_inventory_order_detail_click({ dataset }: HTMLElement): Promise<void> {
  const from = document.body.dataset.panel
  if (open.sheet?.about.id !== dataset.id) await leave()
  await openNow(dataset.id!, from)
}

/** Leaves the sheet. From now on, scans are sold again. */
async function on_cancel_inventory_order_click(): Promise<void> {
  // While staff read the question, scanned codes are still counted.
  const sheet = await sheetToSave()
  const saving = sheet && saveNow(sheet)
  panels.open('inventory_list')
  await saving
  getsearch_inventory(el('inventory_searchorderinfo').value)
}

function on_inventory_visable_click(toggle: HTMLElement): void {
  onlyDifferent = !onlyDifferent
  put(toggle, onlyDifferent ? both('差', 'DIFF') : both('全', 'ALL'))
  show_inventory_item()
}

export const openingRows: Row[] = [
  ['opened', 'body', forgetLeft],
  ['click', '.inventory_order_detail', on_inventory_order_detail_click],
  ['click', '#cancel_inventory_order', on_cancel_inventory_order_click],
  ['click', '#inventory_visable', on_inventory_visable_click],
]
