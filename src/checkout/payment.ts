import { amount, cents, sumCents } from '../lib/money.ts'

/** The amount of each method, in the order in which they were picked. */
type Split = Record<string, string>

export interface Payment {
  /** The grand total; empty until it is known. */
  total: string
  split: Split
  /** What the customer gets back. */
  change: number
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
 * The money that goes back to the customer, by method: for returned goods, or because more was taken than the sale
 * costs now.
 */
export const paidBack = ({ split }: Payment): Split => only(split, (method) => cents(split[method]) < 0)

/** Money that was taken already. It stays, whatever staff pick. */
const taken = (split: Split): Split => only(split, (method) => method === credit || method === terminal)

/** The rest to pay, in cents. Below 0, the customer gets money back. */
const left = ({ total, split }: Payment): number => cents(total) - add(split)

export const due = (payment: Payment): number => amount(left(payment))

/** Whether nothing is left to pay, and a method is chosen. */
export const isPaid = (payment: Payment): boolean => left(payment) === 0 && Object.keys(payment.split).length > 0

/** A typed amount, reduced to digits and one point. The point is easily pressed twice. */
export const amountText = (text: string): string => text.replace(/[^\d.]/g, '').replace(/(\..*)\./, '$1')

/** The split that another method is added to. If all is paid, the next method starts a new one. */
const base = (payment: Payment): Split => (left(payment) > 0 ? payment.split : taken(payment.split))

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
  const last = Object.keys(payment.split).at(-1)!
  if (last in taken(payment.split)) return payment
  const before = { ...payment, split: only(payment.split, (method) => method !== last), change: 0 }
  const given = cents(payment.split[last]) + cents(payment.change)
  const isOther = payment.change ? cents(received) !== given : overpays(before, received)
  return isOther ? before : payment
}

/**
 * Adds a method. Without an amount, it pays the whole rest. `exceeded`: the amount was more than the rest, so only the
 * rest counts.
 */
export function pick(payment: Payment, method: string, received: string): Payment & { exceeded: boolean } {
  const others = only(base(payment), (other) => other !== method)
  const open = cents(payment.total) - add(others)
  const given = cents(received)
  const part = given > 0 && given < open
  const more = open > 0 && given > open
  const withChange = method === cashWithChange
  // If one method pays everything, the service gets the text of the total for it: 100.0, not 100.
  const whole = !part && !withChange && !Object.keys(others).length
  return {
    total: payment.total,
    split: { ...others, [method]: whole ? payment.total : String(amount(part ? given : open)) },
    change: withChange && more ? amount(given - open) : 0,
    exceeded: more && !withChange,
  }
}

/** Whether more money was taken than the sale costs now: goods were removed, or the customer has paid twice. */
export const isOvertaken = ({ total, split }: Payment): boolean => add(split) > Math.max(0, cents(total))

/** The payment after a reload. It counts if it still fits the sale. The change is worked out again. */
export const resume = (split: Split): Payment => ({
  total: '',
  split: only(split, (method) => method !== cashWithChange),
  change: 0,
})

/** Removes the chosen methods. Money that was taken stays. */
export const reset = (payment: Payment): Payment => ({ ...payment, split: taken(payment.split), change: 0 })

/** Once change is due, counts all cash together: what is too much of it is the change. If none is needed, none of it is change. */
function countCash(payment: Payment): Payment {
  const { [cash]: whole, [cashWithChange]: part, ...others } = payment.split
  if (!part) return payment
  const received = cents(whole) + cents(part) + cents(payment.change)
  const needed = left({ ...payment, split: others })
  const [method, paid] = needed > 0 && needed < received ? [cashWithChange, needed] : [cash, received]
  return { ...payment, split: { ...others, [method]: String(amount(paid)) }, change: amount(received - paid) }
}

/**
 * Updates a payment to the new total, and to the credit and terminal payments that were taken meanwhile. Chosen methods
 * stay while they fit. The one that paid the whole rest is removed, since the rest has changed. What was paid twice stays,
 * whatever the total, until staff give one back.
 */
export function fold(
  payment: Payment,
  total: string,
  money: { [credit]: number; [terminal]: number },
  isPaidTwice = false,
): Payment {
  const amounts = Object.entries(money).filter(([, one]) => one)
  const now = Object.fromEntries(amounts.map(([method, one]) => [method, String(one)]))
  const picked = Object.entries(only(payment.split, (method) => !(method in money)))
  const all = { total, split: { ...now, ...Object.fromEntries(picked) }, change: payment.change }
  if (isPaidTwice) return countCash(all)
  if (left(all) === 0) return all
  if (left(payment) <= 0) picked.pop()
  const next = { total, split: { ...now, ...Object.fromEntries(picked) }, change: 0 }
  // After a reload, the total before isn't known.
  return payment.total && left(next) >= 0 ? next : reset(next)
}

export const change = '找續'

/** The amounts that the customer gave by each method, and the change. */
export function handedOver({ split, change: back }: Payment): [way: string, amount: number][] {
  const paid = Object.entries(split).map(([method, paid]): [string, number] =>
    method === cashWithChange ? [cash, amount(cents(paid) + cents(back))] : [method, amount(cents(paid))],
  )
  return back ? [...paid, [change, back]] : paid
}

/** The payment as a text for the order's record. */
export function paymentText(payment: Payment): string {
  const parts = Object.entries(payment.split).map(([method, paid]) =>
    method === cashWithChange && payment.change
      ? `${method}[$${amount(cents(paid) + cents(payment.change))}] > ${change}[$${payment.change.toFixed(1)}]`
      : `${method}[$${paid}]`,
  )
  return parts.join('+') + (parts.length && left(payment) > 0 ? '+' : '')
}
