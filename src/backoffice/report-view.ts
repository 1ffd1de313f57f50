import { listed, present } from '../lib/lists.ts'
import { now_currency_price, numeric } from '../lib/money.ts'
import { type Html, html, icon } from '../lib/page/html.ts'
import { t } from '../lib/page/texts.ts'
import type { Numeric } from '../sale/types.ts'

/** Older services leave some fields out. */
export interface ReportEntry {
  id?: string
  up_date?: string
  order_total: Numeric
  /** Above 0 if the entry pays an order. `orderid` opens that order, and staff know it by `order_id`. */
  oid: Numeric
  orderid: Numeric
  order_id: Numeric
  /** The number of a payment that was made on the terminal. */
  mpecr_inv_no?: string | null
  remark?: string | null
}

export interface Report {
  totalprice: Numeric
  total_offline_payment_list: Numeric
  total_price_voucher?: Numeric
  offpay: Record<string, { total: Numeric; pay_name: string; list: ReportEntry[] | null }> | null
}

/** One line of a report: the entry, its buttons, and the amount. */
interface Line {
  name: Html
  tools?: Html | false
  amount: Numeric
}

interface ReportGroup {
  heading: Html
  total: Numeric
  lines: Line[]
}

export const reportGroups = (groups: readonly ReportGroup[]): Html =>
  html`${groups.map(
    ({ heading, total, lines }) => html`<li>
      <header><h3>${heading}</h3><b class="num">${now_currency_price(total)}</b></header>
      <ul>${lines.map(
        ({ name, tools, amount }) => html`<li class="row">${name}<span class="tools">${tools}</span>
          <span class="num${numeric(amount) < 0 && ' out'}">${now_currency_price(amount)}</span></li>`,
      )}</ul>
    </li>`,
  )}`

const tool = (kind: string, entry: ReportEntry, pay_name: string, dialog: string, picture: string, title: string) =>
  html`<button class="bare ${kind}" data-dialog="${dialog}" data-id="${entry.id}" data-up_date="${entry.up_date}"
    data-order_total="${entry.order_total}" data-pay_name="${pay_name}" title="${title}">${icon(picture)}</button>`

/** The line of an entry: a payment for an order, one from the terminal, or money that staff put in or took out. */
function line(entry: ReportEntry, pay_name: string, mayEdit: boolean): Line {
  const { order_total: amount, oid, orderid, order_id, mpecr_inv_no, remark } = entry
  const edits =
    mayEdit &&
    html`${tool('edit_offlinepaymtn_date', entry, pay_name, 'edit_offlinepaymtn_date', 'calendar', t('更改日期', 'Edit date'))}
      ${tool('edit_offlinepaymtn_info', entry, pay_name, 'edit_offline_payment_info', 'card', t('更改支付', 'Edit payment'))}`
  if (Number(oid) > 0) {
    const name = html`<button class="bare viewhistory" id="AABB${orderid}" data-navigation-target="orderdetail">${order_id}</button>`
    return { name, tools: edits, amount }
  }
  if (present(mpecr_inv_no)) return { name: html`<span>#${mpecr_inv_no}</span>`, tools: edits, amount }
  const comesBack =
    numeric(amount) < 0 &&
    html`<button class="bare" data-dialog="return_pay" title="${t('返回費用', 'return fee')}">${icon('undo')}</button>`
  return { name: html`<span>${remark}</span>`, tools: html`${comesBack}${edits}`, amount }
}

/** The report, by payment method. One whose total is 0 is left out, even if it has entries: there is nothing to count. */
export const reportView = ({ offpay }: Partial<Report>, mayEdit: boolean, named: (method: string) => Html): Html =>
  reportGroups(
    Object.values(offpay ?? {})
      .filter(({ total }) => numeric(total) !== 0)
      .map(({ total, pay_name, list }) => ({
        heading: named(pay_name),
        total,
        lines: listed(list).map((entry) => line(entry, pay_name, mayEdit)),
      })),
  )
