import { leaveField } from '../input/typing.ts'
import { atRest, inTurn } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { el } from '../lib/page/page.ts'
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { change, pleaseWait, tellSuccess } from '../lib/service/change.ts'
import { pause } from '../lib/wait.ts'
import { pos, type Row } from '../pos.ts'
import { countCodes } from './counting.ts'
import { keep, know, type OpenSheet, open, senderOf } from './open-sheet.ts'
import { nameOf, stillUnsaved } from './sheet.ts'
import { showUnsaved } from './sheet-view.ts'
import { renew } from './showing.ts'

/**
 * All work on sheets is done one after the other. Staff go on while a sheet is being saved; for everything else they wait. So
 * there is only one open sheet at a time, and no answer can come for another one.
 */
export const inBackground = <Result>(work: () => Promise<Result>): Promise<Result> => inTurn(work, 'stocktake')

/**
 * Does work for which staff wait: the page is covered, and what they scan is counted afterwards. Gives undefined, and lets staff
 * go on, if a save before it takes too long.
 */
export async function covered<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
  open.codes ??= []
  dialog.showPreloader(pleaseWait())
  const isFree = await Promise.race([atRest('stocktake').then(() => true), pause(15_000)])
  dialog.hidePreloader()
  try {
    if (isFree) return await inBackground(work)
    const zh = '盤點仍在儲存，請稍後再試。未儲存的盤點會保留在此裝置。'
    dialog.alert(t(zh, 'Counts are still being saved. Please try again later. Until then, this device keeps them.'))
    return undefined
  } finally {
    const { codes = [] } = open
    open.codes = undefined
    countCodes(codes)
  }
}

/** Sends all counts of a sheet. Those that are made while the request is under way are saved next time. */
async function sendCounts(sheet: OpenSheet): Promise<boolean> {
  const sent = { ...sheet.unsaved.counts }
  know(sheet, Object.keys(sent))
  keep(sheet)
  sheet.beingSaved = sent
  const fields = { ...senderOf(sheet.about.id), item_list_json: JSON.stringify(sheet.lines) }
  const { ok } = await change('save_inventory', fields, true)
  sheet.beingSaved = {}
  if (!ok) return false
  tellSuccess()
  sheet.unsaved.counts = stillUnsaved(sheet.unsaved.counts, sent)
  keep(sheet)
  showUnsaved()
  pos.getsearch_inventory(el('inventory_searchorderinfo').value)
  return true
}

/** Whether a save waits for its turn. It will send all that is counted by then, so no other one is needed. */
let isNext = false

/** Saves a sheet in the background, and shows it anew if staff are still there. Gives false if the counts aren't saved. */
export async function save(sheet: OpenSheet): Promise<boolean> {
  if (isNext) return false
  isNext = true
  return inBackground(async () => {
    isNext = false
    const isSaved = await sendCounts(sheet)
    // Staff who wait for something else needn't wait for this, too.
    if (isSaved && !open.codes) await renew(sheet.about.id)
    return isSaved
  })
}

/** Asks staff whether to save the counts of a sheet that they leave: nobody else can see them. */
export async function wantsSaved({ about, unsaved, beingSaved = {} }: OpenSheet): Promise<boolean> {
  const count = Object.keys(stillUnsaved(unsaved.counts, beingSaved)).length
  const name = nameOf(about)
  const [zh, en] = [
    `盤點單 ${name}\n尚有 ${count} 項盤點未儲存，是否現在儲存？`,
    `Inventory sheet ${name}\nCounts not saved: ${count}. Save them now?`,
  ]
  return count > 0 && sure(zh, en)
}

export async function save_inventory(inventory_order_id: string): Promise<void> {
  leaveField()
  if (open.sheet?.about.id === inventory_order_id) await save(open.sheet)
}

export const savingRows: Row[] = [['click', '#save_inventory', () => save_inventory(open.sheet!.about.id)]]
