import { sumAmounts } from '../lib/money.ts'
import type { Said } from './frame.ts'

/** The kind of a payment, as the service and the order name it. */
export type PaymentKind = 'macaupass' | 'simplepay' | 'simplepay_coupon'

/** Whether an answer has a field. An empty one counts, too: the terminal tells the kind of a payment by which fields come. */
export const has = (said: Said, name: string): boolean => name in said && !['null', '""'].includes(said[name]!)

/** The kind of a payment. Cards are checked first, because some answers for cards also have the fields of a wallet. */
export function kindOf(said: Said): PaymentKind | undefined {
  if (has(said, 'CARDTYPE')) return 'macaupass'
  if (has(said, 'PAY_MODE')) return 'simplepay'
  return has(said, 'COUPONSSUMAMT') ? 'simplepay_coupon' : undefined
}

/** The number of a payment in orders and lists: its date, time and invoice number, or else the command's number. */
export const paymentCode = ({ TXNDATE = '', TXNTIME = '', TXNNO = '', INVOICENO = TXNNO }: Said): string =>
  `${TXNDATE}${TXNTIME}-${INVOICENO}`

/** The invoice number at the end of a payment's number. The date before it may contain hyphens. */
export const invoiceOf = (code: string): string => code.slice(code.lastIndexOf('-') + 1)

/** The amounts by kind of payment and number, as the terminal wrote them. */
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

export function dropPayment(payments: TerminalPayments, code: string): TerminalPayments {
  const left = Object.entries(payments).map(([kind, { [code]: _, ...others }]) => [kind, others] as const)
  return Object.fromEntries(left.filter(([, others]) => Object.keys(others).length))
}

export const sumPayments = (payments: TerminalPayments): number =>
  sumAmounts(Object.values(payments).flatMap(Object.values))
