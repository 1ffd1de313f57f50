import { settings } from '../../installation.ts'
import { listed, present } from '../../lib/lists.ts'
import { html, icon, put } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { el, setText } from '../../lib/page/page.ts'
import { both, t } from '../../lib/page/texts.ts'
import { explain } from '../../lib/service/explain.ts'
import { service } from '../../lib/service/service.ts'
import { still } from '../../lib/still.ts'
import type { Row } from '../../pos.ts'
import type { Numeric } from '../../sale/types.ts'
import { orderNumber } from '../list/order-row.ts'
import { shownOrder } from './shown-order.ts'

interface History {
  email: string
  showname: string
  total_vela_order: Numeric
  order_date: string
  totalprice: Numeric
  /** Under `3`, the amount spent in the last three months. */
  stotalprice: Record<string, Numeric | null> | null
  orderdetail: { id: Numeric; orderday: string; totalprice: Numeric }[] | null
}

/** The panel and the order on the screen. Once staff have gone on, a late dialog mustn't open: they would type into it. */
const inSight = () => `${document.body.dataset.panel} ${shownOrder()?.id}`

/** Some services send no sum for a period in which the member bought nothing. */
const spent = (sum?: Numeric | null): string => `$${present(sum) ? sum : 0}`

async function show_member_history(memid: string): Promise<void> {
  const isShown = still(inSight)
  const reply = await service.post<History>('get_member_order_history', { memid }, { busy: true, latest: true })
  if (!isShown()) return
  // This command has no status for success. A refusal has no member's name.
  if (!('showname' in reply)) return explain(reply)
  setText('#text_title', reply.email && `(${reply.email})`)
  const facts = [
    [both('會員名稱', 'Member name'), reply.showname],
    [both('購買次數', 'Purchases'), reply.total_vela_order],
    [both('最後購買日期', 'Last purchase'), reply.order_date],
    [both('累積總額', 'Total spent'), spent(reply.totalprice)],
    ...Object.entries(reply.stotalprice ?? {}).map(([months, sum]) => [
      both(`${months} 個月累積額`, `Spent in ${months} months`),
      spent(sum),
    ]),
  ]
  put(
    el('text_body'),
    html`${facts.map(([name, value]) => html`<div><dt>${name}</dt><dd class="num">${value}</dd></div>`)}`,
  )
  const orders = listed(reply.orderdetail)
    .slice(0, 10)
    .map(
      ({ id, orderday, totalprice }) => html`<li class="row">
      <a href="${settings.dashboard}order/${id}" target="_blank" rel="noopener">${orderNumber(id)}</a>
      <span class="num">${orderday}</span><strong class="num">$${totalprice}</strong></li>`,
    )
  put(el('timeline'), html`${orders}`)
  modal.open('memberinfo')
}

/** The picture that a customer sent of a bank transfer. */
export async function get_transfer_order(order_id: string): Promise<void> {
  const isShown = still(inSight)
  const reply = await service.post<{
    total_vela_order_payment: Numeric
    vela_order_payment_list: { fotolink: string }
  }>('get_transfer_order', { clang: '', order_id }, { busy: true, latest: true })
  // If another order is open by now, staff would take the picture for its payment.
  if (!isShown()) return
  if (!reply.ok) return explain(reply)
  const there = Number(reply.total_vela_order_payment) > 0 && reply.vela_order_payment_list?.fotolink
  const none = html`<div class="hint">${icon('card')}<p>${both('未有轉賬單', 'No transfer slip')}</p></div>`
  // Always a new element: the old one would show the last customer's slip until this one has loaded.
  const slip = html`<img id="transfer_order_photo" src="${settings.path_img}bankpay/${there}" alt="${t('轉賬單', 'Transfer slip')}">`
  put(el('transfer_order'), there ? slip : none)
  modal.open('transfermodal')
}

export const customerRows: Row[] = [
  // The service puts two letters before the member's id.
  ['click', '.viewmemhistory', ({ id }) => show_member_history(id.slice(2))],
  ['click', '.get_transfer_order', ({ dataset }) => get_transfer_order(dataset.order_id!)],
]
