import { lastOf } from '../lib/lists.ts'
import { cents } from '../lib/money.ts'
import type { Said } from './frame.ts'
import { has } from './replies.ts'
import { isSummary } from './summary.ts'

/** A command for the terminal. Its kind is that of the charge, or the command itself if it moves no money. */
export interface Asked {
  id: string
  amount?: string
  kind?: string
}

const amountOf = (said: Said): number => cents(said.TOTALAMT || said.COUPONSSUMAMT)

/** Whether an answer is about a payment, by its amount and invoice number. Only a payment by coupon may lack that number. */
export const isPayment = (said: Said): boolean => amountOf(said) > 0 && (!!said.INVOICENO || has(said, 'COUPONSSUMAMT'))

/**
 * Whether an answer fits a command. The terminal's manual doesn't describe the answer to a void, so any fits except totals and
 * balances.
 */
function mayAnswer(said: Said, { id, amount, kind = '' }: Asked): boolean {
  if (said.STATUS === 'R') return true
  if (isPayment(said)) return !!amount || id === said.TXNNO
  if (isSummary(said)) return ['GETSUM', 'GETTOTAL'].includes(kind)
  return !amount || (kind === 'VOID' && !has(said, 'BALANCE1'))
}

/**
 * Finds the command that an answer belongs to: the one that staff wait for, or an earlier one. `numbers` are those of all
 * commands. Some terminals don't repeat the command's number: then the amount or the kind of answer decides. Totals belong to
 * an unanswered settlement rather than to a summary, which the terminal would only begin later.
 */
export function askedFor(
  said: Said,
  numbers: ReadonlySet<string>,
  earlier: readonly Asked[],
  waited?: Asked,
): Asked | undefined {
  const asked = [...earlier, ...(waited ? [waited] : [])].filter((one) => mayAnswer(said, one))
  const byNumber = asked.find(({ id }) => id === said.TXNNO)
  if (byNumber || numbers.has(said.TXNNO ?? '')) return byNumber
  const total = amountOf(said)
  const byAmount = total ? asked.filter(({ amount }) => cents(amount) === total) : []
  const settlement = isSummary(said) ? lastOf(asked.filter(({ kind }) => kind === 'GETTOTAL')) : undefined
  return lastOf(byAmount) ?? settlement ?? asked.find((one) => one === waited)
}
