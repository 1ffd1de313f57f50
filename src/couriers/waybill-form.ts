import { emptyFields, valuesOf } from '../lib/page/fields.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el, hide, show } from '../lib/page/page.ts'
import { option } from '../lib/page/texts.ts'
import { pleaseWait } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { shownOrder } from '../orders/detail/shown-order.ts'
import { tickedOrders } from '../orders/list/ticks.ts'
import type { Row } from '../pos.ts'
import { type ParcelForm, parcelFields } from './parcels.ts'

export const form = (): ParcelForm => valuesOf(parcelFields)

/** Shows in the form why no waybill was made. */
export function complain(reason: string): void {
  put(el('kavo_errmsg'), reasonFromService(reason))
  show('#kavo_errmsg_area', !!reason)
}

/** Shows the choice of a receiver only if all orders go into one parcel. */
function on_kavo_type_change(): void {
  const merges = el('kavo_type').value === '1'
  show('.kavo_type_area1', merges)
  if (!merges) return
  const choices = tickedOrders().map(({ order_id, ship_name, ship_phone, ship_type, ship_country_text }) =>
    option(
      String(order_id),
      `${ship_name ?? ''}${ship_phone ? `(${ship_phone})` : ''} - ${ship_type.replace('kavo', '')}${ship_country_text ?? ''}`,
    ),
  )
  put(el('kavo_receiver'), html`${option('', '請選擇', 'Please select')}${choices}`)
  nameReceiver()
}

interface Receiver {
  ship_name: string
  ship_phone: string
}

function nameReceiver(receiver?: Partial<Receiver>): void {
  el('kavo_receiver_name').value = receiver?.ship_name ?? ''
  el('kavo_receiver_mobile').value = receiver?.ship_phone ?? ''
}

const on_kavo_receiver_change = ({ value }: HTMLInputElement): void =>
  nameReceiver(tickedOrders().find(({ order_id }) => String(order_id) === value))

/** The orders that the form was last opened for, each with its payment status. */
let parcelOf = ''

/** Opens the form for the ticked orders, or for the one on the screen. */
function open(ticked: boolean): void {
  const { id, payment } = shownOrder() ?? {}
  const orders = ticked
    ? tickedOrders()
        .map(({ order_id, payment_status }) => `${order_id} ${payment_status}`)
        .join()
    : `${id} ${payment}`
  // Empty the form, or the courier would collect another customer's amount, or one that is already paid.
  if (orders !== parcelOf) resetForm()
  parcelOf = orders
  show('#kavo_order_btn, .kavo_type_area', ticked)
  show('#kavo_order_btn1', !ticked)
  complain('')
  modal.open('kavo_order')
}

export function on_kavo_order_info_click(): void {
  open(true)
  on_kavo_type_change()
}

interface OneOrder {
  vela_order_list: Receiver
  store_info: { kavo_default_item: string }
}

export async function on_kavo_create_click(): Promise<void> {
  const order = shownOrder()
  if (!order) return
  open(false)
  show('.kavo_create_area')
  hide('.kavo_receiver_area')
  const reply = await service.post<OneOrder>(
    'get_order',
    { order_id: order.id, store_id: store.get('store_id') },
    { busy: pleaseWait(), latest: true },
  )
  if (!reply.ok) return explain(reply)
  // If other work has ended first, and taken the cover away, staff may have opened another order.
  if (shownOrder()?.id !== order.id) return
  nameReceiver(reply.vela_order_list)
  el('kavo_receiver_item_name').value = reply.store_info?.kavo_default_item ?? ''
}

/** Empties the form for the next parcel. `data-stays` keeps the product name and who pays the courier. */
export function resetForm(): void {
  emptyFields('kavo_order')
  on_kavo_type_change()
}

export const waybillFormRows: Row[] = [
  ['click', '#kavo_order_info', on_kavo_order_info_click],
  ['change', '#kavo_type', on_kavo_type_change],
  ['change', '#kavo_receiver', on_kavo_receiver_change],
  ['click', '#kavo_default_item', ({ dataset }) => (el('kavo_receiver_item_name').value = dataset.val ?? '')],
  ['click', '.kavo_create', on_kavo_create_click],
]
