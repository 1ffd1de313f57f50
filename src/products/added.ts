import { dialog } from '../lib/page/dialog.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { append, type Html, html } from '../lib/page/html.ts'
import { page } from '../lib/page/leaving.ts'
import { modal } from '../lib/page/modal.ts'
import { all } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import type { Reply } from '../lib/service/service.ts'
import type { StockRecord } from '../sale/types.ts'
import { barcodeOf, productTitle } from './names.ts'

/** Names a product that has come into the cart while a dialog lies over it: staff can't see that it did. */
export function tellAdded(item: StockRecord): void {
  if (modal.stack().length) toast.info(html`${t('已加入購物車：', 'Added to the cart: ')}${productTitle(item)}`, 4000)
}

/**
 * Names a product that was tapped or scanned, but isn't in the cart, and tells why. Staff may scan on without a look, so
 * the box names all that fail for the same reason until it is closed.
 */
export function tellNotAdded(item: StockRecord | undefined, { lost, reason }: Reply): void {
  if (!reason || page.leaving) return
  const why: Html = lost
    ? html`${t('未能連接服務，請檢查網絡後再試。', 'The service cannot be reached. Please check the network and try again.')}`
    : reasonFromService(reason)
  const entry = html`<li>${productTitle(item)} ${barcodeOf(item)}</li>`
  const open = all('.not_added').find(({ dataset }) => dataset.why === why.markup)
  if (open) append(open, entry)
  else
    dialog.alert(html`${why}<br>${t('未加入購物車：', 'Not added to the cart:')}
      <ul class="not_added" data-why="${why.markup}">${entry}</ul>`)
}
