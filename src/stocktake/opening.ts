import { leaveField } from '../input/typing.ts'
import { boxesClosed } from '../lib/page/covers.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { t } from '../lib/page/texts.ts'
import { session } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { isSheetInSight, open, sheetsToSave } from './open-sheet.ts'
import { holdCodes, save, underCover, wantsSaved } from './saving.ts'
import { load, show } from './showing.ts'

/** Loads a sheet and opens it. Gives false if that fails. */
export async function inventory_order_detail(inventory_order_id: string): Promise<boolean> {
  const isOpened = await underCover(async () => {
    const sheet = await load(inventory_order_id)
    if (!sheet) return false
    show(sheet)
    put(el('inventory_last'), html``)
    el('inventory_lines_tab').click()
    panels.open('inventory_order')
    el('inventory_lines').scrollTop = 0
    return true
  })
  return !!isOpened
}

/** When the page is loaded again, opens the sheet that staff were counting: they go on scanning, and would sell the goods. */
export async function restore_sheet(): Promise<void> {
  const id = session.get('stocktake_sheet')
  if (!id) return
  await holdCodes(async () => {
    const isOpened = pos.inventory_order_detail(id)
    panels.open('inventory_list')
    const zh = '盤點單未能重新開啟。按「確定」後掃描的商品會加入購物車。'
    if (!(await isOpened))
      dialog.alert(t(zh, 'The inventory sheet could not be opened again. What you scan after “OK” goes into the cart.'))
  })
  if (document.body.dataset.panel === 'inventory_list') panels.close()
}

const forgetLeft = () => isSheetInSight() || session.remove('stocktake_sheet')

/** Opens the sheet that staff have tapped. What they scan from now on is meant for that one. */
export function on_inventory_order_detail_click({ dataset }: HTMLElement): Promise<boolean> {
  leaveField()
  const { sheet } = open
  return holdCodes(async () => {
    if (sheet && sheet.about.id !== dataset.id && (await wantsSaved(sheet))) save(sheet)
    return pos.inventory_order_detail(dataset.id!)
  })
}

/** Leaves the sheet, which is saved in the background if staff agree. From now on, scans are sold again. */
async function on_cancel_inventory_order_click(): Promise<void> {
  leaveField()
  const sheet = open.sheet!
  // While staff read the question, scanned codes are still counted.
  if (await wantsSaved(sheet)) save(sheet)
  panels.open('inventory_list')
}

/**
 * Before a sign-out, asks about each sheet with unsaved counts, if it can be loaded, but doesn't show it: who stays signed in goes on
 * where they were. Gives false if a sheet can't be saved.
 */
export async function leave_stocktake(): Promise<boolean> {
  const left = new Set<string>()
  let isSaved = await underCover(async () => true)
  while (isSaved) {
    // Look again after each save: staff may have scanned more meanwhile.
    const id = sheetsToSave().find((id) => !left.has(id))
    if (!id) return true
    const sheet = open.sheet?.about.id === id ? open.sheet : await underCover(() => load(id))
    // Another device may have counted, too. Staff read that first.
    await boxesClosed()
    if (sheet && (await wantsSaved(sheet))) {
      const saved = save(sheet)
      isSaved = await underCover(() => saved)
    } else left.add(id)
  }
  return false
}

export const openingRows: Row[] = [
  ['opened', 'body', forgetLeft],
  ['click', '.inventory_order_detail', on_inventory_order_detail_click],
  ['click', '#cancel_inventory_order', on_cancel_inventory_order_click],
]
