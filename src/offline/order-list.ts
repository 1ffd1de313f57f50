/*
 * Lists the offline sales with their upload state, and works out that state for the detail panel
 * too. A sale is sent as one request for each consignor, so `requestState` describes a single
 * request and `uploadState` sums up the results of all of them. Both return the same shape, which
 * lets the panel show a whole sale or a part of it in the same way.
 */
import { now_currency_price } from '../lib/money.ts'
import { Deferred, type Html, html, icon, putList } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import type { Row } from '../pos.ts'
import { type OfflineOrder, receiptNumber, totalPaid } from './order.ts'
import { boxesOf, isUploaded, numberOf, offlineOrders, resultsOf, type Sent } from './queue.ts'

export interface UploadState {
  label: Html
  /** The reason for a refusal, in the service's words. */
  refused?: string
  /**
   * Set when a request went out and no answer came, so the order may or may not exist.
   */
  unanswered?: boolean
}

const label = (colour: string, zh: string, en: string): Html =>
  html`<span class="label status ${colour}">${both(zh, en)}</span>`

/** The state of one request. A sale needs a request for each consignor's goods. */
export function requestState(sent?: Sent): UploadState {
  if (sent === 'accepted') return { label: label('green', '已上傳', 'Uploaded') }
  if (sent === 'unanswered') return { label: label('red', '未上傳: 沒有回應', 'No answer'), unanswered: true }
  if (sent) return { label: label('red', '未上傳: 被拒絕', 'Refused'), refused: sent.refused }
  return { label: label('grey', '未上傳', 'Not uploaded') }
}

/**
 * The order of the checks decides what staff see: uploaded first, then a sale without goods, then
 * refusals, then missing answers. A sale that matches none of these is simply not uploaded.
 */
export function uploadState(order: OfflineOrder): UploadState {
  if (isUploaded(order)) return requestState('accepted')
  if (!boxesOf(order).length) {
    const reason = t('訂單沒有商品，不能上傳。', 'The order has no goods and cannot be uploaded.')
    return { label: label('red', '未上傳', 'Not uploaded'), refused: reason }
  }
  const states = Object.values(resultsOf(order))
  const reasons = states.flatMap((state) => (typeof state === 'object' ? state.refused : []))
  // A refusal outweighs a missing answer, and equal reasons appear once: two parts refused with
  // the same text and a third unanswered give “Refused” with one line.
  if (reasons.length) return requestState({ refused: [...new Set(reasons)].join('\n') })
  return requestState(states.includes('unanswered') ? 'unanswered' : undefined)
}

const row = (order: OfflineOrder, place: number): Html => {
  const state = uploadState(order)
  return html`<li class="order">
    <button class="viewhistory_offline search-result-listo" id="COID_offline_${place}" data-key="${place}" data-navigation-target="orderdetail_offline">
      <span class="what"><strong class="num">${numberOf(order, place)}</strong> ${state.label}</span>
      <strong class="total num">${now_currency_price(totalPaid(order))}</strong>
      <small class="soft num">${order.order_date} ${both('(已付款, 已發貨)', '(Paid, Shipped)')}</small>
      <span class="address"><span class="num">${receiptNumber(order)}</span><br>${order.shop_name} ${both('線下顧客', 'offline customers')}</span>
      ${state.refused && html`<small class="bad">${state.refused}</small>`}
    </button>
  </li>`
}

/** Lists all offline orders, the newest last: an order's number ends with its index. */
export function show_offline_orders(): void {
  const list = el('order_list_offline')
  // `place` must be the index in the full queue, because the row's id, key and number come from
  // it. Filtering or sorting before this step would make rows open the wrong order.
  const rows = offlineOrders().map((order, place) => new Deferred(() => row(order, place)))
  const none = html`<li class="hint">${icon('receipt')}${both('沒有訂單', 'No order')}</li>`
  putList(list, rows.length ? rows : [none])
}

export const offlineOrderListRows: Row[] = [['opened', '#orderlist_offline', show_offline_orders]]
