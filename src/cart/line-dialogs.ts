import { endText } from '../input/typing.ts'
import { amount, cents } from '../lib/money.ts'
import { fillPair } from '../lib/page/fields.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { pos, type Row } from '../pos.ts'
import { productTitle } from '../products/names.ts'
import { currentCart, lineAround, rowOf } from '../sale/cart.ts'
import type { CartLine } from '../sale/types.ts'
import { save_arr_date } from './line-edits.ts'

/** Opens a dialog that asks for a number, and notes on it which line the number is for. */
function ask(id: string, field: string, control: Element, now: (line: CartLine) => number): void {
  const key = lineAround(control)
  const line = currentCart()[key]
  el(id).dataset.line = key
  // The dialog covers the line.
  put(el(`${field}_item`), productTitle(line))
  fillPair(field, line && String(now(line)))
  delete el(id).dataset.isTyped
  modal.open(id)
}

/** Notes that staff have typed a number: without typing, a field sends no `change`. */
function noteTyped(field: Element): void {
  field.closest('dialog')!.dataset.isTyped = 'true'
}

/**
 * Closes the dialog and uses the number. The field is emptied first: when it loses the focus, it reports its change
 * again.
 */
function answer(id: string, field: string, apply: (line: string, typed: string) => void): void {
  // On some tablets, the tap on the button leaves the focus in the field.
  endText()
  const number = el(field).value
  fillPair(field)
  modal.close(id)
  const { line, isTyped } = el(id).dataset
  // If staff haven't typed, the number may be outdated: more pieces may have been scanned.
  if (isTyped && number.trim()) apply(line!, number)
}

const on_pqcartitem_click = (badge: Element): void => ask('c_chgqty', 'cnewqty', badge, ({ item_qty }) => item_qty)

/** The price to show in the dialog. It lacks what the options cost, as that is added to the typed price. */
const withoutOptions = ({ item_price, super_option_total }: CartLine) =>
  amount(cents(item_price) - cents(super_option_total))

export const on_cartitem_price_click = (price: Element): void => ask('c_chgprice', 'cnewprice', price, withoutOptions)

const on_chgcartqtybtn_click = (): void =>
  answer('c_chgqty', 'cnewqty', (line, typed) => pos.addtocart(rowOf(line), typed, 0))
export const on_chgpricebtn_click = (): void =>
  answer('c_chgprice', 'cnewprice', (line, typed) => pos.chgcartitemprice(line, typed))

/** Opens the remark on a cart line in a dialog, where there is more room to write than in the line's panel. */
function ask_remark(box: HTMLInputElement): void {
  el('arrive_remark_modal').value = box.value
  modal.open('arriveRemarkModal')
}

function apply_remark(): void {
  el('edit_arr_date').value = el('arrive_remark_modal').value
  modal.close('arriveRemarkModal')
  save_arr_date(lineAround(el('edit_arr_date')))
}

export const lineDialogsRows: Row[] = [
  // This row has to come first: the rows below use the number only if it was typed.
  ['change', '#cnewqty, #cnewqtys, #cnewprice, #cnewprices', noteTyped],
  ['click', '.pqcartitem', on_pqcartitem_click],
  ['click', '#chgcartqtybtn', on_chgcartqtybtn_click],
  ['change', '#cnewqty', on_chgcartqtybtn_click],
  ['Enter', '#cnewqty, #cnewqtys', on_chgcartqtybtn_click],
  ['click', '#cartitem_price', on_cartitem_price_click],
  ['click', '#chgpricebtn', on_chgpricebtn_click],
  ['change', '#cnewprice', on_chgpricebtn_click],
  ['Enter', '#cnewprice, #cnewprices', on_chgpricebtn_click],
  ['click', '#edit_arr_date', ask_remark],
  ['click', '#arrive_remark_save', apply_remark],
]
