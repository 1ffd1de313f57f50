import { put } from '../lib/page/html.ts'
import { all, el, enter } from '../lib/page/page.ts'
import { both, type Words } from '../lib/page/texts.ts'
import { op, pos, type Row } from '../pos.ts'

/** The fields that take scanned codes, and what staff read under the search bar while one of them does. */
const targets: Record<string, Words> = {
  search_input: ['商品搜尋', 'Product search'],
  searchorderinfo: ['查詢訂單資訊', 'Query order information'],
  inputmyid: ['查詢會員', 'Query members'],
  newsku: ['編輯商品條碼', 'Edit product barcode'],
  order_input: ['查詢訂單號碼', 'Search order number'],
  order_inputs: ['查詢訂單號碼', 'Search order number'],
  order_member_qrcode_input: ['搜尋會員QRCODE可取貨訂單', '搜尋會員QRCODE可取貨訂單'],
  inv_id: ['會員購物金核銷', 'Membership voucher verification'],
  voucher_add_qrcode: ['會員購物金充值', 'Member voucher recharge'],
  discount_coupon: ['優惠碼', 'Discount code'],
  vcode: ['授權驗證碼', 'Authorization code'],
  inventory_search: ['盤點', 'Inventory'],
}

/** Makes a field the one that the next scanned code goes to, marks it, and says so under the search bar. */
export function set_scan_target(id: string): void {
  for (const field of all('.select_css')) field.classList.remove('select_css')
  // Of a keypad field and its twin one is in sight.
  for (const field of [id, `${id}s`]) document.getElementById(field)?.classList.add('select_css')
  const [zh, en] = targets[id] ?? targets.search_input!
  for (const label of all('.barcode_read_area')) put(label, both(zh, en))
  enter('nowinput', id)
}

/** A tapped field takes the next code if it is one that can; otherwise the product search does. */
export function on_form_control_input_click(field: HTMLInputElement): void {
  const target = [field.id, field.id.replace(/s$/, '')].find((id) => id in targets)
  pos.set_scan_target(target ?? 'search_input')
  field.classList.add('select_css')
}

/** Nobody scans into a dialog that is closed: the next code is a product again. */
export function release_scan_target(dialog: HTMLElement): void {
  if (dialog.contains(document.getElementById(el('nowinput').value))) pos.set_scan_target('search_input')
}

export const scanTargetRows: Row[] = [
  ['click', '#voucher_payModal', () => pos.set_scan_target('inv_id')],
  ['click', '#voucher_buy_Modal', () => pos.set_scan_target('voucher_add_qrcode')],
  ['click', 'input.form-control', op.on_form_control_input_click],
  ['closed', 'dialog', release_scan_target],
]
