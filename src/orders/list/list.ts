import { listed } from '../../lib/lists.ts'
import { fillPair } from '../../lib/page/fields.ts'
import { append, html, icon, put } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { whenNear } from '../../lib/page/near.ts'
import { el, show } from '../../lib/page/page.ts'
import { both } from '../../lib/page/texts.ts'
import { plainPhone } from '../../lib/plain-code.ts'
import { explain } from '../../lib/service/explain.ts'
import { type Fields, type Reply, service } from '../../lib/service/service.ts'
import { still } from '../../lib/still.ts'
import { store } from '../../lib/store/store.ts'
import { pos, type Row } from '../../pos.ts'
import { view_older_order } from '../detail/detail.ts'
import type { OrderSummary } from '../order.ts'
import { searchDates } from './dates.ts'
import { filterText, isPresentLayout, isSelectable, type Listed, orderRow } from './order-row.ts'

interface Found {
  total_vela_order: number
  vela_order_list: OrderSummary[] | null
  shiptype: string[] | null
  store_id: string
}

/** An order of the list, with the text that the filter searches. */
interface Entry {
  order: Listed
  text: string
}

/** The list of orders as it was loaded last, with its filter and ticks. */
export const list = {
  entries: [] as Entry[],
  /** The orders that match the filter. */
  shown: [] as Entry[],
  /** The text of the filter. */
  text: '',
  storeId: '',
  ticked: new Set<string>(),
  /** The last request for a list. It is repeated after each action, even if it failed. */
  query: undefined as Fields | undefined,
}

/** How many rows are drawn at once, and how many follow at a time. */
const [first, batch] = [7, 20]
let drawn = 0
const scroller = () => el('order_list').parentElement!

function drawMore(): void {
  const next = list.shown.slice(drawn, drawn + (drawn ? batch : first))
  drawn += next.length
  append(
    el('order_list'),
    html`${next.map(({ order }) => orderRow(order, list.storeId, list.ticked.has(String(order.order_id))))}`,
  )
  if (drawn < list.shown.length) whenNear(el('order_list_end'), scroller(), drawMore)
}

/** Shows the orders that contain a text. Without one, shows all. */
export function getsearch_orderinfo(text: string): void {
  list.text = text
  const holding = (wanted: string) => list.entries.filter((entry) => entry.text.includes(wanted))
  const found = holding(text.trim().toLowerCase())
  list.shown = found.length ? found : holding(plainPhone(text))
  drawn = 0
  put(el('order_list'), html``)
  scroller().scrollTop = 0
  drawMore()
  put(el('order_count'), html`${list.query && `(${list.shown.length})`}`)
  const none = list.query ? both('沒有訂單', 'No order') : both('請選擇要查看的訂單', 'Choose which orders to see')
  put(el('order_list_none'), html`${!list.shown.length && html`${icon('receipt')}<p>${none}</p>`}`)
}

/** Shows a list, and ticks the named orders if they can be ticked. */
function take({ vela_order_list, shiptype, store_id }: Partial<Found>, ticked: readonly string[] = []): void {
  list.storeId = store_id ?? store.get('store_id')
  const shipTexts = listed(shiptype)
  list.entries = listed(vela_order_list).map((summary, at) => {
    const order = { ...summary, shiptype: shipTexts[at] ?? '' }
    return { order, text: filterText(order, list.storeId) }
  })
  list.ticked.clear()
  for (const { order } of list.entries) {
    const id = String(order.order_id)
    if (ticked.includes(id) && isSelectable(order)) list.ticked.add(id)
  }
  show('#orders_unread', false)
  getsearch_orderinfo(el('searchorderinfo').value)
  pos.show_ticked_orders()
}

async function load(query: Fields, ticked = (): readonly string[] => []): Promise<Reply<Found>> {
  list.query = query
  // If staff open the search only while the list is loading, it stays: they type into it.
  const isSearch = modal.isOpen('m_ol_setting')
  const reply = await service.post<Found>('getshoporderlist', query, { busy: true, latest: true })
  if (isSearch && (reply.ok || reply.refused)) modal.close('m_ol_setting')
  if (reply.ok) take(reply, ticked())
  else explain(reply)
  return reply
}

/** Loads a list of orders; `gettype` says which. If it has only one order, that is opened. Gives true if it has none. */
export async function getshoporderlist(orderid: string | number = 0, gettype = 0): Promise<boolean> {
  const [start_date, end_date] = searchDates()
  const isHere = still(() => document.body.dataset.panel)
  const { ok, vela_order_list } = await load({
    orderid,
    gettype,
    order_status: el('list_order_type').value,
    start_date,
    end_date,
    ship_tel: el('order_member_input').value,
    qrcode: el('order_member_qrcode_input').value,
    store_id: store.get('store_id'),
  })
  const [order, another] = listed(vela_order_list)
  if (!ok || !order || another) return !!ok && !order
  fillPair('order_input')
  // If staff have gone on to the products, an order must not open under their finger.
  if (!isHere()) return false
  if (isPresentLayout(order)) pos.viewhistory(String(order.order_id))
  else view_older_order(String(order.order_id))
  return false
}

/** The orders to tick when the list is loaded. */
let toTick: readonly string[] = []

/** Loads the same list again after a change. Orders that are still to be done stay ticked. */
export async function reload_orders(open: readonly string[] = []): Promise<void> {
  if (!list.query) return
  toTick = open
  const { lost, refused } = await load(list.query, () => open)
  if (lost || refused) {
    // The old list doesn't show the change, and staff would make it a second time.
    take({})
    put(el('order_list_none'), html``)
    show('#orders_unread')
  }
}

/** The kinds of lists that are about one customer or order. */
const searches = [-2, 89, 90, 100]

/** Opens the orders. Staff find their last list again; at first, and after a search, they find today's orders. */
export function open_orders(): void {
  if (!list.query || searches.includes(Number(list.query.gettype))) getshoporderlist(0, 1)
  else if (!list.ticked.size) load(list.query, () => [...list.ticked])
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
  ['click', '#order_history_btn', open_orders],
  ['click', '#orders_again', () => pos.reload_orders(toTick)],
  ['input change', '#searchorderinfo, #searchorderinfos', filter],
  ['click', '#search_close', clearFilter],
]
