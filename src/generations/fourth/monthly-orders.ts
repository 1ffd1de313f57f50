import { fullDay } from '../../lib/dates.ts'
import { present, wholeList } from '../../lib/lists.ts'
import { el, show } from '../../lib/page/page.ts'
import type { Fields } from '../../lib/service/service.ts'
import { find_order as find } from '../../orders/list/search.ts'
import type { OrderSummary } from '../../orders/order.ts'

/** The numbers of a month's lists, by the status of their orders. */
const ofMonth: Record<string, number> = { '': 2, A: 3, B: 4, C: 5, D: 6 }

/** Older services list the orders of a month, not of a range of dates, and have a number for each status. */
export const listOfMonth = ({ gettype, order_status, start_date }: Fields): Fields =>
  Number(gettype) === 200
    ? { gettype: ofMonth[String(order_status)], setdate: String(start_date).slice(0, 7) }
    : { setdate: 0 }

/**
 * From ticked orders, staff can collect only payments on delivery, and each in full. A bank transfer can't be collected, so its
 * `pay_way` is removed.
 */
const collected = (order: OrderSummary): OrderSummary => ({
  ...order,
  ...(order.pay_way === 'dona' && { checkout_price: order.total_price }),
  ...(order.pay_way === 'tt' && { pay_way: '' }),
})

export const readList = ({ vela_order_list, ...answer }: { vela_order_list?: OrderSummary[] | null }): object => ({
  ...answer,
  vela_order_list: wholeList<OrderSummary>(vela_order_list).map((order) => (present(order) ? collected(order) : null)),
})

/** One field for the month takes the place of the dates. */
export function set_order_dates(): void {
  const month = el('setdate')
  month.type = 'month'
  month.defaultValue = fullDay(new Date()).slice(0, 7)
  show('.date_range_area')
}

/** Older services know an order by the last six characters of the number on its receipt. */
export const find_order: typeof find = (number) => find(number.replace(/\s/g, '').slice(-6))
