import { alone } from '../one-at-a-time.ts'
import { dialog } from '../page/dialog.ts'
import { reasonFromService } from '../page/foreign.ts'
import { html } from '../page/html.ts'
import { fail } from '../page/sure.ts'
import { t } from '../page/texts.ts'
import { toast } from '../page/toast.ts'
import { type Fields, type Options, type Reply, service } from './service.ts'

/** Why the service refused something, in its own words where it has any. */
export const refusal = (
  { message, msg }: Reply,
  otherwise = t('服務拒絕了這項操作', 'The service refused this'),
): string => message || msg || otherwise

/** Why a request came to nothing. `unknown` is what to say when nobody knows whether it did. */
export const why = (reply: Reply, unknown = t('服務沒有回應', 'The service did not answer')): string =>
  reply.lost ? unknown : refusal(reply)

/** Says why the service refused something. Whose login has ended, or who got no answer, was told so already. */
export function tellRefusal(reply: Reply): void {
  if (!reply.ok && reply.status) fail(reasonFromService(refusal(reply)))
}

/**
 * Says why something wasn't done, or that nobody knows whether it was: callers show how things stand then. A notice that
 * leaves by itself would let staff do it twice.
 */
export function tellFailure(reply: Reply): void {
  const unknown = t(
    '服務沒有回應，這項操作可能已經完成。請先查看現在的情況，再決定是否重試。',
    'No answer came, so this may have been done all the same. Look at how things stand now before you try again.',
  )
  if (reply.lost) dialog.alert(unknown)
  else tellRefusal(reply)
}

const note = (reason: string) => toast.error(html`${t('錯誤!', 'Error')} ${reasonFromService(reason)}`, 6000)

/** Tells why there is nothing new to see. Where no answer came, the user was told already. */
export function tellUnread(reply: Reply): void {
  const otherwise = t('未能讀取資料，請再試一次。', 'This could not be loaded. Please try again.')
  if (reply.status) note(refusal(reply, otherwise))
}

export const tellSuccess = (): void => toast.success(t('成功', 'Success '), 1000)

/** What covers the page until the service has answered. */
export const pleaseWait = (): string => t('請 稍 候 ...', 'Please wait ...')

/** Nobody changes anything while money moves, and whoever sends the request says what a lost answer means. */
export const waiting = (): Options => ({ busy: pleaseWait(), quiet: true })

/**
 * Has the service change something, once. Until it has answered the page is covered, or, with `busy` true, this command
 * isn't sent again. Staff are told when it refuses, and when no answer comes. `told` has its own words for a status, or
 * for no answer.
 */
export async function change(
  todo: string,
  fields: Fields,
  busy: string | true = pleaseWait(),
  told: Partial<Record<number | 'lost', () => void>> = {},
): Promise<Reply> {
  const send = () => service.post(todo, fields, { busy, quiet: true })
  const reply = await alone(send, busy === true ? todo : undefined)
  if (!reply) return { status: 0 }
  const own = told[reply.lost ? 'lost' : reply.status]
  if (own) own()
  else if (reply.lost) tellFailure(reply)
  else if (!reply.ok && reply.status) note(refusal(reply))
  return reply
}
