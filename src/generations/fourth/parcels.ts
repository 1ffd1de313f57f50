import { onDelivery } from '../../checkout/payment.ts'
import { listed } from '../../lib/lists.ts'
import { append, html } from '../../lib/page/html.ts'
import { both, t, type Words } from '../../lib/page/texts.ts'
import { service } from '../../lib/service/service.ts'
import { placeOf } from '../../lockers/order.ts'
import { getshoporderlist } from '../../orders/list/list.ts'
import { names } from '../../orders/list/list-name.ts'
import { shopsOfOthers } from '../../orders/list/order-row.ts'
import type { OrderSummary } from '../../orders/order.ts'
import type { Row } from '../../pos.ts'
import { readList } from './monthly-orders.ts'

/** An order that goes to a parcel locker. Not every service tells its layout. */
type Parcel = Omit<OrderSummary, 'ver'> & Partial<Pick<OrderSummary, 'ver'>> & { store_id: string }

const words: Words = ['收貨檢驗', 'Parcels to receive']

/** Its number among the lists of orders. The service has none: it has a command of its own for it. */
const gettype = 1000

/**
 * A parcel as an order of the list. Without a state, all can be ticked. What is to be paid on delivery may only be told in words,
 * and is then the whole order.
 */
function asOrder({ store_id, ver = 3, ...parcel }: Parcel): OrderSummary {
  shopsOfOthers.set(String(parcel.order_id), store_id)
  const isDue = String(parcel.pay_way_text ?? '').includes(onDelivery)
  return {
    ...parcel,
    ver,
    order_status: '',
    ship_type: '',
    ship_name: placeOf(parcel),
    user_email: '',
    pay_way: isDue ? 'dona' : parcel.pay_way,
  }
}

async function parcels(): Promise<object> {
  const reply = await service.post<{ vela_order_list: Parcel[] | null }>(
    'tolvane_chkntakeA',
    {},
    { busy: true, quiet: true },
  )
  const vela_order_list = listed(reply.vela_order_list).map(asOrder)
  const reason = reply.refused ? t('權限不足', 'This account has no access to this') : reply.reason
  return { ...reply, reason, ...readList({ vela_order_list }) }
}

/** The orders for parcel lockers whose goods this shop receives and checks are one more list of orders. */
export function offerParcels(): void {
  const chips = document.querySelector('#m_ol_setting .chips')!
  append(chips, html`<button class="chip" id="tolvane_A" data-close>${both(...words)}</button>`)
  names[gettype] = () => both(...words)
  const { onDevice } = service
  service.onDevice = (todo, own) => (own.gettype === gettype ? parcels() : onDevice(todo, own))
}

export const parcelsRow: Row = ['click', '#tolvane_A', () => getshoporderlist(0, gettype)]
