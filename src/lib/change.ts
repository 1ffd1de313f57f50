import { type Fields, type Reply, service } from './service.ts'
import { t } from './texts.ts'
import { toast } from './toast.ts'

let changing = false

/**
 * Has the service change something, once: what is tapped until it has answered starts nothing. Staff are told when it
 * refuses, and when no answer comes, for then it may have been done all the same. `told` has its own words for a status.
 */
export async function change(
  todo: string,
  fields: Fields,
  busy: string | true = true,
  told: Record<number, () => void> = {},
): Promise<Reply> {
  if (changing) return { status: 0 }
  changing = true
  const reply = await service.post(todo, fields, { busy, quiet: true })
  changing = false
  const tell = told[reply.status] ?? (() => tellFailure(reply))
  tell()
  return reply
}

export function tellFailure({ ok, lost, status, message, msg }: Reply): void {
  if (ok || (!status && !lost)) return
  const [zh, en] = lost
    ? [
        '服務沒有回應，這項更改可能已經完成。請先查看，再決定是否重試。',
        'No answer came, so this may have been done all the same. Look first, then decide whether to try again.',
      ]
    : ['服務拒絕了這項操作，沒有任何更改。', 'The service refused this. Nothing was changed.']
  const reason = (!lost && (message || msg)) || t(zh, en)
  toast.error(`${t('錯誤!', 'Error')} ${reason}`, 6000)
}
