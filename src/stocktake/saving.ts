import { leaveField } from '../input/typing.ts'
import { atRest, inTurn } from '../lib/one-at-a-time.ts'
import { boxesClosed } from '../lib/page/covers.ts'
import { dialog, holdPreloader } from '../lib/page/dialog.ts'
import { el } from '../lib/page/page.ts'
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { change, pleaseWait, tellSuccess } from '../lib/service/change.ts'
import { pause } from '../lib/wait.ts'
import { pos, type Row } from '../pos.ts'
import { countCodes } from './counting.ts'
import { keep, know, mayCount, type OpenSheet, open, senderOf } from './open-sheet.ts'
import { nameOf, stillUnsaved } from './sheet.ts'
import { showUnsaved } from './sheet-view.ts'
import { renew } from './showing.ts'

/** All requests about one sheet are sent one after the other, so that no answer meets another one. */
const oneByOne = <Result>(work: () => Promise<Result>): Promise<Result> => inTurn(work, 'stocktake')

/** How many calls of `holdCodes` haven't ended. */
let holds = 0

/**
 * While a sheet or their list is in sight, what staff scan waits until this work has ended. Then it is counted on the sheet in sight,
 * or staff are told of it.
 */
export async function holdCodes<Result>(work: () => Promise<Result>): Promise<Result> {
  holds++
  open.codes ??= []
  try {
    return await work()
  } finally {
    // While staff read why a sheet hasn't opened, somebody may still be scanning for it.
    if (document.body.dataset.panel === 'inventory_list') await boxesClosed()
    holds--
    if (!holds) {
      const { codes } = open
      open.codes = undefined
      countCodes(codes!)
    }
  }
}

/**
 * Covers the page, and does the work once all saves have ended: they still write to the open sheet. If a save takes longer than 15
 * seconds, staff can go on, and nothing is done.
 */
export const underCover = <Result>(work: () => Promise<Result>): Promise<Result | undefined> =>
  holdCodes(async () => {
    const uncover = holdPreloader(pleaseWait())
    try {
      const isFree = await Promise.race([atRest('stocktake').then(() => true), pause(15_000)])
      if (isFree) return await oneByOne(work)
    } finally {
      uncover()
    }
    const zh = '盤點單仍在儲存，請稍後再試。未儲存的盤點會保留在此裝置。'
    dialog.alert(
      t(zh, 'A sheet is still being saved. Please try again later. This device keeps the counts until then.'),
    )
    return undefined
  })

/** Tells staff of a lost answer in a notice: a box would cover the sale that they have gone on to. */
function tellKept({ about }: OpenSheet): void {
  const name = nameOf(about)
  const [zh, en] = [
    `服務沒有回應。盤點單 ${name} 的盤點會保留在此裝置。`,
    `No answer came. This device keeps the counts of inventory sheet ${name}.`,
  ]
  toast.warning(t(zh, en), 8000)
}

/** Sends all counts of a sheet. Those that are made while the request is under way are saved next time. */
async function sendCounts(sheet: OpenSheet): Promise<boolean> {
  const sent = { ...sheet.unsaved.counts }
  know(sheet, Object.keys(sent))
  keep(sheet)
  sheet.beingSaved = sent
  const fields = { ...senderOf(sheet.about.id), item_list_json: JSON.stringify(sheet.lines) }
  const { ok } = await change('save_inventory', fields, true, { lost: () => tellKept(sheet) })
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

/**
 * Saves a sheet in the background, and shows it anew if staff are still there. Gives false if the counts couldn't be saved, or if a
 * later save will send them.
 */
export async function save(sheet: OpenSheet): Promise<boolean> {
  if (isNext) return false
  isNext = true
  return oneByOne(async () => {
    isNext = false
    const isSaved = await sendCounts(sheet)
    // Staff who wait for something else needn't wait for this, too.
    if (isSaved && !open.codes) await renew(sheet.about.id, true)
    return isSaved
  })
}

/** Asks staff whether to save the counts of a sheet that they leave: nobody else can see them. */
export async function wantsSaved(sheet: OpenSheet): Promise<boolean> {
  // A colleague's counts stay on this device for that colleague.
  if (!mayCount(sheet)) return false
  const { about, unsaved, beingSaved = {} } = sheet
  const count = Object.keys(stillUnsaved(unsaved.counts, beingSaved)).length
  const name = nameOf(about)
  const [zh, en] = [
    `盤點單 ${name}\n尚有 ${count} 項盤點未儲存，是否嘗試儲存？`,
    `Inventory sheet ${name}\nCounts not saved: ${count}. Try to save them?`,
  ]
  return count > 0 && sure(zh, en)
}

export async function save_inventory(inventory_order_id: string): Promise<void> {
  leaveField()
  if (open.sheet?.about.id === inventory_order_id) await save(open.sheet)
}

export const savingRows: Row[] = [['click', '#save_inventory', () => save_inventory(open.sheet!.about.id)]]
