import { amount, cents, sumCents } from '../lib/money.ts'

/** The amount of each method, in the order in which they were picked. */
type Split = Record<string, string>

export interface Payment {
  /** The grand total; empty until it is known. */
  total: string
  /** What the customer has handed over. */
  given: Split
}

/** The methods that the code itself needs to know. Records use these names. */
export const cash = '現金支付'
export const onDelivery = '貨到支付'
export const credit = '現金購物禮券'
export const shoppingVoucher = '購物禮券'
/** Stands for the number of a payment by credit that nobody knows. */
export const isUnknown = (number: string): boolean => number.startsWith('?')
export const terminal = '澳門通支付平台'
export const cashWithChange = '現金支付找續'

const add = (split: Split): number => sumCents(Object.values(split))
const only = (split: Split, keeps: (method: string) => boolean): Split =>
  Object.fromEntries(Object.entries(split).filter(([method]) => keeps(method)))

/**
 * What counts of the money that was handed over. Cash with change pays what the other methods leave. If they leave nothing, the
 * customer has paid twice: then all of it counts, until staff give one payment back.
 */
export function counted({ total, given }: Payment): Split {
  const { [cashWithChange]: received, ...others } = given
  const needed = cents(total) - add(others)
  return needed > 0 && needed < cents(received) ? { ...given, [cashWithChange]: String(amount(needed)) } : given
}

/** What the customer gets back. */
export const changeOf = (payment: Payment): number => amount(add(payment.given) - add(counted(payment)))

/**
 * The money that goes back to the customer, by method: for returned goods, or because more was taken than the sale
 * costs now.
 */
export const paidBack = ({ given }: Payment): Split => only(given, (method) => cents(given[method]) < 0)

/** Money that was taken already. It stays, whatever staff pick. */
const taken = (given: Split): Split => only(given, (method) => method === credit || method === terminal)

/** The rest to pay, in cents. Below 0, the customer gets money back. */
const left = (payment: Payment): number => cents(payment.total) - add(counted(payment))

export const due = (payment: Payment): number => amount(left(payment))

/** Whether nothing is left to pay, and a method is chosen. */
export const isPaid = (payment: Payment): boolean => left(payment) === 0 && Object.keys(payment.given).length > 0

/** A typed amount, reduced to digits and one point. The point is easily pressed twice. */
export const amountText = (text: string): string => text.replace(/[^\d.]/g, '').replace(/(\..*)\./, '$1')

/** What another method is added to. If all is paid, the next method starts anew. */
const base = (payment: Payment): Split => (left(payment) > 0 ? payment.given : taken(payment.given))

/** The most that another method may pay. */
export const open = (payment: Payment): number => amount(cents(payment.total) - add(base(payment)))

/** Whether the typed amount is more than the rest. An empty field means the whole rest. */
export const overpays = (payment: Payment, received: string): boolean =>
  open(payment) > 0 && cents(received) > cents(open(payment))

/**
 * The payment once another amount is typed. What paid the whole rest, or gave change, was for the amount before: if the
 * customer hands over more than is due, only cash with change can take its place.
 */
export function retyped(payment: Payment, received: string): Payment {
  if (!isPaid(payment)) return payment
  const last = Object.keys(payment.given).at(-1)!
  if (last in taken(payment.given)) return payment
  const before = { ...payment, given: only(payment.given, (method) => method !== last) }
  const isOther = changeOf(payment) ? cents(received) !== cents(payment.given[last]) : overpays(before, received)
  return isOther ? before : payment
}

/**
 * Adds a method. Without an amount, it pays the whole rest. `exceeded`: the amount was more than the rest, so only the
 * rest counts.
 */
export function pick(payment: Payment, method: string, received: string): Payment & { exceeded: boolean } {
  const before = base(payment)
  const others = only(before, (other) => other !== method)
  const open = cents(payment.total) - add(others)
  const withChange = method === cashWithChange
  // More cash is added to what wasn't enough.
  const given = cents(received) && cents(received) + (withChange ? cents(before[method]) : 0)
  const exceeded = !withChange && open > 0 && given > open
  const paid = given > 0 && open > 0 && !exceeded ? given : open
  // If one method pays everything, the service gets the text of the total for it: 100.0, not 100.
  const whole = paid === open && !withChange && !Object.keys(others).length
  return {
    total: payment.total,
    given: { ...others, [method]: whole ? payment.total : String(amount(paid)) },
    exceeded,
  }
}

/** Whether more money was taken than the sale costs now: goods were removed, or the customer has paid twice. */
export const isOvertaken = (payment: Payment): boolean => add(counted(payment)) > Math.max(0, cents(payment.total))

/** Removes the chosen methods. Money that was taken stays. */
export const reset = (payment: Payment): Payment => ({ ...payment, given: taken(payment.given) })

/**
 * Updates a payment to the new total, and to the credit and terminal payments that were taken meanwhile. Chosen methods
 * stay while they fit. The one that paid the whole rest is removed once the rest has changed. If the customer has paid twice,
 * both payments stay, whatever the total, and the other one still does as staff give one back.
 */
export function fold(
  payment: Payment,
  total: string,
  money: { [credit]: number; [terminal]: number },
  isPaidTwice = false,
): Payment {
  const amounts = Object.entries(money).filter(([, one]) => one)
  const now = Object.fromEntries(amounts.map(([method, one]) => [method, String(one)]))
  const picked = Object.entries(only(payment.given, (method) => !(method in money)))
  const withWays = (ways: typeof picked): Payment => ({ total, given: { ...now, ...Object.fromEntries(ways) } })
  const isSameRest = cents(total) - add(now) === cents(payment.total) - add(taken(payment.given))
  const next = withWays(isSameRest || isPaidTwice || left(payment) !== 0 ? picked : picked.slice(0, -1))
  return left(next) >= 0 || (isPaidTwice && amounts.length) ? next : reset(next)
}

export const change = '找續'

/** What the customer has handed over by each method, and the change. */
export function handedOver(payment: Payment): (readonly [way: string, amount: string | number])[] {
  const back = changeOf(payment)
  const ways = Object.entries(payment.given).map(
    ([method, given]) => [method === cashWithChange ? cash : method, given] as const,
  )
  return back ? [...ways, [change, back]] : ways
}

/** The payment as a text for the order's record. */
export function paymentText(payment: Payment): string {
  const back = changeOf(payment)
  const parts = Object.entries(payment.given).map(
    ([method, given]) =>
      `${method}[$${given}]${back && method === cashWithChange ? ` > ${change}[$${back.toFixed(1)}]` : ''}`,
  )
  return parts.join('+') + (parts.length && left(payment) > 0 ? '+' : '')
}
