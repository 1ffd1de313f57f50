/*
 * Fills the offline report each time its page opens: the payments of all queued orders are grouped
 * by method, with a total for each group and one for all. Every line is a button that carries its
 * order's place in the queue, by which the order's details can be found.
 */
import { reportGroups } from '../backoffice/report-view.ts'
import { methodName } from '../checkout/method-names.ts'
import { now_currency_price, sumAmounts } from '../lib/money.ts'
import { html, put } from '../lib/page/html.ts'
import { el, setText } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import type { Row } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'
import type { OfflineOrder } from './order.ts'
import { numberOf, offlineOrders } from './queue.ts'

/** A payment of an order, with the order's place in the queue. */
interface Payment {
  place: number
  number: string
  paid: Numeric
}

/** The payments by method, in the order in which the methods first appear. */
function paymentsByMethod(orders: readonly OfflineOrder[]): Map<string, Payment[]> {
  const methods = new Map<string, Payment[]>()
  for (const [place, order] of orders.entries()) {
    for (const [method, paid] of Object.entries(order.pay_array ?? {})) {
      // An order paid in two ways gets an entry under both methods, with the same number. Passing
      // the place spares `numberOf` a search through the queue.
      methods.set(method, [...(methods.get(method) ?? []), { place, number: numberOf(order, place), paid }])
    }
  }
  return methods
}

/**
 * Gives the total of one method as well as that of the whole report.
 */
const totalOf = (payments: readonly Payment[]): number => sumAmounts(payments.map(({ paid }) => paid))

/** Shows the report of all offline sales on this device, uploaded or not. */
function getreport_offline(): void {
  const methods = [...paymentsByMethod(offlineOrders())]
  const groups = methods.map(([method, payments]) => ({
    heading: methodName(method),
    total: totalOf(payments),
    lines: payments.map(({ place, number, paid }) => ({
      name: html`<button class="bare viewhistory_offline" data-key="${place}" data-navigation-target="orderdetail_offline">${number}</button>`,
      amount: paid,
    })),
  }))
  // Payments are counted here, not sales: one order paid in cash and by card adds 2.
  const all = methods.flatMap(([, payments]) => payments)
  put(el('report_totalprice_offline'), now_currency_price(totalOf(all)))
  setText('#report_totalqty_offline', `(${all.length})`)
  const none = html`<li class="soft">${both('未有記錄', 'There are no entries')}</li>`
  put(el('report_pay_list_offline'), groups.length ? reportGroups(groups) : none)
}

export const offlineReportRows: Row[] = [['opened', '#reportarea_offline', getreport_offline]]
