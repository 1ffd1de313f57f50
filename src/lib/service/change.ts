import { alone } from '../one-at-a-time.ts'
import { t } from '../page/texts.ts'
import { toast } from '../page/toast.ts'
import { explain, mention } from './explain.ts'
import { type Fields, type Options, type Reply, service } from './service.ts'

export const tellSuccess = (): void => toast.success(t('成功', 'Success '), 1000)

/** The text on the covered page, until the service has answered. */
export const pleaseWait = (): string => t('請 稍 候 ...', 'Please wait ...')

/** For requests that move money: the page is covered, and the caller itself tells staff what a lost answer means. */
export const waiting = (): Options => ({ busy: pleaseWait(), quiet: true })

/**
 * Has the service change something, and covers the page until it has answered. With `busy` true the page stays usable, but
 * the same command isn't sent twice. Staff are told of a refusal or a lost answer: by `told`, if it has a function for that
 * status.
 */
export async function change(
  todo: string,
  fields: Fields,
  busy: string | true = pleaseWait(),
  told: Partial<Record<number | 'lost', () => void>> = {},
): Promise<Reply> {
  const send = () => service.post(todo, fields, { busy, quiet: true })
  const reply = await alone(send, busy === true ? todo : undefined)
  if (!reply) return { status: 0, over: true }
  const own = told[reply.lost ? 'lost' : reply.status]
  if (own) own()
  else if (reply.lost) explain(reply)
  else if (reply.refused) mention(reply)
  return reply
}
