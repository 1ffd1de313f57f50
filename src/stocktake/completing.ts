import { dialog } from '../lib/page/dialog.ts'
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { change, tellSuccess } from '../lib/service/change.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { leaveField, save, showAgain } from './counting.ts'
import { open, unsavedCounts } from './open-sheet.ts'
import { canCorrect, difference, isOdd, type StocktakeLine } from './sheet.ts'
import { isTicked, showTicks } from './sheet-view.ts'
import { sender } from './sheets.ts'

/** The service completes what it has, so it gets everything first. */
export async function comp_inventory(inventory_order_id: string): Promise<void> {
  const { sheet } = open
  if (sheet?.about.id !== inventory_order_id) return
  sheet.closing = true
  const saved = !unsavedCounts() || (await save(sheet))
  const reply = saved && (await change('comp_inventory', { ...sender(), inventory_order_id }))
  sheet.closing = undefined
  if (!reply) return
  if (reply.ok) await finished(inventory_order_id)
  // Refused or unanswered, it may be complete all the same.
  else await showAgain(inventory_order_id)
}

async function finished(id: string, surely = true): Promise<void> {
  if (surely) tellSuccess()
  await Promise.all([showAgain(id), pos.inventory_order_list()])
}

/** What staff should know before they complete a sheet. */
function notes(lines: readonly StocktakeLine[]): string[] {
  const uncounted = lines.filter(({ inventory_qty }) => String(inventory_qty ?? '').trim() === '').length
  const odd = lines.filter(isOdd).map(({ item_name, inventory_qty }) => `${item_name}: ${inventory_qty}`)
  const asZero = t(
    `尚有 ${uncounted} 項未盤點，會當作 0。`,
    `${uncounted} products have no count yet. They count as 0.`,
  )
  return [
    ...(uncounted ? [asZero] : []),
    ...(odd.length ? [t('請核對以下盤點：', 'Please check these counts:'), ...odd] : []),
  ]
}

export function on_comp_inventory_click(): void {
  leaveField()
  const { about, lines } = open.sheet!
  const wrong = Object.values(lines).find((line) => Number.isNaN(difference(line)))
  if (wrong) {
    // Nobody can change it once the sheet is complete.
    const { item_name, inventory_qty } = wrong
    dialog.alert(
      t(
        `「${item_name}」的盤點「${inventory_qty}」不是數字，請先更改。`,
        `The count "${inventory_qty}" of ${item_name} is not a number. Please correct it first.`,
      ),
    )
    return
  }
  const more = notes(Object.values(lines))
    .map((note) => `\n${note}`)
    .join('')
  if (sure(`是否要完成盤點？${more}`, `Do you want to complete the inventory?${more}`)) comp_inventory(about.id)
}

/** Corrects the stock of the ticked lines, and shows it on the tiles. */
export async function inventory_stock(inventory_order_id: string): Promise<void> {
  const { sheet } = open
  const key_array = sheet ? Object.keys(sheet.lines).filter((key) => isTicked(sheet, key)) : []
  if (!key_array.length) {
    toast.error(t('請選擇要同步的庫存!', 'Please select the inventory you want to sync! '), 2000)
    return
  }
  const reply = await change('inventory_stock', {
    ...sender(),
    inventory_order_id,
    my_id: store.get('my_id'),
    key_array,
  })
  if (!reply.ok && !reply.lost) return
  await finished(inventory_order_id, reply.ok)
  await pos.download_product()
}

function on_inventory_stock_click(): void {
  const [zh, en] = ['是否確認要校正庫存？', 'Are you sure you want to correct the inventory?']
  if (sure(zh, en)) inventory_stock(open.sheet!.about.id)
}

export function on_select_inventory_click({ dataset }: HTMLElement): void {
  const { unticked } = open.sheet!
  if (!unticked.delete(dataset.key!)) unticked.add(dataset.key!)
  showTicks(open.sheet!)
}

function on_select_inventory_all_click(box: HTMLElement): void {
  const { lines, unticked } = open.sheet!
  const isWhole = box.ariaChecked === 'true'
  unticked.clear()
  if (isWhole) for (const key in lines) if (canCorrect(lines[key]!)) unticked.add(key)
  showTicks(open.sheet!)
}

export const completingRows: Row[] = [
  ['click', '#comp_inventory', on_comp_inventory_click],
  ['click', '#inventory_stock', on_inventory_stock_click],
  ['click', '.select_inventory', on_select_inventory_click],
  ['click', '#select_inventory_all', on_select_inventory_all_click],
]
