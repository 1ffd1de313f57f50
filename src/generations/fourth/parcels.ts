import { onDelivery } from '../../checkout/payment.ts'
import { listed } from '../../lib/lists.ts'
import { dialog } from '../../lib/page/dialog.ts'
import { append, html } from '../../lib/page/html.ts'
import { both, t, type Words } from '../../lib/page/texts.ts'
import { service } from '../../lib/service/service.ts'
import { placeOf } from '../../lockers/order.ts'
import { getshoporderlist, list } from '../../orders/list/list.ts'
import { names } from '../../orders/list/list-name.ts'
import type { OrderSummary } from '../../orders/order.ts'
import type { Row } from '../../pos.ts'
import { readList } from './monthly-orders.ts'

const words: Words = ['收貨檢驗', 'Parcels to receive']

/** Its number among the lists of orders. The service has none for it, but a command of its own. */
const gettype = 1000

/**
 * The order of a parcel as other lists have it. Its status is left out, so that it can be ticked whatever that is. Some services
 * tell only in words that an order is paid on delivery: then all of it is due.
 */
const asOrder = (parcel: OrderSummary): OrderSummary => ({
  ...parcel,
  order_status: '',
  ship_type: '',
  ship_name: placeOf(parcel),
  user_email: '',
  pay_way: String(parcel.pay_way_text ?? '').includes(onDelivery) ? 'dona' : parcel.pay_way,
  // Not every service tells its layout.
  ver: parcel.ver ?? 3,
})

const isOfParcels = () => list.query?.gettype === gettype

/** The request for the list that was there before. */
let before: typeof list.query

async function parcels(): Promise<object> {
  const options = { busy: true, quiet: true } as const
  const reply = await service.post<{ vela_order_list: OrderSummary[] | null }>('tolvane_chkntakeA', {}, options)
  if (reply.refused) {
    // Whoever may not see them goes on with the list that is still there.
    if (isOfParcels()) list.query = before
    dialog.alert(t('權限不足', 'This account has no access to this'))
    return { over: true }
  }
  return { ...reply, ...readList({ vela_order_list: listed(reply.vela_order_list).map(asOrder) }) }
}

/** The orders for parcel lockers whose goods this shop receives and checks are one more list of orders. */
export function offerParcels(): void {
  const chips = document.querySelector('#m_ol_setting .chips')!
  append(chips, html`<button class="chip" id="tolvane_A" data-close>${both(...words)}</button>`)
  names[gettype] = () => both(...words)
  const { onDevice } = service
  service.onDevice = (todo, own) => (own.gettype === gettype ? parcels() : onDevice(todo, own))
}

function on_tolvane_A_click(): void {
  if (!isOfParcels()) before = list.query
  getshoporderlist(0, gettype)
}

export const parcelsRow: Row = ['click', '#tolvane_A', on_tolvane_A_click]
