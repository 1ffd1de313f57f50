import { cents } from '../lib/money.ts'
import type { Said } from './frame.ts'
import { has } from './replies.ts'
import { isSummary } from './summary.ts'

/** A command that the terminal was sent, and what money it was to move. */
export interface Asked {
  id: string
  amount?: string
  kind?: string
}

const amountOf = (said: Said): number => cents(said.TOTALAMT ?? said.COUPONSSUMAMT)

/** Money moved: there is an amount, and an invoice to find it by. */
export const isPayment = (said: Said): boolean => amountOf(said) > 0 && !!said.INVOICENO

/** Whether the terminal may say this of a command. What it says of a void nobody has written down. */
function mayAnswer(said: Said, { id, amount, kind }: Asked): boolean {
  if (said.STATUS === 'R') return true
  if (isPayment(said)) return !!amount || id === said.TXNNO
  return !amount || (kind === 'VOID' && !has(said, 'BALANCE1') && !isSummary(said))
}

/**
 * Which command an answer belongs to: the one that is waited for, or an earlier one that was given up. It ends no other
 * one: a balance that comes late is no payment. `numbers` are all that were given to commands. Where the terminal doesn't
 * repeat them, what it says decides, and of two charges the amount.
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
  return byAmount.at(-1) ?? asked.find((one) => one === waited)
}
