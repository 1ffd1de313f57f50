import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { agreedAllTheSame, sure } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { type Account, runBatch, tellAccount } from '../lib/service/batch.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { unchanged } from '../orders/detail/order-now.ts'
import { shownOrder } from '../orders/detail/shown-order.ts'
import { list } from '../orders/list/list.ts'
import { type Listed, orderNumber, whichOrders } from '../orders/list/order-row.ts'
import { areStillTicked, mayHaveWaybills, tickedOrders } from '../orders/list/ticks.ts'
import { pos, type Row } from '../pos.ts'
import { print_kavo_label } from './labels.ts'
import {
  differInPlace,
  isPhone,
  mergedWaybill,
  phoneGroups,
  separateWaybills,
  singleWaybill,
  type Waybill,
  waybillsByPhone,
} from './parcels.ts'
import { complain, form, resetForm } from './waybill-form.ts'

const storeId = () => store.get('store_id')
const ordersOf = ({ fields }: Waybill) => fields.order_id_array as string[]

/** The result by order, since staff have ticked orders and not parcels. */
const byOrder = ({ done, failed, left }: Account<Waybill>): Account<string> => ({
  done: done.flatMap(ordersOf),
  failed: failed.flatMap(({ item, ...how }) => ordersOf(item).map((id) => ({ item: id, ...how }))),
  left: left.flatMap(ordersOf),
})

type Made = Reply<{ result: { error?: { message?: string } } }>

/** Asks for waybills, one after the other. After a refusal the others are still made, but not after a lost answer. */
async function make(waybills: readonly Waybill[]): Promise<void> {
  const account = await runBatch(
    waybills,
    (at, of) => t(`正在創建中...(${at}/${of})`, `Creating...(${at}/${of})`),
    async ({ todo, fields }) => {
      const reply: Made = await service.post(todo, fields, { quiet: true })
      return { ...reply, reason: reply.result?.error?.message || reply.reason }
    },
  )
  if (!account) return
  if (!account.failed.length) resetForm()
  complain(account.failed.map(({ why }) => why).join('\n'))
  // Only a refusal keeps the form open: if an answer was lost, the list shows whether the waybill exists.
  if (account.failed.every(({ lost }) => lost)) modal.close('kavo_order')
  modal.close('kavo_order_auto-modal')
  const orders = byOrder(account)
  // Orders that got no answer are unticked: staff check them before they try again.
  pos.reload_orders([...orders.done, ...orders.failed.flatMap(({ item, lost }) => (lost ? item : []))])
  const order = shownOrder()
  if (order) pos.redraw_order(order.id)
  tellAccount(orders, orderNumber, ['已創建運單', 'Orders with a new waybill'])
  // Staff need the labels to pack the parcels that were grouped by phone.
  for (const { todo, first } of account.done) if (todo === 'kavo_order_auto') await print_kavo_label(first)
}

const differs = () =>
  agreedAllTheSame(t('Kavo地址不同是否要繼續', 'Do I need to continue if the Kavo address is different?'))

/** The orders that staff have confirmed. The list may be loaded anew meanwhile, with other orders ticked. */
type Ticked = ReadonlySet<string>

/** The ticked orders, if a courier can be sent for all of them. */
function parcels(ticked?: Ticked): Listed[] | undefined {
  const orders = tickedOrders(ticked)
  if (!orders.length) {
    modal.close('kavo_order')
    dialog.alert(t('請選取訂單!', 'Please select an order!'))
  } else if (!mayHaveWaybills(orders)) {
    complain(
      t(
        '已選的訂單中，有些已有運單或不能建立運單。請先取消選取這些訂單。',
        'Some of the ticked orders have a waybill already, or can’t have one. Please untick them first.',
      ),
    )
  } else return orders
  return undefined
}

export async function kavo_order(ticked?: Ticked): Promise<void> {
  const orders = parcels(ticked)
  const reference = el('kavo_receiver').value
  const lacking = [
    [reference, '請選擇參照聯絡人', 'Please select a reference contact '],
    [el('kavo_receiver_name').value, '請輸入姓名', 'Please enter name '],
    [el('kavo_receiver_mobile').value, '請輸入電話', 'Please enter phone number '],
  ].filter(([value]) => !value?.trim())
  for (const [, zh = '', en = ''] of lacking) toast.error(t(zh, en), 1000)
  if (!orders || lacking.length || (differInPlace(orders) && !(await differs()))) return
  await make([mergedWaybill(orders, reference, form())])
}

export async function kavo_order_multiple(ticked?: Ticked): Promise<void> {
  const orders = parcels(ticked)
  if (orders) await make([separateWaybills(orders, storeId(), form())])
}

/** The ticked orders. The dialog proposes which of them to put into one parcel. */
let grouped: Ticked | undefined

/** Shows which orders would travel together, before anything is sent. */
function proposeGroups(ticked: Ticked): void {
  grouped = ticked
  const rows = Object.entries(phoneGroups(parcels(ticked) ?? [])).map(
    ([phone, own]) => html`<li>
      <p>${isPhone(phone) ? html`${both('電話', 'Phone')} <b class="num">${phone}</b>` : both('沒有電話', 'No phone')}
        ${differInPlace(own) && html`<span class="label bad">${both('地址不同', 'Different addresses')}</span>`}</p>
      <p class="num">${both('訂單: ', 'Orders: ')}${own.map(({ order_id }) => orderNumber(order_id)).join(' ')}</p>
    </li>`,
  )
  if (!rows.length) return
  put(el('kavo_order_auto_html'), html`${rows}`)
  modal.close('kavo_order')
  modal.open('kavo_order_auto-modal')
}

export async function kavo_order_auto(ticked?: Ticked): Promise<void> {
  const orders = parcels(ticked)
  if (!orders || (Object.values(phoneGroups(orders)).some(differInPlace) && !(await differs()))) return
  await make(waybillsByPhone(orders, storeId(), form()))
}

/** A waybill for the order on the screen, whatever is ticked in the list. */
export async function kavo_order1(): Promise<void> {
  const shown = shownOrder()
  const order = shown && (await unchanged(shown))
  if (order) await make([singleWaybill(order.id, order.place, storeId(), form())])
}

async function on_kavo_order_btn_click(): Promise<void> {
  complain('')
  if (!parcels() || !(await areStillTicked())) return
  const ticked = new Set(list.ticked)
  const which = whichOrders([...ticked])
  const [zh, en] = [`你是否要更創建Kavo本地交收？\n${which}`, `Do you want to create Kavo local settlement?\n${which}`]
  if (!parcels() || !(await sure(zh, en))) return
  const way = el('kavo_type').value
  if (way === '1') await kavo_order(ticked)
  else if (way === '2') proposeGroups(ticked)
  else await kavo_order_multiple(ticked)
}

export const waybillsRows: Row[] = [
  ['click', '#kavo_order_btn', () => alone(on_kavo_order_btn_click, 'waybills')],
  ['click', '#kavo_order_btn1', () => alone(kavo_order1, 'waybills')],
  ['click', '#kavo_order_auto_btn', () => kavo_order_auto(grouped)],
]
