import { written } from '../charges/journal.ts'
import { groupLines, withoutSold } from '../checkout/order.ts'
import { spendPayments } from '../checkout/submit.ts'
import { aDay, fullDay } from '../lib/dates.ts'
import { isOn } from '../lib/lists.ts'
import { warn } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { table } from '../lib/store/database.ts'
import { StoreFull, store } from '../lib/store/store.ts'
import { pos, run } from '../pos.ts'
import { currentCart, hasGoods, replaceCart } from '../sale/cart.ts'
import { codeOfSale } from '../sale/code.ts'
import type { OfflineOrder } from './order.ts'

/** The result of the request for one consignor's goods. `unanswered`: the service may have the order. */
export type Sent = 'unanswered' | 'accepted' | { refused: string }

/**
 * A sale in the database. A power cut loses the newest entries of the key-value store, but not these. So a sale is
 * written here first, and so is every result of its upload.
 */
interface KeptSale {
  id: string
  /** The merchant it belongs to. */
  store_id: string
  /** Missing if the sale was deleted. */
  order?: OfflineOrder
  /** The time of the deletion. */
  deleted?: number
  /** The upload results by consignor's box. A box without a result was never sent. */
  sent: Record<string, Sent>
  /** The day on which the sale's first request was sent. */
  sentOn?: string | undefined
  /** The terminal payments, by kind and number. The order's record has no place for them. */
  terminals?: Record<string, Record<string, string>>
  /** The code of the cart. If a cart still has this code at the next start, it is already sold. */
  sale_code?: string
  /** Staff know that this sale was recovered. Without this mark, a full device would tell them at each start. */
  recovered?: true
}

/** All offline sales of this device. A deleted one leaves a mark here for some days. */
const sales = table<KeptSale>('sales.db', 'sales', 'strict')

let kept = new Map<string, KeptSale>()

/** The merchant of the sales on this page. */
let merchant = ''

/** The id of a sale. Two sales may get the same code one day, but not in the same second. */
export const idOf = ({ setrand, order_date }: OfflineOrder): string => `${setrand} ${order_date}`

/** The list in the key-value store, for other versions of the app. It can only be written as a whole. */
const listed = (): readonly OfflineOrder[] => store.get('order_data').map((order) => (order ?? {}) as OfflineOrder)

/**
 * Changes that the stored list still lacks, by id; undefined is a deleted sale. They wait here because writing a long
 * list is slow, and a full device has no room for it.
 */
const unlisted = new Map<string, OfflineOrder | undefined>()

let listing: ReturnType<typeof setTimeout> | undefined

/** The device was too full to write the list. */
let isFull = false

/** All offline orders, the oldest first. An order's index is part of its number. */
export function offlineOrders(): readonly OfflineOrder[] {
  const orders = listed()
  if (!unlisted.size) return orders
  const now = new Map<string, OfflineOrder | undefined>(orders.map((order) => [idOf(order), order]))
  for (const [id, order] of unlisted) now.set(id, order)
  return [...now.values()].filter((order) => order !== undefined)
}

/** Writes the waiting changes to the list. After a sign-out in another tab, only the database keeps them. */
function writeList(): void {
  if (store.get('store_id') !== merchant) unlisted.clear()
  if (!unlisted.size) return
  isFull = true
  store.set('order_data', offlineOrders())
  isFull = false
  unlisted.clear()
}

export const isUploaded = ({ offline_status }: OfflineOrder): boolean => isOn(offline_status)

export const waitingOrders = (): OfflineOrder[] => offlineOrders().filter((order) => !isUploaded(order))

/** The order at an index of the list. A full device drops an uploaded order's goods there, but the database has them. */
export function orderAt(place: string | number): OfflineOrder | undefined {
  const order = offlineOrders()[Number(place)]
  return order && { ...kept.get(idOf(order))?.order, ...order }
}

/** The number of an order: "#2025370" is the day 2025-3-7 and the index 0. */
export const numberOf = (order: OfflineOrder, place = offlineOrders().indexOf(order)): string =>
  `#${order.order_id_offline_key ?? ''}${place}`

/** The goods of an order by consignor's box, or 0 for the shop's own. Each box is uploaded as a separate order. */
export const boxesOf = ({ cart_list }: OfflineOrder) => groupLines(cart_list ?? {}, 'box_id')

export const sentOf = (order: OfflineOrder): KeptSale['sent'] => kept.get(idOf(order))?.sent ?? {}

/** The day on which the first of these orders was sent. */
export const firstSent = (orders: readonly OfflineOrder[]): string | undefined =>
  orders.map((order) => kept.get(idOf(order))?.sentOn).sort()[0]

/** The request on its way now. It is stored as unanswered, in case of a power cut, but staff don't see that yet. */
export const underWay = { order: '', box: '' }

export const isUnderWay = (order: OfflineOrder, box: string): boolean =>
  underWay.order === idOf(order) && underWay.box === box

/** The results, without that of a request on its way. */
export const resultsOf = (order: OfflineOrder): KeptSale['sent'] =>
  Object.fromEntries(Object.entries(sentOf(order)).filter(([box]) => !isUnderWay(order, box)))

/** Whether the service still has to get a consignor's goods: it may have them by now, and staff may have deleted the order. */
export function isToSend(order: OfflineOrder, box: string): boolean {
  const sale = kept.get(idOf(order))
  return !sale?.deleted && sale?.sent[box] !== 'accepted'
}

export const terminalPaymentsOf = (order: OfflineOrder): [number: string, amount: string][] =>
  Object.values(kept.get(idOf(order))?.terminals ?? {}).flatMap(Object.entries)

async function keep(sale: KeptSale): Promise<void> {
  await sales.set(sale.id, sale)
  kept.set(sale.id, sale)
}

/** Adds a sale to the queue. Once this has ended, the sale is safe. If it fails, nothing of the sale is left. */
export async function append(
  order: OfflineOrder,
  more: Pick<KeptSale, 'sent' | 'sentOn' | 'terminals'>,
): Promise<void> {
  // If the device was full, try again first: this throws, and staff are told to make room.
  if (isFull) writeList()
  const sale = { id: idOf(order), store_id: store.get('store_id'), sale_code: codeOfSale(), order, ...more }
  await keep(sale)
  if (!(await sales.has(sale.id))) {
    kept.delete(sale.id)
    await sales.remove(sale.id)
    throw new StoreFull('sales')
  }
  unlisted.set(sale.id, order)
  // Writing a long list may take an old tablet a second. Do it later, when no customer waits.
  clearTimeout(listing)
  listing = setTimeout(run, 30_000, [writeList])
}

/**
 * Stores the results of an order's requests in the database. Before a request is sent, it is stored as unanswered. The
 * list is updated by the next `reconcile`.
 */
export async function note(order: OfflineOrder, what: Record<string, Sent | undefined>): Promise<void> {
  const id = idOf(order)
  const add = (more: typeof what): KeptSale => {
    const before = kept.get(id) ?? { id, store_id: store.get('store_id'), sent: {} }
    const states = Object.entries({ ...before.sent, ...more }).filter(([, state]) => state)
    const sent = Object.fromEntries(states) as KeptSale['sent']
    const whole = boxesOf(order).every(([box]) => sent[box] === 'accepted')
    const sentOn = before.sentOn ?? fullDay(new Date())
    const sale = { ...before, order: whole ? { ...order, offline_status: 1 } : order, sent, sentOn }
    kept.set(id, sale)
    return sale
  }
  // Update `kept` before the database, so that a result that comes meanwhile doesn't replace this one.
  add(what)
  // In another tab, staff may have marked a part of the sale as uploaded.
  const known = Object.entries((await sales.get(id))?.sent ?? {})
  await sales.set(id, add(Object.fromEntries(known.filter(([, state]) => state === 'accepted'))))
}

/**
 * Deletes the uploaded orders, but for the newest `left`. The database remembers that for some days: a power cut may
 * bring them back into the list.
 */
export async function forgetUploaded(left = 0): Promise<void> {
  const uploaded = offlineOrders().filter(isUploaded).map(idOf)
  const done = uploaded.slice(0, Math.max(0, uploaded.length - left))
  if (!done.length) return
  const none = { store_id: store.get('store_id'), sent: {}, deleted: Date.now() }
  const gone = done.map((id): [string, KeptSale] => [id, { id, ...none }])
  await sales.setAll(gone)
  kept = new Map([...kept, ...gone])
  for (const id of done) unlisted.set(id, undefined)
  run([writeList])
}

/** The time of a sale with leading zeros, so that it can be sorted as a text. */
const sortable = ({ order }: KeptSale): string =>
  (order?.order_date ?? '').replace(/\d+/g, (one) => one.padStart(4, '0'))

/** Corrects the stored list to match the database, and gives back the orders that were missing from the list. */
export async function reconcile(): Promise<OfflineOrder[]> {
  const own = (await sales.all()).filter(({ store_id }) => store_id === store.get('store_id'))
  own.sort((one, other) => (sortable(one) < sortable(other) ? -1 : 1))
  kept = new Map(own.map((sale) => [sale.id, sale]))
  const queue = new Map(offlineOrders().map((order) => [idOf(order), order]))
  for (const [id, order] of queue) {
    const sale = kept.get(id)
    // Another version of the app may have uploaded it. That version marks it only in the list.
    if (!sale || (sale.order && isUploaded(order))) continue
    if (JSON.stringify(sale.order) !== JSON.stringify(order)) unlisted.set(id, sale.order)
  }
  const lost = own.flatMap(({ id, order }) => (order && !queue.has(id) ? order : []))
  for (const order of lost) unlisted.set(idOf(order), order)
  run([writeList])
  return lost
}

/** Clears the cart of a sale that is already in the queue: the page was closed just before it could do that. */
function endWrittenSale(): void {
  const code = hasGoods(currentCart()) && store.get('sale_code')
  const sale = [...kept.values()].find(({ sale_code }) => code && sale_code === code)
  if (!sale?.order) return
  spendPayments({ voucher_array: sale.order.voucher_array, use_macaupass_ecr_payment_array: sale.terminals })
  const left = withoutSold(currentCart(), sale.order.cart_list)
  pos.cleancart()
  if (hasGoods(left)) replaceCart(left)
}

/** Tells staff if the list can't be read. Its text is kept under another key, and selling goes on. */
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

/** Writes the list before a sign-out. Otherwise the next start would report its sales as recovered. */
export const list_offline_orders = (): void => run([writeList])

/** At the start, restores sales that the list has lost through a power cut or an unreadable text. */
export async function restore_offline_orders(): Promise<void> {
  merchant = store.get('store_id')
  tellUnreadable()
  // A tablet may stop a hidden page.
  for (const event of ['visibilitychange', 'pagehide']) window.addEventListener(event, writeList)
  // If a power cut has lost payments, they are restored, and the page is loaded again. Wait for that.
  await written()
  const stillListed = new Set(listed().map(idOf))
  const lost = await reconcile()
  // Delete old orders only now, before staff use the list: it changes the numbers of the others.
  if (!waitingOrders().length) await forgetUploaded(200)
  // Deleted sales are remembered for some days: after a power cut, the list may still have them.
  const isOver = ({ id, order, deleted = 0 }: KeptSale) =>
    !order && !stillListed.has(id) && deleted < Date.now() - 7 * aDay
  await sales.remove(...[...kept.values()].filter(isOver).map(({ id }) => id))
  pos.show_offline_state()
  endWrittenSale()
  const news = lost.map((order) => kept.get(idOf(order))!).filter(({ order, recovered }) => order && !recovered)
  if (!news.length) return
  await Promise.all(news.map((sale) => keep({ ...sale, recovered: true })))
  toast.warning(t(`已取回 ${news.length} 張離線訂單。`, `${news.length} offline orders were recovered.`), 5000)
}
