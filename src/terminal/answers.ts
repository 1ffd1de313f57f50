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

/** Whether an answer is about a payment, by its amount and invoice number. For a coupon, the service may add that number. */
export const isPayment = (said: Said): boolean => amountOf(said) > 0 && (!!said.INVOICENO || has(said, 'COUPONSSUMAMT'))

/** Whether an answer fits a command. For a void, all but totals and balances may: the terminal's manual doesn't describe it. */
function mayAnswer(said: Said, { id, amount, kind = '' }: Asked): boolean {
  if (said.STATUS === 'R') return true
  if (isPayment(said)) return !!amount || id === said.TXNNO
  if (isSummary(said)) return ['GETSUM', 'GETTOTAL'].includes(kind)
  return !amount || (kind === 'VOID' && !has(said, 'BALANCE1'))
}

/**
 * Finds the command that an answer belongs to: the current one, or an earlier one that staff no longer wait for. `numbers` are
 * those of all commands. If the terminal doesn't repeat the number, the content decides, and between two charges the amount.
 * Totals are those of an unanswered settlement if there is one, since the terminal ends it before any later summary.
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
  const settlement = isSummary(said) ? asked.findLast(({ kind }) => kind === 'GETTOTAL') : undefined
  return byAmount.at(-1) ?? settlement ?? asked.find((one) => one === waited)
}
