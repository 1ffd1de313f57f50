import { dayOf, fullDay } from '../../lib/dates.ts'
import { listed, present, wholeList } from '../../lib/lists.ts'
import { fillPair } from '../../lib/page/fields.ts'
import { append, html, icon, put, refresh } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { renewing } from '../../lib/page/moved.ts'
import { whenNear } from '../../lib/page/near.ts'
import { notLoaded } from '../../lib/page/not-loaded.ts'
import { el, keepFocus } from '../../lib/page/page.ts'
import { both } from '../../lib/page/texts.ts'
import { plainPhone } from '../../lib/plain-code.ts'
import { type Fields, type Reply, service } from '../../lib/service/service.ts'
import { newest, still } from '../../lib/still.ts'
import { store } from '../../lib/store/store.ts'
import { op, pos, type Row } from '../../pos.ts'
import { unplacedOrder } from '../../sale/unplaced.ts'
import { lastOpened, view_older_order } from '../detail/detail.ts'
import type { OrderSummary } from '../order.ts'
import { searchDates } from './dates.ts'
import { listName } from './list-name.ts'
import {
  filterText,
  isPresentLayout,
  isSelectable,
  type Listed,
  noteNumber,
  orderNumber,
  orderRow,
} from './order-row.ts'

interface Found {
  total_vela_order: number
  vela_order_list: OrderSummary[] | null
  shiptype: string[] | null
  store_id: string
}

interface Entry {
  order: Listed
  /** What the filter searches. */
  text: string
}

/** The list of orders as it was loaded last, with its filter and ticks. */
export const list = {
  entries: [] as Entry[],
  /** The orders that match the filter. */
  shown: [] as Entry[],
  /** The text of the filter. */
  text: '',
  ticked: new Set<string>(),
  /**
   * The last request for a list. It is sent again whenever the orders may have changed, unless it has found orders by a
   * customer's code, which may be valid only once.
   */
  query: undefined as Fields | undefined,
  /** What came in place of the orders, if they couldn't be loaded. */
  failure: undefined as Reply | undefined,
  /** What staff see when they next open the list: the orders since this day, today's if empty, the last list if undefined. */
  since: '' as string | undefined,
}

/** How many rows are drawn first, and how many more with each scroll. */
const [first, batch] = [7, 20]
let drawn = 0
const scroller = () => el('order_list').parentElement!

/** Draws some rows. Existing rows change only where they differ: staff may be pressing a button in them. */
function draw(from: number, to: number): void {
  const [there, open] = [el('order_list').children, lastOpened()]
  const rows = list.shown.slice(from, to).map(({ order }) => {
    const id = String(order.order_id)
    return orderRow(order, list.ticked.has(id), id === open)
  })
  drawn = from + rows.length
  const known = Math.min(rows.length, there.length - from)
  for (const [at, row] of rows.slice(0, known).entries()) refresh(there[from + at]!, row)
  append(el('order_list'), html`${rows.slice(known)}`)
  while (there.length > drawn) there[drawn]!.remove()
  if (drawn < list.shown.length) whenNear(el('order_list_end'), scroller(), () => draw(drawn, drawn + batch))
}

/** Shows the orders that contain a text, or all without one. A renewed list stays scrolled as it was. */
export function getsearch_orderinfo(text: string, isRenewed = false): void {
  list.text = text
  const holding = (wanted: string) => list.entries.filter((entry) => entry.text.includes(wanted))
  const found = holding(text.trim().toLowerCase())
  list.shown = found.length ? found : holding(plainPhone(text))
  if (!isRenewed) scroller().scrollTop = 0
  keepFocus(() => draw(0, isRenewed ? Math.max(drawn, first) : first))
  const { failure, shown } = list
  put(el('order_count'), html`${!failure && `(${shown.length})`}`)
  const none = text
    ? both(`此列表沒有包含「${text}」的訂單`, `No order in this list has “${text}”`)
    : both('沒有訂單', 'No order')
  const hint = failure ? notLoaded(failure) : !shown.length && html`${icon('receipt')}<p>${none}</p>`
  put(el('order_list_none'), html`${hint}`)
}

const idOf = ({ order }: Entry): string => String(order.order_id)

/** The orders of an answer; none if the request failed. */
function entriesOf({ vela_order_list, shiptype, store_id }: Partial<Found>): Entry[] {
  const shipTexts = wholeList<string>(shiptype)
  return wholeList<OrderSummary>(vela_order_list).flatMap((summary, at) => {
    if (!present(summary)) return []
    const shop = store_id ?? summary.store_id ?? store.get('store_id')
    const order = { ...summary, store_id: shop, shiptype: shipTexts[at] ?? '' }
    noteNumber(order.order_id, orderNumber(order.order_id, shop))
    return { order, text: filterText(order) }
  })
}

/** Each order's payment status when the list was last loaded. */
let paymentSeen = new Map<string, string>()

/** Takes the ticks off orders that can't be changed any more, or were just refunded: staff mustn't hand out their goods. */
function checkTicks(): void {
  const now = new Map(list.entries.map(({ order }) => [String(order.order_id), order]))
  for (const id of list.ticked) {
    const order = now.get(id)
    const isRefunded = order && /[DE]/.test(order.payment_status) && order.payment_status !== paymentSeen.get(id)
    if (!order || !isSelectable(order) || isRefunded) list.ticked.delete(id)
  }
  paymentSeen = new Map([...now].map(([id, { payment_status }]) => [id, payment_status]))
}

let repeat = (): unknown => undefined

/** Whether the current tap has already requested a list. If it also opens the panel, one request is enough. */
let isAsked = false

async function load(query: Fields, again: () => unknown): Promise<Reply<Found>> {
  const isRenewed = query === list.query
  if (!isRenewed) {
    list.ticked.clear()
    pos.show_ticked_orders()
  }
  list.query = query
  repeat = again
  isAsked = true
  queueMicrotask(() => (isAsked = false))
  // A search dialog that staff open while the list is loading stays open: they type into it.
  const isBoxOpen = modal.isOpen('m_ol_setting')
  const options = { busy: true, latest: true, quiet: true } as const
  const reply = await renewing('order_list', service.post<Found>('getshoporderlist', query, options))
  if (reply.over) return reply
  if (isBoxOpen) modal.close('m_ol_setting')
  list.failure = reply.ok ? undefined : reply
  list.entries = entriesOf(reply)
  if (reply.ok) checkTicks()
  put(el('order_list_name'), listName(query))
  getsearch_orderinfo(el('searchorderinfo').value, isRenewed)
  pos.show_ticked_orders()
  return reply
}

export const openOrder = (order: OrderSummary): Promise<void> =>
  (isPresentLayout(order) ? pos.viewhistory : view_older_order)(String(order.order_id))

/** Loads a list that staff have asked for. A single order is opened. Gives true if no order was found. */
async function find(query: Fields, again: () => unknown = () => find(query)): Promise<boolean> {
  list.since = undefined
  const isHere = still(() => document.body.dataset.panel)
  const { ok, vela_order_list } = await load(query, again)
  const [order, another] = listed(vela_order_list)
  if (!ok || !order || another) return !!ok && !order
  fillPair('order_input')
  // If staff have gone on to the products, an order must not open under their finger.
  if (isHere()) openOrder(order)
  return false
}

/** The kinds of lists that are about one customer or order. */
const searches = [-2, 89, 90, 100]

/** Whether the last list was a search for a customer or an order. Then the menu opens today's orders instead. */
let isSearch = false

/** The request for the list that `gettype` names. Its days are worked out each time it is sent, since “today” may be over. */
const queryFor = (
  orderid: string | number,
  gettype: number,
  order_status = el('list_order_type').value,
  days = searchDates(),
): Fields => ({
  orderid,
  gettype,
  order_status,
  get start_date() {
    return days()[0]
  },
  get end_date() {
    return days()[1]
  },
  ship_tel: el('order_member_input').value,
  qrcode: el('order_member_qrcode_input').value,
  store_id: store.get('store_id'),
})

/** Loads the list that `gettype` names. If that fails, the retry button calls `again`. */
export function getshoporderlist(orderid: string | number = 0, gettype = 0, again?: () => unknown): Promise<boolean> {
  isSearch = searches.includes(gettype)
  // What was typed for the last customer would hide the orders of this one.
  if (isSearch) fillPair('searchorderinfo')
  return find(queryFor(orderid, gettype), again)
}

/** Loads all orders since a day, or else today's, without the filters of the last search: they could hide what staff look for. */
function listSince(day: string): Promise<boolean> {
  isSearch = !!day
  if (!day) return find(queryFor(0, 1, '', () => ['', '']))
  return find(queryFor(0, 200, '', () => [day, fullDay(new Date())]))
}

/**
 * Renews a list that a customer's code has found. Such a code may be valid only once, so the list stays, and only the orders that
 * staff have ticked or opened last are loaded again, by their numbers.
 */
async function renewTouched(): Promise<boolean> {
  const touched = new Set([lastOpened(), ...list.ticked])
  const ask = async (orderid: string) => {
    const isNewest = newest(`order ${orderid}`)
    const fields = { ...list.query, orderid, gettype: -2, qrcode: '' }
    const reply = await service.post<Found>('getshoporderlist', fields, { busy: true })
    return isNewest() ? reply : undefined
  }
  const replies = await Promise.all(
    list.entries
      .map(idOf)
      .filter((id) => touched.has(id))
      .map(ask),
  )
  const now = new Map(replies.flatMap((reply) => entriesOf(reply ?? {})).map((entry) => [idOf(entry), entry]))
  list.entries = list.entries.map((entry) => now.get(idOf(entry)) ?? entry)
  checkTicks()
  getsearch_orderinfo(el('searchorderinfo').value, true)
  pos.show_ticked_orders()
  return replies.every((reply) => !reply || reply.ok)
}

/** Loads the list again. The `finished` orders lose their ticks. */
export async function reload_orders(finished: readonly string[] = []): Promise<boolean> {
  const { query, entries } = list
  const renewed = Number(query?.gettype) === 90 && entries.length ? renewTouched() : undefined
  for (const id of finished) list.ticked.delete(id)
  return renewed ?? (!!query && !!(await load(query, () => pos.reload_orders())).ok)
}

/** When staff last changed an order here, and the list was renewed for that. */
let changedAt = Number.NEGATIVE_INFINITY

/** Renews the list behind an order that has changed, so that it is ready when staff go back. */
export async function renew_behind(): Promise<void> {
  if (isAsked || list.since !== undefined) return
  changedAt = performance.now()
  if (!(await pos.reload_orders())) changedAt = Number.NEGATIVE_INFINITY
}

/**
 * Staff will look for an order that may have been placed. So when they next open the list, it begins with the day on which that
 * was sent, or with today. If several orders are missing, the earliest day counts.
 */
export function list_orders_since(sentOn = ''): void {
  // Today's date isn't kept: tomorrow, staff have probably found the order, and need the new day's list.
  const first = sentOn < fullDay(new Date()) ? dayOf(sentOn) : ''
  if (!list.since || (first && first < list.since)) list.since = first
}

/** Shows how the orders are now, whenever the list comes into sight: they change elsewhere, too. */
function renew(_: HTMLElement, { detail: from }: Event & { detail?: string }): unknown {
  if (isAsked) return
  // If staff come back from an order that they have just changed, the list is already being renewed.
  const isReady = from === 'orderdetail' && performance.now() - changedAt < 5000
  changedAt = Number.NEGATIVE_INFINITY
  if (list.since === undefined) return isReady || pos.reload_orders()
  fillPair('searchorderinfo')
  return listSince(list.since)
}

/** Whether the order in the cart may have been placed. Then the list begins with the day on which it was sent. */
export function looksForOrder(): boolean {
  const unplaced = unplacedOrder()
  if (!unplaced || unplaced.notPlaced) return false
  pos.list_orders_since(unplaced.sentOn)
  return true
}

/** Staff who open the orders from the menu are done with the last customer or order, and see today's. Other lists stay. */
export function on_order_history_btn_click(): void {
  if (!looksForOrder() && list.since === undefined && isSearch) pos.list_orders_since()
}

/**
 * A field that loses the focus reports its text again. Drawing the list for that would remove the row under the finger.
 */
const filter = ({ value }: HTMLInputElement) => value !== list.text && getsearch_orderinfo(value)

const clearFilter = () => {
  fillPair('searchorderinfo')
  getsearch_orderinfo('')
}

export const listRows: Row[] = [
  ['click', '#order_history_btn', op.on_order_history_btn_click],
  ['opened', '#orderlist', renew],
  ['click', '#order_list_none .again', () => repeat()],
  ['input change', '#searchorderinfo, #searchorderinfos', filter],
  ['click', '#search_close', clearFilter],
]
