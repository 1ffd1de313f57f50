import { leaveField } from '../input/typing.ts'
import { dialog } from '../lib/page/dialog.ts'
import { agreed, agreedAllTheSame, sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { change, tellSuccess } from '../lib/service/change.ts'
import type { Fields } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { type OpenSheet, open, senderOf, unsavedCounts } from './open-sheet.ts'
import { save, underCover } from './saving.ts'
import { difference, isCounted, isOdd, type StocktakeLine } from './sheet.ts'
import { isTicked, showTicks } from './sheet-view.ts'
import { renew } from './showing.ts'

/** Has the service complete or correct the open sheet, and shows what came of it. Gives true if it's done, or may be. */
const finish = (todo: string, id: string, fields: Fields = {}): Promise<boolean | undefined> =>
  underCover(async () => {
    // The counts couldn't be saved. Staff know it already.
    if (unsavedCounts()) return false
    const reply = await change(todo, { ...senderOf(id), ...fields }, true)
    if (reply.ok) tellSuccess()
    pos.inventory_order_list()
    // The service may have done it in spite of a refusal or a lost answer.
    await renew(id)
    return !!reply.ok || !!reply.lost
  })

/** Completes a sheet. Its counts are saved first, because the service completes what it has. */
export async function comp_inventory(inventory_order_id: string): Promise<void> {
  if (unsavedCounts()) save(open.sheet!)
  await finish('comp_inventory', inventory_order_id)
}

/** The warnings before a sheet is completed. */
function notes(lines: readonly StocktakeLine[]): string[] {
  const uncounted = lines.filter((line) => !isCounted(line)).length
  const odd = lines.filter(isOdd).map(({ item_name, inventory_qty }) => `${item_name}: ${inventory_qty}`)
  const unticked = t(
    `尚有 ${uncounted} 項未盤點，校正庫存時不會預先選取。`,
    `${uncounted} products have no count yet. Their stock stays as it is unless you tick them.`,
  )
  return [
    ...(uncounted ? [unticked] : []),
    ...(odd.length ? [t('請核對以下盤點：', 'Please check these counts:'), ...odd] : []),
  ]
}

export async function on_comp_inventory_click(): Promise<void> {
  leaveField()
  const { about, lines } = open.sheet!
  const wrong = Object.values(lines).find((line) => Number.isNaN(difference(line)))
  if (wrong) {
    // Once the sheet is complete, staff can't correct this count any more.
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
  const ask = more ? agreedAllTheSame : agreed
  if (await ask(t(`是否要完成盤點？${more}`, `Do you want to complete the inventory?${more}`)))
    await comp_inventory(about.id)
}

const tickedLines = (sheet: OpenSheet): string[] => Object.keys(sheet.lines).filter((key) => isTicked(sheet, key))

/** Changes the stock of the ticked lines by what their counts differed. What was sold since then stays sold. */
export async function inventory_stock(inventory_order_id: string): Promise<void> {
  const fields = { my_id: store.get('my_id'), key_array: tickedLines(open.sheet!) }
  if (await finish('inventory_stock', inventory_order_id, fields)) await pos.download_product()
}

export async function on_inventory_stock_click(): Promise<void> {
  const { about, lines } = open.sheet!
  const ticked = tickedLines(open.sheet!)
  if (!ticked.length) {
    toast.error(t('請選擇要同步的庫存!', 'Please select the inventory you want to sync! '), 2000)
    return
  }
  const none = ticked.filter((key) => !Number(lines[key]!.inventory_qty)).length
  const [zh, en] = [
    `是否確認要校正庫存？\n將更改 ${ticked.length} 項商品的庫存，其中 ${none} 項會變為 0。\n每張盤點單只能校正一次。`,
    `Are you sure you want to correct the inventory?\nProducts whose stock changes: ${ticked.length}. Of these, set to 0: ${none}.\nA sheet can correct the stock only once.`,
  ]
  if (await sure(zh, en)) await inventory_stock(about.id)
}

export function on_select_inventory_click({ dataset }: HTMLElement): void {
  const sheet = open.sheet!
  sheet.ticks.set(dataset.key!, !isTicked(sheet, dataset.key!))
  showTicks(sheet)
}

function on_select_inventory_all_click(box: HTMLElement): void {
  const { lines, ticks } = open.sheet!
  const ticksAll = box.getAttribute('aria-checked') !== 'true'
  for (const key in lines) ticks.set(key, ticksAll)
  showTicks(open.sheet!)
}

export const completingRows: Row[] = [
  ['click', '#comp_inventory', on_comp_inventory_click],
  ['click', '#inventory_stock', on_inventory_stock_click],
  ['click', '.select_inventory', on_select_inventory_click],
  ['click', '#select_inventory_all', on_select_inventory_all_click],
]
