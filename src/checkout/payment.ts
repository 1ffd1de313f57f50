import { amount, cents, sumCents } from '../lib/money.ts'

/** Method to amount, in the order in which they were picked. */
type Split = Record<string, string>

export interface Payment {
  /** The grand total; empty until it is known. */
  total: string
  split: Split
  /** What the customer gets back. */
  change: number
}

/** Methods that the system itself speaks of. Their names are keys of the split, and stand in every record. */
export const cash = '現金支付'
export const onDelivery = '貨到支付'
export const credit = '現金購物禮券'
export const terminal = '澳門通支付平台'
export const cashWithChange = '現金支付找續'

const add = (split: Split): number => sumCents(Object.values(split))
const only = (split: Split, keeps: (method: string) => boolean): Split =>
  Object.fromEntries(Object.entries(split).filter(([method]) => keeps(method)))

/** What the customer gets back, by method: for returned goods, and of money that was taken for more than is sold now. */
export const paidBack = ({ split }: Payment): Split => only(split, (method) => cents(split[method]) < 0)

/** Money already taken: it stays whatever the cashier picks. */
const taken = (split: Split): Split => only(split, (method) => method === credit || method === terminal)

/** What is left to pay, in cents. Below 0 the customer gets money back. */
const left = ({ total, split }: Payment): number => cents(total) - add(split)

export const due = (payment: Payment): number => amount(left(payment))

/** Nothing remains, and somebody said how it is paid. */
export const isPaid = (payment: Payment): boolean => left(payment) === 0 && Object.keys(payment.split).length > 0

/** An amount as it is typed: digits and one point. A point that was pressed twice doesn't make it unreadable. */
export const amountText = (text: string): string => text.replace(/[^\d.]/g, '').replace(/(\..*)\./, '$1')

/** What another method adds to. Once all is paid, picking again starts afresh. */
const base = (payment: Payment): Split => (left(payment) > 0 ? payment.split : taken(payment.split))

/** What another method may pay at most. */
export const open = (payment: Payment): number => amount(cents(payment.total) - add(base(payment)))

/** The customer hands over more than remains to be paid. An empty field means: pays it all. */
export const overpays = (payment: Payment, received: string): boolean =>
  open(payment) > 0 && cents(received) > cents(open(payment))

/**
 * The cashier picks a method for what was received; without an amount it pays all that the others leave. `exceeded`: it
 * was more than remains, and that is what counts.
 */
export function pick(payment: Payment, method: string, received: string): Payment & { exceeded: boolean } {
  const others = only(base(payment), (other) => other !== method)
  const open = cents(payment.total) - add(others)
  const given = cents(received)
  const part = given > 0 && given < open
  const more = open > 0 && given > open
  const withChange = method === cashWithChange
  // Kept: a single method that pays everything carries the total as it is written, 100.0.
  const whole = !part && !withChange && !Object.keys(others).length
  return {
    total: payment.total,
    split: { ...others, [method]: whole ? payment.total : String(amount(part ? given : open)) },
    change: withChange && more ? amount(given - open) : 0,
    exceeded: more && !withChange,
  }
}

/** The money already taken exceeds what the sale comes to, since it shrank. */
export const isOvertaken = ({ total, split }: Payment): boolean => add(taken(split)) > Math.max(0, cents(total))

/** What was picked before the page was loaded: it counts if it still pays the sale. Change is paid out anew. */
export const resume = (split: Split): Payment => ({
  total: '',
  split: only(split, (method) => method !== cashWithChange),
  change: 0,
})

/** Drops what was picked. Money already taken stays. */
export const reset = (payment: Payment): Payment => ({ ...payment, split: taken(payment.split), change: 0 })

/**
 * Brings a payment up to what the sale comes to now, and to the credit and terminal payments taken meanwhile.
 * The methods picked before stay while they fit, but for the one that paid all the rest: the rest is another now.
 */
export function fold(payment: Payment, total: string, money: { [credit]: number; [terminal]: number }): Payment {
  const amounts = Object.entries(money).filter(([, one]) => one)
  const now = Object.fromEntries(amounts.map(([method, one]) => [method, String(one)]))
  const picked = Object.entries(only(payment.split, (method) => !(method in money)))
  const same = total === payment.total && add(now) === add(taken(payment.split))
  if (!same && payment.total && left(payment) <= 0) picked.pop()
  const next = { total, split: { ...now, ...Object.fromEntries(picked) }, change: same ? payment.change : 0 }
  const fits = payment.total ? left(next) >= 0 : left(next) === 0
  return same || fits ? next : reset(next)
}

export const change = '找續'

/** What the customer handed over in each way, and what goes back. */
export function handedOver({ split, change: back }: Payment): [way: string, amount: number][] {
  const paid = Object.entries(split).map(([method, paid]): [string, number] =>
    method === cashWithChange ? [cash, amount(cents(paid) + cents(back))] : [method, amount(cents(paid))],
  )
  return back ? [...paid, [change, back]] : paid
}

/** How the sale is paid, as its record tells it. */
export function paymentText(payment: Payment): string {
  const parts = Object.entries(payment.split).map(([method, paid]) =>
    method === cashWithChange && payment.change
      ? `${method}[$${amount(cents(paid) + cents(payment.change))}] > ${change}[$${payment.change.toFixed(1)}]`
      : `${method}[$${paid}]`,
  )
  return parts.join('+') + (parts.length && left(payment) > 0 ? '+' : '')
}
