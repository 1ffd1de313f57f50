import { dialog } from './dialog.ts'
import { type Fields, type Reply, service } from './service.ts'
import { t } from './texts.ts'
import { toast } from './toast.ts'

let changing = false

/**
 * Has the service change something, once: what is tapped until it has answered starts nothing. Staff are told when it
 * refuses, and when no answer comes, for then it may have been done all the same: callers show how things stand then.
 * `told` has its own words for a status, or for no answer.
 */
export async function change(
  todo: string,
  fields: Fields,
  busy: string | true = true,
  told: Partial<Record<number | 'lost', () => void>> = {},
): Promise<Reply> {
  if (changing) return { status: 0 }
  changing = true
  const reply = await service.post(todo, fields, { busy, quiet: true })
  changing = false
  const own = told[reply.lost ? 'lost' : reply.status]
  if (own) own()
  else tellFailure(reply)
  return reply
}

const tell = (reason: string) => toast.error(`${t('錯誤!', 'Error')} ${reason}`, 6000)

function tellFailure({ ok, lost, status, message, msg }: Reply): void {
  // A notice that leaves by itself would let staff do it twice.
  if (lost) {
    dialog.alert(
      t(
        '服務沒有回應，這項更改可能已經完成。請先查看，再決定是否重試。',
        'No answer came, so this may have been done all the same. Look first, then decide whether to try again.',
      ),
    )
  } else if (!ok && status) {
    tell(message || msg || t('服務拒絕了這項操作，沒有任何更改。', 'The service refused this. Nothing was changed.'))
  }
}

/** Tells why there is nothing new to see. Where no answer came, the user was told already. */
export function tellUnread({ status, message, msg }: Reply): void {
  if (status) tell(message || msg || t('未能讀取資料，請再試一次。', 'This could not be loaded. Please try again.'))
}
