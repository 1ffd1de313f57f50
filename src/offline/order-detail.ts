/*
 * Draws one offline sale in the detail panel, found by its index in the queue. A click on a list
 * row leaves that index on `reprint_offline`, and the opening of the panel reads it from there. A
 * waiting sale with goods of several consignors gets a heading and a state for each part; any
 * other sale gets one state and one list. Lines and amounts are first mapped to the fields of past
 * orders, so that the same functions can draw both.
 */
import { english } from '../checkout/method-names.ts'
import { now_currency_price } from '../lib/money.ts'
import { type Content, type Html, html, icon, put } from '../lib/page/html.ts'
import { all, el, setText, show } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { amountRows } from '../orders/detail/amount-rows.ts'
import { orderLine } from '../orders/detail/order-line.ts'
import type { OrderLine } from '../orders/order.ts'
import { pos, type Row } from '../pos.ts'
import type { Cart, CartLine } from '../sale/types.ts'
import { amountsOf, type OfflineOrder, receiptNumber } from './order.ts'
import { requestState, type UploadState, uploadState } from './order-list.ts'
import {
  boxesOf,
  firstSent,
  isToSend,
  isUnderWay,
  isUploaded,
  numberOf,
  orderAt,
  resultsOf,
  terminalPaymentsOf,
} from './queue.ts'

/**
 * The spread keeps the cart line's own fields and adds the names that an order line uses. The cast
 * goes through `unknown`, so the compiler won't notice if `orderLine` needs a field that is
 * missing here.
 */
const asOrderLine = (line: CartLine): OrderLine =>
  ({ ...line, item_subname: line.sub_name, item_thumb: line.item_img, cs_id: 0 }) as unknown as OrderLine

/** Each payment method with its amount, and the numbers of terminal payments. */
const payments = (order: OfflineOrder): Html[] => [
  ...Object.entries(order.pay_array ?? {}).map(
    ([method, paid]) => html`${both(method, english(method))}[${now_currency_price(paid)}] `,
  ),
  ...terminalPaymentsOf(order).map(([number, paid]) => html`<br>#${number} ${now_currency_price(paid)}`),
]

/** Why an order isn't uploaded, if there is more to say than its state. */
const trouble = ({ refused, unanswered }: UploadState): Content =>
  refused ??
  (unanswered &&
    both(
      '此訂單曾上傳，但沒有收到回應，可能已經成立。請在訂單履歷查看。',
      'This order was sent and no answer came, so the order may already exist. Please check the order history.',
    ))

/** Whether a waiting sale is uploaded as several orders. Then each of them shows its own state. */
const isInParts = (order: OfflineOrder): boolean => !isUploaded(order) && boxesOf(order).length > 1

/**
 * Fills in the state of the whole sale. The reason is written in any case, but its box stays
 * hidden if there is none, or if the sale is in parts, whose headings give their own reasons.
 */
function drawUpload(order: OfflineOrder, key: string): void {
  const state = uploadState(order)
  // Only a sale without an answer may already exist at the service, so its orders are asked for
  // from the time this one was first sent.
  if (state.unanswered) pos.list_orders_since(firstSent([order]))
  put(el('upload_state_offline'), state.label)
  put(el('upload_reason_offline'), html`${trouble(state)}`)
  show('#upload_trouble_offline', !!trouble(state) && !isInParts(order))
  el('order_stands').dataset.key = key
}

/** The heading above the goods of one consignor, which are uploaded as a separate order. */
function partHeading(order: OfflineOrder, key: string, box: string): Html {
  const state = requestState(resultsOf(order)[box])
  const settle = html`<button class="order_stands" data-key="${key}" data-box="${box}">
    ${icon('check')}${both('已成立，無須再上傳', 'Order exists: don’t upload again')}
  </button>`
  // The button is left out for a part that needs no sending or is being sent at this moment.
  return html`<tr><th class="part" colspan="3"><div class="row">
    <p>${state.label} ${trouble(state)}</p>
    ${isToSend(order, box) && !isUnderWay(order, box) && settle}
  </div></th></tr>`
}

function goods(order: OfflineOrder, key: string): Html[] {
  const rows = (cart: Cart) => Object.values(cart).map((line) => orderLine(asOrderLine(line)))
  // Once everything is uploaded the parts no longer matter, so even a sale with several consignors
  // becomes one plain list.
  if (!isInParts(order)) return rows(order.cart_list ?? {})
  return boxesOf(order).flatMap(([box, lines]) => [partHeading(order, key, box), ...rows(lines)])
}

/** Shows an offline order. `key` is its index in `offlineOrders`. */
export function viewhistory_offline(key: string | number): void {
  const place = Number(key)
  const order = orderAt(place)
  for (const row of all('.search-result-listo')) row.classList.toggle('open-chat', row.id === `COID_offline_${place}`)
  show('#orderempty_offline', !order)
  show('.order_detail_offline_area', !!order)
  setText('#orderid_text_offline', order ? numberOf(order, place) : '')
  setText('#receipt_number_offline', order && receiptNumber(order))
  setText('#order_date_offline', order?.order_date)
  // Cleared before the early return. Otherwise the state of the order shown before would stay when
  // there is no order at this index.
  put(el('upload_state_offline'), html``)
  if (!order) return

  drawUpload(order, String(place))
  el('reprint_offline').dataset.key = String(place)
  put(el('getstaff_offline'), html`${both('操作員', 'Staff')}: ${order.staffmail}`)
  put(el('member_info_offline'), html`${both('會員', 'Member')}: ${order.offline_ship_tel}`)
  put(el('pay_way_text_offline'), html`${payments(order)}`)
  put(el('product_list_offline'), html`${goods(order, String(place))}`)
  put(el('productlistfooter_offline'), html`${amountRows(amountsOf(order))}`)
  pos.star_display(numberOf(order, place))
}

/**
 * The click only stores the key; the drawing waits until the panel opens.
 */
export const offlineOrderDetailRows: Row[] = [
  ['click', '.viewhistory_offline', ({ dataset }) => (el('reprint_offline').dataset.key = dataset.key)],
  ['opened', '#orderdetail_offline', () => viewhistory_offline(el('reprint_offline').dataset.key!)],
]
