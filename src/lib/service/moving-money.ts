import { t } from '../page/texts.ts'
import { pleaseWait, refusal } from './change.ts'
import type { Options, Reply } from './service.ts'

let underWay: Promise<void> | undefined

/** Money moves once at a time. What is tapped or scanned meanwhile starts nothing. */
export async function alone(work: () => Promise<void>): Promise<void> {
  if (underWay) return
  try {
    underWay = work()
    await underWay
  } finally {
    underWay = undefined
  }
}

/** Once all money has arrived. */
export async function moneyAtRest(): Promise<void> {
  while (underWay) await underWay.catch(() => {})
}

/** What nobody tapped, but has to be done, waits for its turn. */
export async function afterwards(work: () => Promise<void>): Promise<void> {
  await moneyAtRest()
  await alone(work)
}

/** Nobody changes anything while money moves, and whoever sends the request says what a lost answer means. */
export const waiting = (): Options => ({ busy: pleaseWait(), quiet: true })

/** Why a request came to nothing. `unknown` is what to say when nobody knows whether it did. */
export const why = (reply: Reply, unknown = t('服務沒有回應', 'The service did not answer')): string =>
  reply.lost ? unknown : refusal(reply)
