import { lastOf } from '../lib/lists.ts'
import type { Fields } from '../lib/service/service.ts'
import type { Listed } from '../orders/list/order-row.ts'
import { courierPlace } from '../orders/order.ts'

/** The fields of the form that describe a parcel. */
export const parcelFields = [
  'kavo_payment_method',
  'kavo_receiver_name',
  'kavo_receiver_mobile',
  'kavo_receiver_item_name',
  'kavo_receiver_weight',
  'kavo_receiver_item_price',
] as const

export type ParcelForm = Record<(typeof parcelFields)[number], string>

/** A request for one waybill or several. */
export interface Waybill {
  todo: 'kavo_order' | 'kavo_order_multiple' | 'kavo_order_auto'
  fields: Fields
  /** The first order in the parcel: its label is the parcel's. */
  first: string
}

type Orders = readonly Listed[]
const idOf = ({ order_id }: Listed) => String(order_id)
const placeOf = (order: Listed | undefined) => courierPlace(order?.ship_type ?? '')

/**
 * Groups orders by phone: each group goes into one parcel. Orders without a phone may belong to different people, so
 * each gets a group of its own.
 */
export function phoneGroups(orders: Orders): Record<string, Listed[]> {
  const groups: Record<string, Listed[]> = {}
  for (const order of orders) {
    const phone = String(order.ship_tel ?? '').trim() || `-${idOf(order)}`
    groups[phone] = [...(groups[phone] ?? []), order]
  }
  return groups
}

export const isPhone = (group: string): boolean => !group.startsWith('-')

/** Whether the orders go to different places. Then staff are asked before these share a parcel. */
export const differInPlace = (orders: Orders): boolean => new Set(orders.map(placeOf)).size > 1

/** For store 15, order 7 and two more orders in the same request: 157m3m3, where 3 is the number of ticked orders. */
const deliveryId = (storeId: string, orders: Orders, ticked: number) =>
  `${storeId}${idOf(orders[0]!)}${`m${ticked}`.repeat(orders.length - 1)}`

const compose = (form: ParcelForm, named: boolean, delivery_id: string, kavo_id: string, ids: string[], more = {}) => ({
  kavo_payment_method: form.kavo_payment_method,
  ...(named && { kavo_receiver_name: form.kavo_receiver_name, kavo_receiver_mobile: form.kavo_receiver_mobile }),
  kavo_receiver_item_name: form.kavo_receiver_item_name,
  delivery_id,
  kavo_id,
  order_id_array: ids,
  ...more,
  kavo_receiver_weight: form.kavo_receiver_weight,
  kavo_receiver_item_price: form.kavo_receiver_item_price,
})

/** The waybill of the order on the screen. */
export const singleWaybill = (id: string, place: string, storeId: string, form: ParcelForm): Waybill => ({
  todo: 'kavo_order',
  fields: compose(form, true, `${storeId}${id}`, place, [id]),
  first: id,
})

/** One waybill for each order. */
export const separateWaybills = (orders: Orders, storeId: string, form: ParcelForm): Waybill => ({
  todo: 'kavo_order_multiple',
  fields: compose(form, false, deliveryId(storeId, orders, orders.length), placeOf(orders[0]), orders.map(idOf)),
  first: idOf(orders[0]!),
})

/** One waybill for all orders, with the receiver of one of them. */
export function mergedWaybill(orders: Orders, reference: string, form: ParcelForm): Waybill {
  const count = orders.length > 1 ? `m${orders.length}` : ''
  const place = placeOf(orders.find((order) => idOf(order) === reference))
  // The id of a parcel that staff put together from several orders begins with the last order's. All others begin with the store's.
  const id = `${idOf(lastOf(orders)!)}${count}`
  return {
    todo: 'kavo_order',
    fields: compose(form, true, id, place, orders.map(idOf), { kavo_receiver: reference }),
    first: idOf(orders[0]!),
  }
}

export function waybillsByPhone(orders: Orders, storeId: string, form: ParcelForm): Waybill[] {
  const groups = phoneGroups(orders)
  const kavo_id_array = Object.fromEntries(Object.entries(groups).map(([phone, own]) => [phone, own.map(idOf)]))
  return Object.entries(groups).map(([phone, own]) => {
    const receiver = {
      ...form,
      kavo_receiver_name: own[0]!.ship_name ?? '',
      kavo_receiver_mobile: isPhone(phone) ? phone : '',
    }
    const id = deliveryId(storeId, own, orders.length)
    return {
      todo: 'kavo_order_auto',
      fields: { ...compose(receiver, true, id, placeOf(own[0]), own.map(idOf)), kavo_id_array },
      first: idOf(own[0]!),
    }
  })
}
