import { written } from '../charges/journal.ts'
import { groupLines, withoutSold } from '../checkout/order.ts'
import { settle } from '../checkout/submit.ts'
import { aDay } from '../lib/dates.ts'
import { isOn } from '../lib/lists.ts'
import { warn } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { table } from '../lib/store/database.ts'
import { StoreFull, screen, store } from '../lib/store/store.ts'
import { op, pos, run } from '../pos.ts'
import { currentCart, hasGoods, replaceCart } from '../sale/cart.ts'
import { codeOfSale } from '../sale/code.ts'
import type { OfflineOrder } from './order.ts'

/** What became of the request for one box. Without an answer the service may have the order or not. */
export type Sent = 'unanswered' | 'accepted' | { refused: string }

/**
 * A sale as the database has it. After a power cut the newest writes to the key-value store are gone, and these are
 * there: so a sale is written here first, and what becomes of it before anything else happens.
 */
export interface KeptSale {
  id: string
  /** The merchant it belongs to. */
  store_id: string
  /** None once staff have deleted it. */
  order?: OfflineOrder
  /** When that was. */
  deleted?: number
  /** By box number. What isn't here was never sent. */
  sent: Record<string, Sent>
  /** What was paid on a terminal, by kind and number. The order's own record has no place for it. */
  terminals?: Record<string, Record<string, string>>
  /** The cart's own code, by which it is known should it still be there. */
  sale_code?: string
  /** Staff were told that it was missing from the list. On a full device it stays so. */
  recovered?: true
}

/** Sales that no service knows yet. */
const sales = table<KeptSale>('sales.db', 'sales', 'strict')

let kept = new Map<string, KeptSale>()

/** Whose sales this page has made. */
let merchant = ''

/** Codes alone could meet one day; a code and its second don't. */
export const idOf = ({ setrand, order_date }: OfflineOrder): string => `${setrand} ${order_date}`

/** What other tabs and versions of the app know. The list is long and written as a whole. */
const listed = (): readonly OfflineOrder[] => store.get('order_data').map((order) => (order ?? {}) as OfflineOrder)

/**
 * What the list doesn't say yet, by id: no customer waits for that, and a full device has no room for it. Nothing stands
 * for a sale that was deleted.
 */
const unlisted = new Map<string, OfflineOrder | undefined>()

let listing: ReturnType<typeof setTimeout> | undefined

/** The list has no room for what it doesn't say yet. */
let isFull = false

/** The waiting orders, oldest first. Staff know them by their places. */
export function offlineOrders(): readonly OfflineOrder[] {
  const orders = listed()
  if (!unlisted.size) return orders
  const now = new Map<string, OfflineOrder | undefined>(orders.map((order) => [idOf(order), order]))
  for (const [id, order] of unlisted) {
    const before = now.get(id)
    // Another tab may have uploaded it meanwhile.
    if (!order || !before || !isUploaded(before)) now.set(id, order)
  }
  return [...now.values()].filter((order) => order !== undefined)
}

/** Brings the list up to date. Of a merchant who has signed out, in another tab too, the database keeps the sales. */
function listSales(): void {
  if (store.get('store_id') !== merchant) unlisted.clear()
  if (!unlisted.size) return
  isFull = true
  store.set('order_data', offlineOrders())
  isFull = false
  unlisted.clear()
}

export const isUploaded = ({ offline_status }: OfflineOrder): boolean => isOn(offline_status)

export const waitingOrders = (): OfflineOrder[] => offlineOrders().filter((order) => !isUploaded(order))

/** "#2025370": the day, and the place in the list. */
export const numberOf = (order: OfflineOrder, place = offlineOrders().indexOf(order)): string =>
  `#${order.order_id_offline_key ?? ''}${place}`

/** The goods of an order by the box that they are kept in; each box has a request of its own. */
export const boxesOf = ({ cart_list }: OfflineOrder) => groupLines(cart_list ?? {}, 'box_id')

/** How far the upload of an order has got. */
export const sentOf = (order: OfflineOrder): KeptSale['sent'] => kept.get(idOf(order))?.sent ?? {}

/** What of an order was paid on a terminal: number and amount. */
export const terminalPaymentsOf = (order: OfflineOrder): [number: string, amount: string][] =>
  Object.values(kept.get(idOf(order))?.terminals ?? {}).flatMap(Object.entries)

async function keep(sale: KeptSale): Promise<void> {
  await sales.set(sale.id, sale)
  kept.set(sale.id, sale)
}

/** Adds a sale to the queue. When this is done it is safe; if it fails, there is nothing of it. */
export async function append(order: OfflineOrder, more: Pick<KeptSale, 'sent' | 'terminals'>): Promise<void> {
  // Where the list had no room for the sales before, staff make some first.
  if (isFull) listSales()
  const sale = { id: idOf(order), store_id: store.get('store_id'), sale_code: codeOfSale(), order, ...more }
  await keep(sale)
  if (!(await sales.has(sale.id))) {
    kept.delete(sale.id)
    await sales.remove(sale.id)
    throw new StoreFull('sales')
  }
  unlisted.set(sale.id, order)
  // To write a long list may hold up an old tablet for a second: not while customers queue.
  clearTimeout(listing)
  listing = setTimeout(run, 30_000, [listSales])
}

/**
 * Writes down what became of an order's requests, or that one is about to leave. The queue learns of it with the next
 * `reconcile`: it is long, and written as a whole.
 */
export async function note(order: OfflineOrder, what: Record<string, Sent | undefined>): Promise<void> {
  const before = kept.get(idOf(order)) ?? { id: idOf(order), store_id: store.get('store_id'), sent: {} }
  const states = Object.entries({ ...before.sent, ...what }).filter(([, state]) => state)
  const sent = Object.fromEntries(states) as KeptSale['sent']
  const whole = boxesOf(order).every(([box]) => sent[box] === 'accepted')
  await keep({ ...before, order: whole ? { ...order, offline_status: 1 } : order, sent })
}

/** Deletes the orders that the service has. The database remembers that, until the other store has surely forgotten them. */
export async function forgetUploaded(): Promise<void> {
  const done = offlineOrders().filter(isUploaded)
  const none = { store_id: store.get('store_id'), sent: {}, deleted: Date.now() }
  await Promise.all(done.map((order) => keep({ id: idOf(order), ...none })))
  for (const order of done) unlisted.set(idOf(order), undefined)
  run([listSales])
}

/** Local times lack their zeros; with them they sort as texts. */
const sortable = ({ order }: KeptSale): string =>
  (order?.order_date ?? '').replace(/\d+/g, (one) => one.padStart(4, '0'))

/** Brings the queue in line with the database, and gives back the orders that only that still had. */
export async function reconcile(): Promise<OfflineOrder[]> {
  const own = (await sales.all()).filter(({ store_id }) => store_id === store.get('store_id'))
  own.sort((one, other) => (sortable(one) < sortable(other) ? -1 : 1))
  kept = new Map(own.map((sale) => [sale.id, sale]))
  const queue = new Map(offlineOrders().map((order) => [idOf(order), order]))
  for (const [id, order] of queue) {
    const sale = kept.get(id)
    // Another version of the app may have uploaded it, and marked it here alone.
    if (!sale || (sale.order && isUploaded(order))) continue
    if (JSON.stringify(sale.order) !== JSON.stringify(order)) unlisted.set(id, sale.order)
  }
  const lost = own.flatMap(({ id, order }) => (order && !queue.has(id) ? order : []))
  for (const order of lost) unlisted.set(idOf(order), order)
  run([listSales])
  return lost
}

/** The page may go between the writing down of a sale and the clearing of its cart. */
function endWrittenSale(): void {
  const code = hasGoods(currentCart()) && store.get('sale_code')
  const sale = [...kept.values()].find(({ sale_code }) => code && sale_code === code)
  if (!sale?.order) return
  settle({ voucher_array: sale.order.voucher_array, use_macaupass_ecr_payment_array: sale.terminals })
  const left = withoutSold(currentCart(), sale.order.cart_list)
  pos.cleancart()
  if (hasGoods(left)) replaceCart(left)
}

/** What another tab has listed is its own from then on: once uploaded and deleted there, it would be back as waiting. */
function leaveListed(): void {
  for (const id of listed().map(idOf)) {
    const order = unlisted.get(id)
    if (order && !isUploaded(order)) unlisted.delete(id)
  }
}

/** Tells of a record that nobody can read. Its text is put aside when it is first looked at, and stops nothing. */
function tellUnreadable(): void {
  const aside = () => store.has('unreadable_order_data')
  const known = aside()
  offlineOrders()
  if (known || !aside()) return
  warn(
    '部分離線訂單的記錄未能讀取，已另行保存在此裝置。請勿清除瀏覽器資料，並聯絡技術支援。',
    'Some offline orders cannot be read. They are kept aside on this device: do not clear the browser’s data, and call support.',
  )
}

/** Before a sign-out: what is only in the database would be told as recovered at the next start. */
export const list_offline_orders = (): void => run([listSales])

/** At the start: takes back what a power cut or an unreadable record has taken from the queue. */
export async function restore_offline_orders(): Promise<void> {
  merchant = store.get('store_id')
  tellUnreadable()
  // Another tab may still be uploading.
  window.addEventListener('storage', ({ key }) => {
    if (key === `${screen.mark}order_data`) run([leaveListed, op.offline_orders_changed])
  })
  // A tablet may stop a page that is out of sight, and another tab looks for all sales in the list.
  for (const event of ['visibilitychange', 'pagehide']) window.addEventListener(event, listSales)
  // Where a power cut has taken the newest, the page begins anew first.
  await written()
  const stillListed = new Set(listed().map(idOf))
  const lost = await reconcile()
  // A power cut may bring the list back as it was.
  const isOver = ({ id, order, deleted = 0 }: KeptSale) =>
    !order && !stillListed.has(id) && deleted < Date.now() - 7 * aDay
  for (const sale of kept.values()) if (isOver(sale)) await sales.remove(sale.id)
  pos.show_offline_state()
  endWrittenSale()
  const news = lost.map((order) => kept.get(idOf(order))!).filter(({ recovered }) => !recovered)
  if (!news.length) return
  await Promise.all(news.map((sale) => keep({ ...sale, recovered: true })))
  toast.warning(t(`已取回 ${news.length} 張離線訂單。`, `${news.length} offline orders were recovered.`), 5000)
}
