import { partOf } from '../checkout/order.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { page } from '../lib/page/leaving.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { agreedAllTheSame, sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { type Fields, service } from '../lib/service/service.ts'
import { pos, type Row } from '../pos.ts'
import { productNames } from '../products/names.ts'
import { type OfflineOrder, totalPaid } from './order.ts'
import { viewhistory_offline } from './order-detail.ts'
import { show_offline_orders, uploadState } from './order-list.ts'
import {
  boxesOf,
  firstSent,
  forgetUploaded,
  idOf,
  isToSend,
  isUploaded,
  note,
  numberOf,
  offlineOrders,
  reconcile,
  sentOf,
  underWay,
  waitingOrders,
} from './queue.ts'

/** The request for one consignor's goods. */
interface UploadEntry {
  order: OfflineOrder
  box: string
  fields: Fields
}

/** The requests that are still to be sent. */
const checkout_order_data_array = (): UploadEntry[] =>
  waitingOrders().flatMap((order) =>
    boxesOf(order)
      .map(([box, lines], at) => {
        const cart_list = Object.values(lines).map((line) => ({ ...line, box_id: box }))
        return { order, box, fields: { ...partOf(order, at), cart_list, offline_val: '1' } }
      })
      .filter(({ box }) => isToSend(order, box)),
  )

const named = (order: OfflineOrder): string =>
  `${numberOf(order)} (${order.order_date}, $${totalPaid(order).toFixed(2)})`

const isUnanswered = (order: OfflineOrder): boolean => Object.values(sentOf(order)).includes('unanswered')

/** Some goods of an order, by which staff find it in the order history. Its total may be split there. */
const goodsIn = (boxes: ReturnType<typeof boxesOf>): string =>
  boxes
    .flatMap(([, lines]) => Object.values(lines))
    .map((line) => `${t(...productNames(line))} × ${line.item_qty}`)
    .slice(0, 5)
    .join('\n')

/** Asks staff before orders are sent again whose answers were lost: they may exist already. */
async function mayBeRepeated(orders: readonly OfflineOrder[]): Promise<boolean> {
  if (!orders.length) return true
  pos.list_orders_since(firstSent(orders))
  const unanswered = (order: OfflineOrder) => boxesOf(order).filter(([box]) => sentOf(order)[box] === 'unanswered')
  const list = orders.map((order) => `${named(order)}\n${goodsIn(unanswered(order))}`).join('\n')
  const zh = `以下訂單曾經上傳，但沒有收到回應，可能已經成立。請先在訂單履歷查看：\n${list}\n\n全部都沒有，再次上傳？如有已成立的，請按取消，然後打開該離線訂單並按「已成立」。`
  const en = `These orders were sent before and no answer came, so they may already exist. Check the order history first:\n${list}\n\nUpload them again, if none of them is there? If one is, cancel, open that offline order and press “Order exists”.`
  return agreedAllTheSame(t(zh, en))
}

/** Whether the service can be reached. This is checked before an upload, and after each lost answer. */
const isThere = async (quiet: boolean): Promise<boolean> => !!(await service.post('checktoken', {}, { quiet })).ok

async function send({ order, box, fields }: UploadEntry): Promise<'answered' | 'silent' | 'stop'> {
  const before = sentOf(order)[box]
  await note(order, { [box]: 'unanswered' })
  Object.assign(underWay, { order: idOf(order), box })
  const reply = await service.post('checkout_pos_v4', fields, { quiet: true })
  underWay.order = ''
  if (reply.lost) return (await isThere(true)) ? 'silent' : 'stop'
  // If the login has ended, the service has ignored the order.
  const state = reply.over ? before : reply.ok ? 'accepted' : { refused: reply.reason! }
  // If staff have found the order in the history meanwhile, it mustn't be sent again, though this request was refused.
  if (isToSend(order, box)) await note(order, { [box]: state })
  return reply.over ? 'stop' : 'answered'
}

/** After so many lost answers in a row, the upload stops: staff would have to look for each of these orders. */
const patience = 3

async function sendAll(entries: readonly UploadEntry[]): Promise<void> {
  let silent = 0
  for (const [at, entry] of entries.entries()) {
    pos.show_upload(at + 1, entries.length)
    // Meanwhile, staff may have found this order in the history.
    if (!isToSend(entry.order, entry.box)) continue
    const end = await send(entry)
    silent = end === 'silent' ? silent + 1 : 0
    // A newer tab waits until this upload ends, and can send the rest.
    if (end === 'stop' || silent === patience || page.isTakenOver) return
  }
}

/** The message about orders that couldn't be uploaded, with the next step. */
function remains(open: readonly OfflineOrder[]): string {
  const states = open.map((order) => ({ order, ...uploadState(order) }))
  const refused = states.flatMap(({ order, refused }) => (refused ? `${named(order)}\n${refused}` : []))
  const unanswered = states.flatMap(({ order, unanswered }) => (unanswered ? named(order) : []))
  const unsent = open.length - refused.length - unanswered.length
  const [afterRefusal, afterSilence, later] = [
    t(
      '服務拒絕以上訂單。處理後請再次上傳；如已另行落單，請打開離線訂單並按「已成立」。',
      'The service refused these. Fix the problem and upload again. If you placed the order again yourself, open the offline order and press “Order exists”.',
    ),
    t(
      '以上訂單沒有收到回應。請在訂單履歷查看：如已成立，請打開離線訂單並按「已成立」；否則請再次上傳。',
      'No answer came for these. Check the order history: if the order is there, open the offline order and press “Order exists”. If not, upload again.',
    ),
    t(`${unsent} 張尚未上傳，請稍後再試。`, `Not uploaded yet: ${unsent}. Please try again later.`),
  ]
  return [
    refused.length ? [...refused, afterRefusal].join('\n') : [],
    unanswered.length ? [...unanswered, afterSilence].join('\n') : [],
    unsent ? later : [],
  ]
    .flat()
    .join('\n\n')
}

function tell(sent: readonly OfflineOrder[]): void {
  const ids = new Set(sent.map(idOf))
  const open = waitingOrders().filter((order) => ids.has(idOf(order)))
  const done = ids.size - open.length
  if (done) toast.success(t('恭喜! 你已成功落單!', 'Congratulations! You have successfully order!'), 2000)
  if (!open.length) return
  if (open.some(isUnanswered)) pos.list_orders_since(firstSent(open.filter(isUnanswered)))
  const heading = t(`已上傳 ${done} 張，尚有 ${open.length} 張未完成`, `${done} uploaded, ${open.length} not finished`)
  dialog.alert(remains(open), heading)
}

export function offline_orders_changed(): void {
  pos.show_offline_state()
  if (panels.isOpen('orderlist_offline')) show_offline_orders()
  if (panels.isOpen('orderdetail_offline')) viewhistory_offline(el('reprint_offline').dataset.key!)
}

async function upload(): Promise<void> {
  await reconcile()
  const entries = checkout_order_data_array()
  if (!entries.length) return toast.error(t('無可上傳訂單', 'No order to upload'), 2000)
  if (!(await sure('您確認上傳所有未上傳的訂單嗎?', 'Are you sure to upload all unuploaded orders?'))) return
  const again = [...new Set(entries.map(({ order }) => order))].filter(isUnanswered)
  const wanted = (await mayBeRepeated(again)) ? entries : entries.filter(({ order }) => !again.includes(order))
  if (!wanted.length || !(await isThere(false))) return
  await sendAll(wanted)
  await reconcile()
  tell(wanted.map(({ order }) => order))
}

/** Starts the upload, if none is running. */
export async function checkout_offline_order(): Promise<void> {
  if (!(await alone(() => upload().then(() => true), 'upload')))
    toast.info(t('正在上傳訂單', 'The orders are being uploaded'))
  pos.offline_orders_changed()
}

/**
 * Marks an order as uploaded, because staff have found it in the order history. If a sale becomes several orders, only the
 * one for `box` is marked.
 */
export async function order_stands(key: string, box?: string): Promise<void> {
  const order = offlineOrders()[Number(key)]
  if (!order) return
  const found = boxesOf(order).filter(([one]) => one === (box ?? one))
  const goods = goodsIn(found)
  const zh = `你已在訂單履歷找到訂單 ${named(order)} 嗎？以下商品將不再上傳：\n${goods}`
  const en = `Did you find order ${named(order)} in the order history? These goods will never be uploaded again:\n${goods}`
  if (!(await sure(zh, en))) return
  await note(order, Object.fromEntries(found.map(([box]) => [box, 'accepted'])))
  await reconcile()
  pos.offline_orders_changed()
}

export async function del_offline_order_upload(): Promise<void> {
  if (!offlineOrders().some(isUploaded)) return toast.error(t('無可刪除的訂單', 'No order to delete'), 2000)
  if (!(await sure('是否要刪除已上傳訂單？', 'Do you want to delete the uploaded orders?'))) return
  await forgetUploaded()
  pos.offline_orders_changed()
}

export const uploadRows: Row[] = [
  ['click', '#checkout_offline_order, #upload_waiting', checkout_offline_order],
  ['click', '#del_offline_order_upload', del_offline_order_upload],
  ['click', '.order_stands', ({ dataset }) => order_stands(dataset.key!, dataset.box)],
]
