/*
 * Fills a dialog with the products of one order, which staff open from a button in the list or
 * which a push message has left in the store. Both ways lead to gettolvaneorder, which opens the
 * dialog with an empty list, asks the service and then draws one row for each product line.
 */
import { listed } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { isWaiting } from '../lib/page/covers.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { html, put } from '../lib/page/html.ts'
import { goTo } from '../lib/page/leaving.ts'
import { modal } from '../lib/page/modal.ts'
import { el, setText } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { fromOlder, pageOf } from '../orders/detail/order-line.ts'
import type { LegacyLine } from '../orders/order.ts'
import type { Row } from '../pos.ts'
import { itemPicture } from '../products/pictures.ts'
import { takeClickedOrder } from '../sign-in/order-message.ts'
import { board } from './board.ts'
import { numberOf } from './order.ts'
import { changeBoard } from './show-board.ts'

/**
 * The name joins item_name and item_style without a space. It is a link only if pageOf gives a
 * page for the product, otherwise plain bold text.
 */
function lineRow(line: LegacyLine, host: string) {
  const page = pageOf(host, line.item_code)
  const name = `${line.item_name}${line.item_style ?? ''}`
  return html`<li>
    <img src="${itemPicture(line.item_thumb, 60)}" width="60" height="60" alt="">
    <div>
      ${line.arr_date && html`<span class="label">＊${line.arr_date}＊</span>`}
      ${page ? html`<a href="${page}" target="_blank" rel="noopener">${name}</a>` : html`<b>${name}</b>`}
      <small class="soft">${line.item_code}</small>
      <span>${both('價格', 'Price')} $${line.item_price}　${both('數量:', 'Quantity:')}\u00a0<b>${line.item_qty}</b></span>
    </div>
    <strong class="num">${now_currency_price(fromOlder(line).item_subtotal)}</strong>
  </li>`
}

/** Shows an order's products, even if the list on the screen lacks the order. */
async function gettolvaneorder(order_id: string): Promise<void> {
  // Without the order on the board its store_id is unknown, so the heading falls back to the bare
  // id, such as #7.
  const order = board.orders.find((one) => one.order_id === order_id)
  changeBoard({ opened: order_id })
  setText('#order_number', order ? numberOf(order) : `#${order_id}`)
  // Empty the list before the dialog opens, or the last order's products would stand under the new
  // number until the answer comes.
  put(el('orderdetaillist'), html``)
  modal.open('orderdetailarea')
  const reply = await service.post<{ order_product: LegacyLine[] | null; store_url: string }>(
    'gettolvaneorder',
    { order_id },
    { busy: true, latest: true },
  )
  // Stop before drawing, so the list stays as empty as it was made above.
  if (reply.lost || reply.over) return
  const lines = listed(reply.order_product)
  // Status 300 gets a text of its own in place of the service's reason. It is shown only if the
  // reply isn't ok.
  const missing = reply.status === 300 ? t('找不到此訂單', 'Order not found') : reply.reason
  put(
    el('orderdetaillist'),
    reply.ok
      ? html`${lines.map((line) => lineRow(line, reply.store_url ?? ''))}`
      : html`<li class="notice">${reasonFromService(missing)}</li>`,
  )
}

/** Opens the order of a push message. Staff who also sell are led to the sales screen, which shows more. */
export function openClickedOrder(): void {
  const id = store.get('click_order')
  // Don't leave the page while a batch is running. The next page will open the order.
  if (!id || isWaiting()) return
  // The stored role is compared as text. Any other role leaves without takeClickedOrder, so this
  // function doesn't touch the stored id on that way.
  if (store.get('role_id') === '10') {
    takeClickedOrder()
    gettolvaneorder(id)
  } else goTo('index')
}

export const detailRows: Row[] = [['click', '.viewhistory', ({ dataset }) => gettolvaneorder(dataset.id!)]]
