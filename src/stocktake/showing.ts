import { leaveField } from '../input/typing.ts'
import { listed, parsed } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { put } from '../lib/page/html.ts'
import { panels } from '../lib/page/panels.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { mention } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { session } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'
import {
  countedElsewhere,
  dropLate,
  isCounting,
  isSheetInSight,
  keep,
  mayCount,
  type OpenSheet,
  open,
  senderOf,
  withCounts,
} from './open-sheet.ts'
import type { Lines, StocktakeSheet } from './sheet.ts'
import { drawHead, drawLines, drawUnknown, showTicks, showUnsaved } from './sheet-view.ts'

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

export function show(sheet: OpenSheet): void {
  open.sheet = sheet
  // When the page is loaded again, only a sheet that staff are still counting opens again.
  if (isSheetInSight()) session.set('stocktake_sheet', mayCount(sheet) ? sheet.about.id : '')
  drawHead(sheet)
  show_inventory_item()
}

/** Tells staff that their last counts came too late. */
function tellLate(late: number): void {
  if (!late) return
  const [zh, en] = [
    `此盤點單已完成，此裝置有 ${late} 項盤點可能未計入。`,
    `This sheet is complete. ${late} counts of this device may not be in it.`,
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

/** Adds the unsaved counts of this device to a sheet from the service. Gives undefined if the sheet can't be read. */
function read({ item_list_json, ...about }: StocktakeSheet): OpenSheet | undefined {
  const lines = parsed<Lines>(item_list_json)
  if (!lines && item_list_json && item_list_json !== 'null') {
    toast.error(
      t('盤點單的商品清單無法讀取，請重新開啟。', "The sheet's products cannot be read. Please open it again."),
      6000,
    )
    return undefined
  }
  const sheet = withCounts(about, lines ?? {})
  tellLate(dropLate(sheet))
  tellOfOther(sheet, lines ?? {})
  return sheet
}

/** Asks the service for a sheet. If it can't be loaded, staff are told, unless they haven't asked for it. */
async function ask(id: string, isUnasked = false): Promise<StocktakeSheet | undefined> {
  const reply = await service.post<{ inventory_list: StocktakeSheet[] }>('inventory_order_detail', senderOf(id), {
    busy: true,
    latest: true,
    quiet: isUnasked,
  })
  const [found] = listed(reply.inventory_list)
  if (reply.ok && found) return found
  if (!isUnasked) mention(reply)
  return undefined
}

/** Loads a sheet, but doesn't show it. */
export async function load(id: string): Promise<OpenSheet | undefined> {
  const found = await ask(id)
  return found && read(found)
}

/** Shows the open sheet as the service has it now, unless staff have left it. */
export async function renew(id: string, isUnasked = false): Promise<void> {
  const isOpen = () => open.sheet?.about.id === id && panels.isOpen('inventory_order')
  if (!isOpen()) return
  const found = await ask(id, isUnasked)
  if (!found || !isOpen()) return
  if (document.activeElement?.matches('.edit_inventory_qty')) {
    // If the lines were drawn anew while staff type a count, its last digits would be lost.
    if (isCounting(found)) return
    leaveField()
  }
  const sheet = read(found)
  if (sheet) show(sheet)
}

function on_inventory_visable_click(toggle: HTMLElement): void {
  onlyDifferent = !onlyDifferent
  put(toggle, onlyDifferent ? both('差', 'DIFF') : both('全', 'ALL'))
  show_inventory_item()
}

export const showingRows: Row[] = [['click', '#inventory_visable', on_inventory_visable_click]]
