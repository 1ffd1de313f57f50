import { cents } from '../lib/money.ts'

/** A Macau Pass card, or the payment code on the customer's phone. */
export type TerminalKind = 'macaupass' | 'simplepay'

/** Whether a text is an amount: digits, with at most two decimals. Nothing else may be sent to the terminal. */
export const isAmount = (text: string): boolean => /^\d+(\.\d{1,2})?$/.test(text)

/**
 * The request for a sale. Its amount is in cents, unlike that of a reload or a void. `discounts` allows the terminal to
 * subtract discounts of its own.
 */
export function saleRequest(kind: TerminalKind, amount: string, discounts: boolean): string[] {
  const amt = `AMT=${cents(amount)}`
  const discount = discounts ? ['DISCOUNTENABLE=Y'] : []
  const what = kind === 'macaupass' ? [amt, ...discount] : ['PAYTYPE=BARCODE', ...discount, amt]
  return ['CMD=SALE', ...what, 'AMTTYPE=MOP', 'DETAIL=Y']
}

export const reloadRequest = (kind: 'macaupass' | 'mpay', amount: string): string[] => [
  'CMD=RELOAD',
  ...(kind === 'mpay' ? ['PAYTYPE=MPAY'] : []),
  `AMT=${amount}`,
  'AMTTYPE=MOP',
  'PURSETYPE=MOP',
  'DETAIL=Y',
]

export const voidRequest = (amount: string, invoice: string, terminal: string): string[] => [
  'CMD=VOID',
  `AMT=${amount}`,
  'PAYTYPE=BARCODE',
  `INVOICENO=${invoice}`,
  'DETAIL=Y',
  `TERMINALID=${terminal}`,
]

export const logonRequest = ['CMD=LOGON']
export const logoffRequest = ['CMD=LOGOFF']
export const balanceRequest = ['CMD=BALANCE', 'RECORDSUM=1']
export const summaryRequest = ['CMD=GETSUM']
export const settlementRequest = ['CMD=GETTOTAL', 'CMDVER=V1.0']
