import { onDelivery } from '../checkout/payment.ts'
import { parsed, present } from '../lib/lists.ts'
import { amount, cents, sumAmounts } from '../lib/money.ts'
import type { Words } from '../lib/page/texts.ts'
import type { ShownOrder } from './detail/shown-order.ts'
import type { OrderSummary } from './order.ts'

/**
 * The payment fields of an order. A sale with consignors' goods becomes several orders, and only the first has the discounts.
 * Until staff change an order's payment, its `checkout_price` and `pay_array` are those of the whole sale. If an order is paid
 * in part, `checkout_price` is the paid part.
 */
export type Payments = Pick<OrderSummary, 'pay_array' | 'checkout_price' | 'total_price'>

const paymentsOf = ({ pay_array }: Partial<Payments>) => parsed<Record<string, unknown>>(pay_array)

/**
 * How many cents the sale's other orders cost. The result is below 0 if another order has the discounts for this order's goods,
 * and undefined if the fields are missing.
 */
export function costOfOtherOrders(order: Partial<Payments>): number | undefined {
  const { checkout_price, total_price } = order
  const payments = paymentsOf(order)
  const othersIn = (whole: unknown) => {
    const others = cents(whole) - cents(total_price)
    // The cents that are cut off a total don't count.
    return Math.abs(others) < 100 ? 0 : others
  }
  const named = present(checkout_price) ? othersIn(checkout_price) : undefined
  // If `checkout_price` is the order's total, there are no other orders. Payments may still be higher, if a coupon is worth more.
  if (named === 0 || !payments) return named
  return othersIn(sumAmounts(Object.values(payments))) || named || 0
}

/** The amount that is still to be paid for an order, and how. `OK`: nothing is due. */
export function amountDue(order: OrderSummary): { way: 'dona' | 'tt' | 'OK'; due: number } {
  const { pay_way, payment_status, pay_way_text, checkout_price, total_price, order_type } = order
  const open = payment_status !== 'C'
  const payments = paymentsOf(order)
  // `sum` may be for the whole sale, but no more than the order's own total is due.
  const due = (way: 'dona' | 'tt', sum: unknown) => ({
    way,
    due: amount(Math.max(0, Math.min(cents(sum), cents(total_price)))),
  })
  // After a deposit, `pay_array` tells how much is left to pay on delivery.
  if (pay_way === 'dona' && open) return due('dona', payments?.[onDelivery] ?? checkout_price)
  if (payment_status === 'P' && Number(order_type) === 3)
    return due('dona', amount(cents(total_price) - cents(checkout_price)))
  if (String(pay_way_text ?? '').includes(onDelivery) && open)
    return payments ? due('dona', payments[onDelivery]) : { way: 'OK', due: 0 }
  if (pay_way === 'tt' && payment_status === 'A') return due('tt', checkout_price)
  return { way: 'OK', due: 0 }
}

/** Whether an order isn't fully paid. */
export const isOpen = ({ payment }: Pick<ShownOrder, 'payment'>): boolean => 'ABP'.includes(payment)

/** The warning that an order isn't fully paid, with what staff have to do before they go on. */
export function openPayment(order: ShownOrder, [zh, en]: Words): Words | false {
  const due = order.due && `$${order.due.toFixed(2)}`
  return (
    isOpen(order) && [
      `注意：此訂單尚未全部付款${due ? `，尚欠 ${due}` : ''}。${zh}`,
      `Note: this order is not fully paid${due ? `: ${due} is still due` : ''}. ${en}`,
    ]
  )
}
