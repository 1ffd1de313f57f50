import { onDelivery } from '../../checkout/payment.ts'
import { listed } from '../../lib/lists.ts'
import { dialog } from '../../lib/page/dialog.ts'
import { append, html } from '../../lib/page/html.ts'
import { both, t, type Words } from '../../lib/page/texts.ts'
import { service } from '../../lib/service/service.ts'
import { still } from '../../lib/still.ts'
import { placeOf } from '../../lockers/order.ts'
import { getshoporderlist, list } from '../../orders/list/list.ts'
import { names } from '../../orders/list/list-name.ts'
import type { OrderSummary } from '../../orders/order.ts'
import type { Row } from '../../pos.ts'
import { readList } from './monthly-orders.ts'

const words: Words = ['收貨檢驗', 'Parcels to receive']

/** Our own number for this list of orders. The service has a command in place of one. */
const gettype = 1000

/**
 * A parcel's order as other lists have it. Without a status, it can always be ticked. Some services tell only in words that an
 * order is paid on delivery: then all of it is due.
 */
const asOrder = (parcel: OrderSummary): OrderSummary => ({
  ...parcel,
  order_status: '',
  ship_type: '',
  ship_name: placeOf(parcel),
  user_email: '',
  pay_way: String(parcel.pay_way_text ?? '').includes(onDelivery) ? 'dona' : parcel.pay_way,
  // Not every service tells the order's layout.
  ver: parcel.ver ?? 3,
})

const ask = () =>
  service.post<{ vela_order_list: OrderSummary[] | null }>('tolvane_chkntakeA', {}, { busy: true, quiet: true })

/** The answer that a tap has brought. The list uses it once, and later asks the service itself. */
let answer: Awaited<ReturnType<typeof ask>> | undefined

async function parcels(): Promise<object> {
  const reply = answer ?? (await ask())
  answer = undefined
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

/** Ask the service before the list changes: staff who may not see parcels keep the open list and its ticks. */
async function on_tolvane_A_click(): Promise<void> {
  const [isSameList, isHere] = [still(() => list.query), still(() => document.body.dataset.panel)]
  const reply = await ask()
  if (reply.over || !isSameList() || !isHere()) return
  if (reply.refused) {
    dialog.alert(t('權限不足', 'This account has no access to this'))
    return
  }
  answer = reply
  getshoporderlist(0, gettype)
}

export const parcelsRow: Row = ['click', '#tolvane_A', on_tolvane_A_click]
