import { isOn } from '../../lib/lists.ts'
import { el, show } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { courierPlace, isSoldAgain, type OrderAmounts, type OrderDetail, type OrderLine } from '../order.ts'

/** What the actions know of the order on the screen. */
export interface ShownOrder {
  id: string
  /** Written in the older layout, which tells too little for returns, waybills and selling it again. */
  older: boolean
  lines: Record<string, OrderLine>
  /** The member who bought it; empty without one. */
  member: string
  amounts: OrderAmounts
  date: string
  status: string
  /** The letter of what became of its payment. */
  payment: string
  online: boolean
  /** It can't be completed before its payment method is changed. */
  unpaid: boolean
  /** The courier's place that it goes to, and whether it has a waybill or may get one. */
  place: string
  waybill: 'made' | 'possible' | 'none'
}

let shown: ShownOrder | undefined

/** The order on the screen. While another one is on its way there is none, so that no action can hit the wrong one. */
export const shownOrder = (): ShownOrder | undefined => shown

const waybillOf = ({ kavo_id, kavo_is_api }: OrderDetail['vela_order_list']): ShownOrder['waybill'] => {
  if (Number(kavo_id)) return 'made'
  return isOn(kavo_is_api) ? 'possible' : 'none'
}

export function readOrder(id: string, detail: OrderDetail, older: boolean): ShownOrder {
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
    online: record.sale_type === 'online',
    unpaid: isOn(detail.mustdonapay),
    place: courierPlace(record.ship_type ?? ''),
    waybill: older ? 'none' : waybillOf(record),
  }
}

/** Makes an order the one that the actions are about, and shows the controls that it has. */
export function setShownOrder(order: ShownOrder | undefined): void {
  shown = order
  el('noworderid').value = order?.id ?? ''
  const { older = true, status = '', payment, waybill = 'none' } = order ?? {}
  show('#return_product', !older && ['A', 'B', 'D'].includes(status))
  // Until an order is paid, its payment is the next thing to do.
  el('return_product').classList.toggle('primary', payment === 'C')
  show('#add_order_product', Object.values(order?.lines ?? {}).some(isSoldAgain))
  show('#prnt_label_kavo', waybill === 'made')
  show('.kavo_create', waybill === 'possible')
  if (!order) return
  store.set('order_product_json', order.lines)
  store.set('order_user_id', order.member)
}
