/*
 * Clicks from a rendered tile through to the dialog, to see that a barcode stored as the text
 * `null` reaches neither.
 */
import { expect, it } from 'vitest'
import { append, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { showFragments, silent } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { barcodeRows } from './barcode.ts'
import { type Item, items } from './items.ts'
import { product_tile } from './tile.ts'

it('shows no barcode for a product that has none, on its tile and in the dialog to change it', () => {
  const item = { id: '1', item_name: '茶', sub_name: '', sub_sku: 'T1', sub_barcode: 'null' } as Item
  items.main = new Map([['1', item]])
  Object.assign(pos, silent('set_scan_target'))
  put(document.body, html`<div id="products"></div>`)
  append(el('products'), product_tile(item, 'main'))
  // Added after the `put` above, which replaces all that the body holds.
  showFragments('products/dialogs')
  listen(barcodeRows)
  document.querySelector<HTMLElement>('.chgsku')!.click()
  // The tile is left with the SKU `T1` alone, and the field is empty.
  expect([document.querySelector('.code')!.textContent.trim(), el('newsku').value]).toEqual(['T1', ''])
})
