import { listed } from '../../lib/lists.ts'
import { fillPair } from '../../lib/page/fields.ts'
import { append, html, icon, put } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { whenNear } from '../../lib/page/near.ts'
import { el, show } from '../../lib/page/page.ts'
import { both } from '../../lib/page/texts.ts'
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

/** An order of the list, with the text that the filter looks in. */
interface Entry {
  order: Listed
  text: string
}

/** The orders that were asked for last, and what staff have done with them. */
export const list = {
  entries: [] as Entry[],
  /** Those that the filter leaves, in the list's order. */
  shown: [] as Entry[],
  /** What the filter looks for. */
  text: '',
  storeId: '',
  ticked: new Set<string>(),
  /** What was asked for last, whatever came of it: it's asked for again after each action. */
  query: undefined as Fields | undefined,
}

/** Rows that are there at once, and rows that then follow at a time. */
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

/** Shows the orders that hold a text, or all of them. */
export function getsearch_orderinfo(text: string): void {
  list.text = text
  const wanted = text.trim().toLowerCase()
  list.shown = wanted ? list.entries.filter((entry) => entry.text.includes(wanted)) : list.entries
  drawn = 0
  put(el('order_list'), html``)
  scroller().scrollTop = 0
  drawMore()
  put(el('order_count'), html`${list.query && `(${list.shown.length})`}`)
  const none = list.query ? both('沒有訂單', 'No order') : both('請選擇要查看的訂單', 'Choose which orders to see')
  put(el('order_list_none'), html`${!list.shown.length && html`${icon('receipt')}<p>${none}</p>`}`)
}

/** Shows a list, and ticks those orders of it that are named and can be. */
function take({ vela_order_list, shiptype, store_id }: Partial<Found>, ticked: readonly string[] = []): void {
  list.storeId = store_id ?? store.get('store_id')
  list.entries = listed(vela_order_list).map((summary, at) => {
    const order = { ...summary, shiptype: shiptype?.[at] ?? '' }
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
  const reply = await service.post<Found>('getshoporderlist', query, { busy: true, latest: true })
  if (reply.ok || reply.refused) modal.close('m_ol_setting')
  if (reply.ok) take(reply, ticked())
  else explain(reply)
  return reply
}

/** Lists orders. `gettype` says which; a single one that is found is opened at once. */
export async function getshoporderlist(orderid: string | number = 0, gettype = 0): Promise<void> {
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
  if (!ok || vela_order_list?.length !== 1) return
  fillPair('order_input')
  // Whoever serves a customer by now taps products, and would hit what can be done to the order.
  if (!isHere()) return
  const [order] = vela_order_list
  if (isPresentLayout(order!)) pos.viewhistory(String(order!.order_id))
  else view_older_order(String(order!.order_id))
}

/** What is ticked again, once the list could be loaded. */
let toTick: readonly string[] = []

/** After a change: the same list as it is now. What was not dealt with yet stays ticked. */
export async function reload_orders(open: readonly string[] = []): Promise<void> {
  if (!list.query) return
  toTick = open
  const { lost, refused } = await load(list.query, () => open)
  if (lost || refused) {
    // Staff would do once more what the old list doesn't show.
    take({})
    put(el('order_list_none'), html``)
    show('#orders_unread')
  }
}

/** Lists that were asked for about one customer or order. */
const searches = [-2, 89, 90, 100]

/** Staff come back to the list that they were at. The day begins with today's orders, and so does what follows a search. */
export function open_orders(): void {
  if (!list.query || searches.includes(Number(list.query.gettype))) getshoporderlist(0, 1)
  else if (!list.ticked.size) load(list.query, () => [...list.ticked])
}

/** A field that is left tells its text once more. Drawn again, the row that is being tapped would be gone. */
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
