/*
 * Checks where a scanned code goes: to the products, a member, an order or a stocktake sheet. A
 * tap on a field sets the target in `#nowinput`, and `handlePosBarcode` then weighs that target
 * against the known products and the panel in sight. The operations on `pos` are replaced by
 * recorders, so each test sees which one got the code.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { pos } from '../pos.ts'
import { type Item, items } from '../products/items.ts'
import { saleWork } from '../sale/sale-work.ts'
import { open } from '../stocktake/open-sheet.ts'
import { handlePosBarcode, on_form_control_input_click, release_scan_target, set_scan_target } from './scan-target.ts'

// New fields for each test also drop the `offsetParent` that some tests define on them.
beforeEach(() => {
  Object.assign(pos, { set_scan_target })
  put(
    document.body,
    html`<input type="hidden" id="nowinput"><b class="barcode_read_area"></b>
      ${['search_input', 'inputmyid', 'inputmyids', 'order_inputs', 'cnewprices', 'newsku', 'member_search'].map((id) => html`<input id="${id}">`)}`,
  )
})

// A field ending in `s` may share its target with a twin: `inputmyids` sends codes to `inputmyid`,
// and both are marked. `order_inputs` has no twin on this page and is its own target. `cnewprices`
// is marked too, but codes still go to the products.
it.each([
  ['inputmyids', 'inputmyid', '查詢會員', ['inputmyid', 'inputmyids']],
  ['order_inputs', 'order_inputs', '查詢訂單號碼', ['order_inputs']],
  ['cnewprices', 'search_input', '商品搜尋', ['search_input', 'cnewprices']],
])('after a tap on %s the next code goes to %s', (tapped, target, label, marked) => {
  const told = vi.fn()
  el('nowinput').addEventListener('change', told)
  on_form_control_input_click(el('search_input'))
  on_form_control_input_click(el(tapped))
  expect(el('nowinput').value).toBe(target)
  // Each tap reports a change, even the one on `cnewprices`, which leaves the target at
  // `search_input`.
  expect(told).toHaveBeenCalledTimes(2)
  expect(document.querySelector('b')!.textContent).toBe(label)
  expect(all('.select_css').map(({ id }) => id)).toEqual(marked)
})

it('gives the next code back to the products when the dialog of its field closes', () => {
  const dialog = document.createElement('dialog')
  dialog.append(el('inputmyid'))
  document.body.append(dialog)
  // The dialog holds only `inputmyid`. Closing it must leave a target outside of it, such as
  // `order_inputs`, alone.
  for (const [target, next] of [
    ['order_inputs', 'order_inputs'],
    ['inputmyid', 'search_input'],
  ]) {
    set_scan_target(target!)
    release_scan_target(dialog)
    expect(el('nowinput').value).toBe(next)
  }
})

it('sends one code to a field that takes one, and the next to the products', () => {
  const taken: string[][] = []
  const take = (name: string) => ({ [name]: (code: string) => void taken.push([name, code]) })
  Object.assign(pos, take('addmyidfn'), take('sell_scanned'))
  on_form_control_input_click(el('inputmyid'))
  Object.defineProperty(el('inputmyid'), 'offsetParent', { value: document.body })
  // There is no tap between the codes, so the member field's turn has to end with the first one.
  for (const code of ['ctoken128', '4890000101014']) handlePosBarcode(code)
  expect(taken).toEqual([
    ['addmyidfn', 'ctoken128'],
    ['sell_scanned', '4890000101014'],
  ])
})

// A code that is wholly a product's own is sold, even while a member or order field waits;
// `t101-1` matches `T101-1` in spite of its case. A mere part, such as `0000101`, goes to the
// waiting field. With `newsku` waiting, neither happens.
it.each([
  ['inputmyid', '4890000101014', 'sold'],
  ['inputmyid', 't101-1', 'sold'],
  // On the earliest services, all styles of a product share this code.
  ['inputmyid', '489', 'sold'],
  // Only a part of a code.
  ['inputmyid', '0000101', 'member 0000101'],
  ['member_search', 'ctoken128', 'member ctoken128'],
  ['order_inputs', '4890000101014', 'sold'],
  ['order_inputs', '109017', 'order 109017'],
  // Staff are giving this code to another product.
  ['newsku', '4890000101014', ''],
])('while %s waits, the code %s is “%s”', (field, code, done) => {
  const taken: string[] = []
  const take = (name: string) => (code: string) => void taken.push(`${name} ${code}`)
  Object.assign(pos, { addmyidfn: take('member'), find_order: take('order'), sell_scanned: () => taken.push('sold') })
  const sold = { sub_barcode: '4890000101014', sub_sku: 'T101-1', item_no: '489', item_category: '489' }
  items.main = new Map([['11011', sold as Item]])
  on_form_control_input_click(el(field))
  Object.defineProperty(el(field), 'offsetParent', { value: document.body })
  handlePosBarcode(code)
  // The products are shared by the whole file, so they are emptied before the expectation, which
  // might end the test.
  items.main = new Map()
  expect(taken.join()).toBe(done)
})

it('looks a member up again whose card got no answer, and sells what is scanned meanwhile', () => {
  // This lookup leaves the member to be asked for again, as one without an answer does. That is
  // why the third code reaches `addmyidfn` with no new tap, though the field has had its turn.
  const [addmyidfn, sell_scanned] = [vi.fn(() => saleWork.askAgain('member', () => {})), vi.fn()]
  Object.assign(pos, { addmyidfn, sell_scanned })
  on_form_control_input_click(el('inputmyid'))
  Object.defineProperty(el('inputmyid'), 'offsetParent', { value: document.body })
  for (const code of ['ctoken128', '4890000101014', 'ctoken128']) handlePosBarcode(code)
  expect(addmyidfn.mock.calls).toEqual([['ctoken128'], ['ctoken128']])
  expect(sell_scanned.mock.calls).toEqual([['4890000101014']])
})

// The panel decides. On `inventory_list`, `open.codes` makes the difference: an empty list means
// that a sheet is open, though nothing has loaded yet, and `undefined` that none is.
it.each([
  [
    'a sheet, whoever may count on it and whatever was tapped before',
    'inventory_order',
    undefined,
    ['inventory_search'],
  ],
  ['a sheet that is still loading', 'inventory_list', [], ['inventory_search']],
  ['the list of sheets', 'inventory_list', undefined, ['sell_scanned']],
  ['the products again', 'chat', undefined, ['sell_scanned']],
])('with %s in sight a code is sold or counted there', (_, panel, codes, expected) => {
  const taken: string[] = []
  const take = (name: string) => ({ [name]: () => taken.push(name) })
  Object.assign(pos, take('inventory_search'), take('sell_scanned'))
  document.body.dataset.panel = panel
  open.codes = codes
  // Sets a target that the panel has to overrule: the sheets count despite `search_input`, and
  // `chat` sells despite `inventory_search`.
  el('nowinput').value = panel === 'chat' ? 'inventory_search' : 'search_input'
  handlePosBarcode('4890000101014')
  // The mark is on the body itself, which outlasts the new markup of the next test.
  delete document.body.dataset.panel
  expect(taken).toEqual(expected)
})

// The code must both appear in the field and be looked up, with its letters and space unchanged.
it('looks for the order whose number is scanned after a tap on its field', () => {
  const find_order = vi.fn()
  Object.assign(pos, { find_order })
  on_form_control_input_click(el('order_inputs'))
  // A test page has no layout, so the field would pass for hidden.
  Object.defineProperty(el('order_inputs'), 'offsetParent', { value: document.body })
  handlePosBarcode('COID 12')
  expect([el('order_inputs').value, find_order.mock.calls]).toEqual(['COID 12', [['COID 12']]])
})
