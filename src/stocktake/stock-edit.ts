/*
 * Lets staff set a product's stock to a number they type. A click on a quantity hands the
 * product's number to the dialog's button; a click there or Enter checks the text, asks the
 * service, and updates the page once the service agrees.
 */
import { dialog } from '../lib/page/dialog.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { warn } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { change } from '../lib/service/change.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { items } from '../products/items.ts'
import { productTitle } from '../products/names.ts'
import { stockChanged } from '../products/tile.ts'

/** Names the product in the dialog to change its stock. */
function on_xchgqty_click({ dataset }: HTMLElement): void {
  el('chgqtybtn').dataset.stock_id = dataset.stock_id
  put(el('newqty_item'), productTitle(items.main.get(dataset.stock_id!)))
}

export async function on_chgqtybtn_click(): Promise<void> {
  const id = el('chgqtybtn').dataset.stock_id!
  const style_qty = el('newqty').value.trim()
  // Negative numbers and leading zeros pass, such as "-3" and "007", while "1.5", "+5" and an
  // empty field end here without a request.
  if (!/^-?\d+$/.test(style_qty)) {
    dialog.alert(t('請輸入整數的數量!', 'Please enter the quantity as a whole number!'))
    return
  }
  const forbidden = () => warn('您沒有權限更改數量', 'You do not have permission to change the quantity')
  const reply = await change('update_item_qty', { id, style_qty, my_id: store.get('my_id') }, undefined, {
    400: forbidden,
  })
  // After a refusal the dialog stays open with the typed text. A lost answer goes on, because the
  // service may have made the change.
  if (!reply.ok && !reply.lost) return
  modal.close('m_chgqty')
  // Load the products again, so that staff see whether the stock was changed.
  if (reply.lost) return pos.download_product(true)
  stockChanged(id, style_qty)
  // Fetched only after the update, so that the check below gets the new quantity.
  const item = items.main.get(id)
  if (item && id in pos.warehouse_cart_qty()) pos.check_stock_id([item])
}

export const stockEditRows: Row[] = [
  ['click', '.xchgqty', on_xchgqty_click],
  ['click', '#chgqtybtn', on_chgqtybtn_click],
  ['Enter', '#newqty, #newqtys', on_chgqtybtn_click],
]
