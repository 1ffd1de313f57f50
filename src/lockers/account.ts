import type { Account, Result } from '../lib/batch.ts'
import { dialog } from '../lib/dialog.ts'
import { reasonFromService } from '../lib/foreign.ts'
import { html } from '../lib/html.ts'
import type { Reply } from '../lib/service.ts'
import { t } from '../lib/texts.ts'
import { toast } from '../lib/toast.ts'
import { board, chosenOrders } from './board.ts'
import { type LockerOrder, numberOf } from './order.ts'

export type Words = readonly [zh: string, en: string]

/** The orders that an action is for; without any, staff are told how to get on. */
export function chosen(): LockerOrder[] {
  const orders = chosenOrders(board)
  if (!orders.length) toast.warning(t('請選取訂單!', 'Please tick the orders first'))
  return orders
}

export const refusal = ({ message, msg }: Reply): string =>
  message || msg || t('服務拒絕了這項操作', 'The service refused this')

/** What an answer says about one order. Nothing: the login has ended, which staff are being told. */
export function resultOf(reply: Reply): Result | undefined {
  if (reply.ok) return null
  if (reply.lost) {
    const why = t('沒有回應，可能已完成，請查看列表', 'No answer: it may have been done, please look at the list')
    return { why, lost: true }
  }
  return reply.status ? { why: refusal(reply) } : undefined
}

/** Every order that something is wrong with, by its number. */
export function tell({ done, failed, left }: Account<LockerOrder>, [zh, en]: Words): void {
  if (!failed.length) {
    toast.success(t(`${zh}: ${done.length} 張訂單`, `${en}: ${done.length}`), 3000)
    return
  }
  const account = [
    t(`${zh}: ${done.length} 張訂單`, `${en}: ${done.length}`),
    t(`未能完成: ${failed.length}`, `Not done: ${failed.length}`),
    ...failed.map(({ item, why }) => html`${numberOf(item)}: ${reasonFromService(why.replace(/\s*\n\s*/g, ' / '))}`),
    left.length > 0 &&
      t(`其餘 ${left.length} 張未送出，仍然選取`, `The other ${left.length} were not sent and stay ticked`),
  ]
  dialog.alert(html`${account.filter(Boolean).map((line) => [line, html`<br>`])}`)
}
