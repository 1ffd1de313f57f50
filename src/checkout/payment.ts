import { lastOf } from '../lib/lists.ts'
import { amount, cents, sumCents } from '../lib/money.ts'

/** The amount of each method: first what credit and the terminal have taken, then the others as they were picked. */
type Split = Record<string, string>

/**
 * How a sale is paid. In whatever order staff take the steps:
 * - What the customer has handed over stays until all is paid. Then the next method replaces the last.
 * - A method that was picked for the whole rest goes once another one is tapped, or the rest changes.
 * - Pay on delivery is only a promise. It stays beside other methods, but goes once the rest changes.
 */
export interface Payment {
  /** The grand total; empty until it is known. */
  total: string
  given: Split
  /** The method that was picked for the whole rest. */
  whole?: string | undefined
}

/** The methods that the code itself needs to know. Records use these names. */
export const cash = '現金支付'
export const onDelivery = '貨到支付'
/** A member's stored credit. The screen and the service call it a voucher. */
export const credit = '現金購物禮券'
export const giftCertificate = '購物禮券'
/** Whether a payment by credit has a placeholder instead of its unknown number. */
export const isUnknown = (number: string): boolean => number.startsWith('?')
export const terminal = '澳門通支付平台'
export const cashWithChange = '現金支付找續'

const add = (split: Split): number => sumCents(Object.values(split))
const only = (split: Split, keeps: (method: string) => boolean): Split =>
  Object.fromEntries(Object.entries(split).filter(([method]) => keeps(method)))

/** Cash has another name in an order if the customer got change. */
export const isCash = (method: string): boolean => method === cash || method === cashWithChange

/** The cash that was handed over, change included. */
export const cashIn = ({ given }: Payment): number => amount(add(only(given, isCash)))

/** All cash as one amount, as it stands in the order if the customer gets change. */
const withChange = ({ given }: Payment, paid: number): Split => ({
  ...only(given, (method) => !isCash(method)),
  [cashWithChange]: String(paid),
})

/**
 * What each method really pays. Cash pays what the other methods leave, and the rest of the cash is change. If the other methods
 * alone pay too much, all money counts until staff refund some.
 */
export function counted(payment: Payment): Split {
  const others = only(payment.given, (method) => !isCash(method))
  const needed = cents(payment.total) - add(others)
  if (needed < 0 || cents(cashIn(payment)) <= needed) return payment.given
  return needed || !Object.keys(others).length ? withChange(payment, amount(needed)) : others
}

/** An amount with one decimal, as orders have it, or with cents if there are any: the terminal may have given a discount. */
export const shortText = (paid: number): string => paid.toFixed(cents(paid) % 10 ? 2 : 1)

/** The change. Refunds are in `paidBack`. */
export const changeOf = (payment: Payment): number => amount(add(payment.given) - add(counted(payment)))

/**
 * The money that goes back to the customer, by method: for returned goods, or because more was taken than the sale
 * costs now.
 */
export const paidBack = ({ given }: Payment): Split => only(given, (method) => cents(given[method]) < 0)

/** Money that was taken already. It stays, whatever staff pick. */
const isTaken = (method: string): boolean => method === credit || method === terminal
const taken = (given: Split): Split => only(given, isTaken)

/**
 * Whether the customer has handed this amount over. A method for the whole rest is only picked so far, a refund goes out once
 * the order is placed, and pay on delivery is a promise.
 */
const isHandedOver = ({ given, whole }: Payment, method: string): boolean =>
  method !== whole && method !== onDelivery && cents(given[method]) > 0

/** The rest to pay, in cents. Below 0, the customer gets money back. */
const left = (payment: Payment): number => cents(payment.total) - add(counted(payment))

export const due = (payment: Payment): number => amount(left(payment))

/** Whether nothing is left to pay, and a method is chosen. */
export const isPaid = (payment: Payment): boolean => left(payment) === 0 && Object.keys(payment.given).length > 0

/** A typed amount, reduced to digits and one point. The point is easily pressed twice. */
export const amountText = (text: string): string => text.replace(/[^\d.]/g, '').replace(/(\..*)\./, '$1')

/**
 * The payments that stay when staff pick another method. If nothing is left to pay, the new one replaces the last, or all the cash
 * if there is change.
 */
function base(payment: Payment): Split {
  const { given } = payment
  const last = lastOf(Object.keys(given).filter((method) => !isTaken(method)))
  if (left(payment) > 0 || !last) return given
  const isReplaced = changeOf(payment) ? isCash : (method: string) => method === last
  return base({ ...payment, given: only(given, (method) => !isReplaced(method)) })
}

/** The most that the next method may pay. Once all is paid, it can replace the last method's amount. */
export const open = (payment: Payment): number => amount(cents(payment.total) - add(base(payment)))

/** Whether the typed amount is more than the rest. An empty field means the whole rest. */
export const overpays = (payment: Payment, received: string): boolean =>
  open(payment) > 0 && cents(received) > cents(open(payment))

/**
 * The payment after staff have typed another amount. If there was change, the amount replaces the received cash. If it is more
 * than the rest, the method that was picked for the rest is removed: only cash with change can pay more.
 */
export function retyped(payment: Payment, received: string): Payment {
  const { total, given } = payment
  if (changeOf(payment)) {
    const isOther = cents(received) !== cents(cashIn(payment))
    return isOther ? { total, given: only(given, (method) => !isCash(method)) } : payment
  }
  return isPaid(payment) && overpays(payment, received) ? { total, given: base(payment) } : payment
}

/**
 * Adds a method. Without an amount, it pays the whole rest. `exceeded`: the amount was more than the rest, so only the
 * rest counts.
 */
export function pick(payment: Payment, method: string, received: string): Payment & { exceeded: boolean } {
  const before = base(payment)
  const gives = method === cashWithChange
  // If a method is picked again, its new amount replaces the old one. Only cash with change is added to earlier cash.
  const others = only(before, (other) => other !== method && (method !== cash || !isCash(other)))
  const open = cents(payment.total) - add(others)
  const given = cents(received) && cents(received) + (gives ? cents(before[method]) : 0)
  const exceeded = !gives && open > 0 && given > open
  const paid = given > 0 && open > 0 && !exceeded ? given : open
  // If one method pays everything, the service gets the text of the total for it: 100.0, not 100.
  const isAll = paid === open && !gives && !Object.keys(others).length
  return {
    total: payment.total,
    given: { ...others, [method]: isAll ? payment.total : String(amount(paid)) },
    whole: paid === open ? method : undefined,
    exceeded,
  }
}

/** Whether credit and the terminal alone have paid more than the sale costs now. */
export const isOvertaken = ({ total, given }: Payment): boolean => add(taken(given)) > Math.max(0, cents(total))

/** What staff have taken themselves, in cash or by card, so that they would also have to give it back. */
export const givenByHand = (payment: Payment): Split =>
  only(payment.given, (method) => !isTaken(method) && isHandedOver(payment, method))

export const hasGivenByHand = (payment: Payment): boolean => Object.keys(givenByHand(payment)).length > 0

/** Removes the chosen methods. Money that was taken stays. */
export const reset = ({ total, given }: Payment): Payment => ({ total, given: taken(given) })

/** Counts the method that was picked for the rest as handed over: it stays, whatever is left to pay. */
export const confirmed = ({ total, given }: Payment): Payment => ({ total, given })

/** Without the method that was picked for the whole rest. */
export const withoutRest = ({ total, given, whole }: Payment): Payment => ({
  total,
  given: only(given, (method) => method !== whole),
})

/** Without methods that were only picked: the customer hasn't paid with them yet. */
export const onlyReceived = (payment: Payment): Payment => ({
  total: payment.total,
  given: only(payment.given, (method) => isTaken(method) || isHandedOver(payment, method)),
})

/**
 * Updates a payment to the new total, and to the credit and terminal payments that were taken meanwhile. What was handed over
 * stays.
 */
export function fold(payment: Payment, total: string, money: { [credit]: number; [terminal]: number }): Payment {
  const amounts = Object.entries(money).filter(([, one]) => one)
  const now = Object.fromEntries(amounts.map(([method, one]) => [method, String(one)]))
  const isSameRest = cents(total) - add(now) === cents(payment.total) - add(taken(payment.given))
  const { given, whole } = isSameRest ? payment : onlyReceived(payment)
  return { total, given: { ...now, ...only(given, (method) => !isTaken(method)) }, whole }
}

export const change = '找續'

/** The amount of each method. If there is change, all cash is one amount. */
const ways = (payment: Payment): [method: string, amount: string][] =>
  Object.entries(changeOf(payment) ? withChange(payment, cashIn(payment)) : payment.given)

/** The amount of each method, and the change, as the screen shows them. */
export function handedOver(payment: Payment): (readonly [way: string, amount: string | number])[] {
  const back = changeOf(payment)
  const given = ways(payment).map(([method, one]) => [method === cashWithChange ? cash : method, one] as const)
  return back ? [...given, [change, back]] : given
}

/** The payment as a text for the customer display. */
export function paymentText(payment: Payment): string {
  const back = changeOf(payment)
  const parts = ways(payment).map(
    ([method, given]) =>
      `${method}[$${given}]${back && method === cashWithChange ? ` > ${change}[$${shortText(back)}]` : ''}`,
  )
  return parts.join('+') + (parts.length && left(payment) > 0 ? '+' : '')
}
