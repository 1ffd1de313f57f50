import { now_currency_price } from '../../lib/money.ts'
import { type Html, html, icon } from '../../lib/page/html.ts'
import { notice } from '../../lib/page/sure.ts'
import { both, t } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import type { Numeric } from '../../sale/types.ts'
import { hasWaybill, type OrderSummary } from '../order.ts'
import { nameOf, orderStatus, paymentStatus, shipStatus, statusLabel } from '../statuses.ts'

/** An order with the text of its shipping method, which the service sends beside it, and with its shop. */
export interface Listed extends OrderSummary {
  shiptype: string
  store_id: Numeric
}

const places = { kavo: '【Kavo】', jay: '【雀林】', mango: '【悅市】' }

/** How an order is sent, and to whom or where, on one or two lines. */
export function addressText(order: Listed): string[] {
  const { ship_type, shiptype, ship_name, ship_address } = order
  const contact = `${order.ship_tel ? `(${order.ship_tel})` : ''}${order.user_email ?? ''}`
  if (ship_type === 'mem_address') return [shiptype, `${ship_address ?? ''}${contact}`]
  const place = (Object.keys(places) as (keyof typeof places)[]).find((name) => ship_type?.startsWith(name))
  if (!place) return [`${shiptype} ${ship_name ?? ''} ${contact}`]
  return [`${places[place]}${shiptype}`, `${ship_name ?? ''}${contact}`]
}

const goesWithWaybill = (order: OrderSummary) => !!order.ship_type?.startsWith('kavo') && hasWaybill(order)
const waybillMade = ['(已創建本地交收)', '(Kavo waybill created)'] as const
const isOnline = ({ sale_type }: OrderSummary) => sale_type === 'online'
const online = ['線上', 'Online'] as const

/** The order numbers that staff have seen, by order id. Each begins with the number of the order's shop. */
const numbers = new Map<string, string>()
export const noteNumber = (id: unknown, number: string): unknown => numbers.set(String(id), number)

/** The number of an order. Without `storeId`, it is the one that staff have seen, or one of this shop. */
export const orderNumber = (id: unknown, storeId?: unknown): string =>
  storeId === undefined ? (numbers.get(String(id)) ?? orderNumber(id, store.get('store_id'))) : `CO#${storeId}${id}`

type Numbered = Pick<Listed, 'order_id' | 'store_id'>

/** Whether a code is an order's whole number, with or without “CO#”. */
export const hasNumber = (code: string) => (order: Numbered) =>
  [code, `CO#${code}`].includes(orderNumber(order.order_id, order.store_id))

/** Whether a scanned code belongs to an order: it may be the whole number, or only its last part. */
export const isCalled = (code: string) => (order: Numbered) => hasNumber(code)(order) || String(order.order_id) === code

/** Names an order, or says how many there are. */
export const whichOrders = (ids: readonly string[]): string =>
  ids.length > 1 ? t(`${ids.length} 張訂單`, `${ids.length} orders`) : orderNumber(ids[0])

/** The heading over a question about an order: staff may have another one in mind. */
export const aboutOrder = (id: unknown): string => `${notice()} ${orderNumber(id)}`

/** The text that the filter searches: everything in the row, in both languages and lower case. */
export function filterText(order: Listed): string {
  return [
    orderNumber(order.order_id, order.store_id),
    ...addressText(order),
    ...(goesWithWaybill(order) ? waybillMade : []),
    ...nameOf(orderStatus, order.order_status),
    ...(isOnline(order) ? online : []),
    order.total_price,
    ...nameOf(paymentStatus, order.payment_status),
    ...nameOf(shipStatus, order.ship_status),
    order.order_date,
  ]
    .join(' ')
    .toLowerCase()
}

/**
 * Whether an order can be ticked. Finished ones can't; those in parcel lockers have a page of their own. In a list without
 * statuses, all can.
 */
export const isSelectable = ({ order_status, ship_type }: OrderSummary): boolean =>
  !order_status || order_status === 'A' || (order_status === 'B' && ship_type !== 'tolvane_location')

export const isPresentLayout = ({ ver }: OrderSummary): boolean => Number(ver) === 3

/** The row of an order. A tap opens the order; the box ticks it. The one that was `open` last is marked. */
export function orderRow(order: Listed, ticked: boolean, open = false): Html {
  const { order_id, store_id, order_status, payment_status, ship_status, order_date, total_price } = order
  const [id, kind] = isPresentLayout(order) ? [`COID${order_id}`, 'viewhistory'] : [String(order_id), 'viewhistory_old']
  const states = [nameOf(paymentStatus, payment_status), nameOf(shipStatus, ship_status)].filter(([zh]) => zh)
  const [zh, en] = [0, 1].map((language) => states.map((state) => state[language]).join(', '))
  const made = goesWithWaybill(order) && both(...waybillMade)
  return html`<li class="order ${paymentStatus[payment_status] === paymentStatus.C && 'paid'}">
    <button class="${kind} search-result-listo${open && ' open-chat'}" id="${id}">
      <span class="what">
        <strong class="num">${orderNumber(order_id, store_id)}</strong>
        ${order_status && statusLabel(orderStatus, order_status)}
        ${isOnline(order) && html`<span class="label status blue">${both(...online)}</span>`}
      </span>
      <strong class="total num">${now_currency_price(total_price)}</strong>
      <small class="soft num">${order_date} ${zh && both(`(${zh})`, `(${en})`)}</small>
      <span class="address">${addressText(order).map((line, i) => [i > 0 && html`<br>`, line, i === 0 && made])}</span>
    </button>
    ${
      isSelectable(order) &&
      html`<button class="bare soarea selectorder ${ticked && 'selectorderok'}" role="checkbox" aria-checked="${String(ticked)}" aria-label="${orderNumber(order_id, store_id)}" data-oid="${order_id}">${icon('check')}</button>`
    }
  </li>`
}
