import { atRest } from '../lib/one-at-a-time.ts'
import { boxesClosed } from '../lib/page/covers.ts'
import { dialog } from '../lib/page/dialog.ts'
import { openAgain } from '../lib/page/kept-pages.ts'
import { el, show } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'

/** The choice of tiles in a row, as it is stored, to their number. */
const columns: Record<string, number> = { '6': 2, '4': 3, '3': 4, '2': 6 }

/** Sets how many tiles the product grid shows in a row; phones don't follow. */
export function chg_item_col(): void {
  document.body.style.setProperty('--columns', String(columns[el('item_col').value] ?? 4))
}

/** The choices of `discard_floor` that cut fractions off an order or off its goods. An older sales screen has fewer. */
export const cuts = { orders: ['1', '3'], goods: ['2', '3'] }

/** The rounding of the open sale, which may have begun with another choice than the present one. */
export const rounding = (): string => sale.rounding ?? el('discard_floor').value

export const cutsFractionsOf = (what: keyof typeof cuts): boolean => cuts[what].includes(rounding())

/** Shows a field for the title of each receipt. */
export function on_receipt_qty_change(): void {
  const copies = Number(el('receipt_qty').value)
  show('.receipt_title1', copies >= 2)
  show('.receipt_title2', copies >= 3)
}

/**
 * Shows the page in another language. The choice is saved before the page reloads: else the service would bring the old
 * one back. Until then the page is covered, since the reload would cut off an order that staff sent now.
 */
async function on_pos_lang_change(): Promise<void> {
  if (!(await pos.leave_early_scans())) {
    el('pos_lang').value = store.get('clang')
    return
  }
  store.set('clang', el('pos_lang').value)
  pos.change_clang_active()
  dialog.showPreloader()
  run([op.upload_tmp])
  await saleWork.answered()
  await atRest()
  // Staff may have to read that a product is not in the cart.
  await boxesClosed()
  openAgain()
}

export const preferencesRows: Row[] = [
  ['change', '#pos_lang', on_pos_lang_change],
  ['change', '#receipt_qty', on_receipt_qty_change],
]
