/*
 * Changes a product's barcode by way of a dialog. Opening it puts the stock id into `dataid` and
 * the present code into `newsku`, and saving reads both fields again, so whatever was typed,
 * scanned or supplied by the service meanwhile is what gets sent. The page's own copies change
 * only after the service has accepted the code.
 */
import { fillPair } from '../lib/page/fields.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { pos, type Row } from '../pos.ts'
import { entriesOf, renameItem } from './items.ts'
import { barcodeOf, productTitle } from './names.ts'

/** Opens the dialog for a product's barcode. The next scanned code takes the place of the present one. */
function on_chgsku_click({ dataset }: HTMLElement): void {
  el('dataid').value = dataset.id!
  // The main list comes first, then points, then add-ons, so the first entry stands for all;
  // `renameItem` later changes every one of them.
  const [item] = entriesOf(dataset.id!)
  put(el('newsku_item'), productTitle(item))
  fillPair('newsku', barcodeOf(item))
  modal.open('m_chgsku')
  pos.set_scan_target('newsku')
}

async function on_grenewsku_click(): Promise<void> {
  const reply = await service.post<{ grencode: string }>('grenewsku', {}, { busy: true })
  if (reply.ok) fillPair('newsku', String(reply.grencode))
  else explain(reply)
}

async function change_bar_code(): Promise<void> {
  const [id, newsku] = [el('dataid').value, el('newsku').value.trim()]
  const question = [
    '是否刪除此商品的條碼？之後掃描將找不到它。',
    'Remove the barcode? Scans will no longer find this product.',
  ] as const
  // Blanks alone count as empty after the trim, and only an empty code needs consent.
  if (!newsku && !(await agreedAllTheSame(t(...question)))) return
  const reply = await service.post('update_item_sku', { id, newsku }, { busy: true })
  // After a failure the dialog stays open, and scans still go to `newsku`.
  if (!reply.ok) return explain(reply)
  renameItem(id, newsku)
  for (const text of all(`.skutext[data-id="${CSS.escape(id)}"]`)) text.textContent = newsku
  modal.close('m_chgsku')
  pos.set_scan_target('search_input')
}

export const barcodeRows: Row[] = [
  ['click', '.chgsku', on_chgsku_click],
  ['click', '#grenewsku', on_grenewsku_click],
  ['click', '#chgskubtn', change_bar_code],
  ['Enter', '#newsku, #newskus', change_bar_code],
]
