import { isOn } from '../../lib/lists.ts'
import { el, show } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { courierPlace, hasWaybill, isSoldAgain, type OrderAmounts, type OrderDetail, type OrderLine } from '../order.ts'

/** What actions need to know about the order on the screen. */
export interface ShownOrder {
  id: string
  /** It has the older layout, with too little data for returns, waybills and buying again. */
  older: boolean
  lines: Record<string, OrderLine>
  /** The member who bought it; empty without one. */
  member: string
  amounts: OrderAmounts
  date: string
  status: string
  /** The letter of the payment status. */
  payment: string
  /** The ways in which it was paid, in words. */
  paidBy: string
  /** How much is still to be paid, if that is known: see `loadOrder`. */
  due?: number
  /** The letter of the shipping status. */
  parcel: string
  online: boolean
  /** It can't be completed before its payment method is changed. */
  unpaid: boolean
  /** The courier's pickup point for the parcel. */
  place: string
  waybill: 'made' | 'possible' | 'none'
}

let shown: ShownOrder | undefined

/** The order on the screen; undefined while the next is loading, so that no action reaches the wrong order. */
export const shownOrder = (): ShownOrder | undefined => shown

const waybillOf = (order: OrderDetail['vela_order_list']): ShownOrder['waybill'] => {
  if (hasWaybill(order)) return 'made'
  return isOn(order.kavo_is_api) ? 'possible' : 'none'
}

export function readPastOrder(id: string, detail: OrderDetail, older: boolean): ShownOrder {
  const { vela_order_list: record, order_product } = detail
  const member = String(record.user_id ?? '')
  return {
    id,
    older,
    lines: older ? {} : ((order_product ?? {}) as Record<string, OrderLine>),
    member: member === '0' || member === 'null' ? '' : member,
    amounts: record,
    date: record.order_date,
    status: detail.order_status,
    payment: detail.payment_status,
    // The markup may differ each time, so only the text is compared.
    paidBy: String(detail.pay_way_text ?? '').replace(/<[^>]*>|\s/g, ''),
    parcel: detail.ship_status,
    online: record.sale_type === 'online',
    unpaid: isOn(detail.mustdonapay),
    place: courierPlace(record.ship_type ?? ''),
    waybill: older ? 'none' : waybillOf(record),
  }
}

/** The statuses of orders whose goods can come back. */
export const returnable: readonly string[] = ['A', 'B', 'D']

/** Sets the order that the actions work on, and shows the buttons that it has. */
export function setShownOrder(order: ShownOrder | undefined): void {
  shown = order
  el('noworderid').value = order?.id ?? ''
  const { older = true, status = '', payment, waybill = 'none' } = order ?? {}
  show('#return_product', !older && returnable.includes(status))
  // The button is green when a return is the likely next step: once the order is paid.
  el('return_product').classList.toggle('primary', payment === 'C')
  show('#add_order_product', Object.values(order?.lines ?? {}).some(isSoldAgain))
  show('#prnt_label_kavo', waybill === 'made')
  show('.kavo_create', waybill === 'possible')
  if (!order) return
  store.set('order_product_json', order.lines)
  store.set('order_user_id', order.member)
}
