import { sumAmounts } from '../lib/money.ts'
import type { Said } from './frame.ts'

/** What the terminal took a payment from, as the service and the order call it. */
export type PaymentKind = 'macaupass' | 'simplepay' | 'simplepay_coupon'

/** Kept: a field that is there and empty counts. */
export const has = (said: Said, name: string): boolean => name in said && !['null', '""'].includes(said[name]!)

/** What a sale was paid with. Cards are told first, for some carry the fields of a wallet too. */
export function kindOf(said: Said): PaymentKind | undefined {
  if (has(said, 'CARDTYPE')) return 'macaupass'
  if (has(said, 'PAY_MODE')) return 'simplepay'
  return has(said, 'COUPONSSUMAMT') ? 'simplepay_coupon' : undefined
}

/** The number of a payment in the order and in every list: when it was, and its invoice number at the terminal. */
export const paymentCode = ({ TXNDATE = '', TXNTIME = '', INVOICENO = '' }: Said): string =>
  `${TXNDATE}${TXNTIME}-${INVOICENO}`

/** Some terminals write dates with hyphens of their own. */
export const invoiceOf = (code: string): string => code.slice(code.lastIndexOf('-') + 1)

/** Kind of payment to its number to its amount, as the terminal wrote it. */
export type TerminalPayments = Record<string, Record<string, string>>

export const bookPayment = (
  payments: TerminalPayments,
  kind: PaymentKind,
  code: string,
  paid: string,
): TerminalPayments => ({
  ...payments,
  [kind]: { ...payments[kind], [code]: paid },
})

/** A kind whose last payment goes, goes too. */
export function dropPayment(payments: TerminalPayments, code: string): TerminalPayments {
  const left = Object.entries(payments).map(([kind, { [code]: _, ...others }]) => [kind, others] as const)
  return Object.fromEntries(left.filter(([, others]) => Object.keys(others).length))
}

export const sumPayments = (payments: TerminalPayments): number =>
  sumAmounts(Object.values(payments).flatMap(Object.values))
