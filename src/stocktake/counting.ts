import { leaveField } from '../input/typing.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pos, type Row } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'
import { count, isSheetInSight, keep, mayCount, type OpenSheet, open } from './open-sheet.ts'
import { oneMore } from './sheet.ts'
import { drawUnknown, redrawLine, showUnsaved } from './sheet-view.ts'

/** Shows the last scanned product in large letters. */
function tell(line: string, counted: Numeric, isKnown: boolean): void {
  put(el('inventory_last'), html`<span>${line}</span><strong class="num">${counted}</strong>`)
  el('inventory_last').classList.toggle('unknown', !isKnown)
}

/** Counts one piece of the product with this barcode. */
function countOne(sheet: OpenSheet, code: string): void {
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

/** Counts scanned codes on the sheet in sight. If staff can't count there, tells them which codes weren't counted. */
export function countCodes(codes: readonly string[]): void {
  if (!codes.length) return
  // Count first what staff were typing before they scanned.
  if (document.activeElement?.matches('.edit_inventory_qty')) leaveField()
  const { sheet } = open
  if (sheet && mayCount(sheet) && isSheetInSight()) for (const code of codes) countOne(sheet, code)
  else {
    const list = codes.join(', ')
    const [zh, en] = [
      `此處不能盤點，條碼未計算：${list}`,
      `No sheet is open for counting. These were not counted: ${list}`,
    ]
    toast.error(t(zh, en), Math.min(4000 * codes.length, 20_000))
  }
}

export function inventory_search(code: string): void {
  el('inventory_search').value = ''
  if (open.codes) open.codes.push(code)
  else countCodes([code])
}

export function on_edit_inventory_qty_change({ dataset, value }: HTMLInputElement): void {
  const { sheet } = open
  if (sheet && mayCount(sheet)) count(sheet, dataset.key!, value)
  showUnsaved()
}

/** Moves to the next line on Enter, so that staff can type a whole shelf without a tap. */
function countNext(field: HTMLElement): void {
  const fields = [...el('inventory_item_html').querySelectorAll<HTMLElement>('.edit_inventory_qty')]
  fields[fields.indexOf(field) + 1]?.focus()
}

export const countingRows: Row[] = [
  ['Enter', '#inventory_search', ({ value }) => value && pos.inventory_search(value)],
  ['change', '.edit_inventory_qty', on_edit_inventory_qty_change],
  ['Enter', '.edit_inventory_qty', countNext],
]
