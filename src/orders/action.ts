import { dialog } from '../lib/dialog.ts'
import { reasonFromService } from '../lib/foreign.ts'
import { type Fields, type Reply, service } from '../lib/service.ts'
import { t } from '../lib/texts.ts'

/** Why the service refused something. Where no answer came, or the login ended, the user was told already. */
export function tellRefusal({ ok, status, message, msg }: Reply): void {
  if (ok || !status) return
  const reason = message || msg
  dialog.alert(reason ? reasonFromService(reason) : t('服務拒絕了這項操作', 'The service refused this'), 'error')
}

let acting = false

/**
 * Has something done to an order. One thing at a time, however long the answer takes: what is pressed meanwhile starts
 * nothing. When no answer comes, the work may have been done all the same.
 */
export async function act<Own>(todo: string, fields: Fields): Promise<Reply<Own>> {
  if (acting) return { status: 0 } as Reply<Own>
  acting = true
  const reply = await service.post<Own>(todo, fields, { busy: t('請 稍 候 ...', 'Please wait ...'), quiet: true })
  acting = false
  if (reply.lost) {
    dialog.alert(
      t(
        '服務沒有回應，這項操作可能已經完成。請先查看訂單的狀態和支付資料，再決定是否重試。',
        'No answer came, so this may have been done all the same. Look at the order’s status and payment before you try again.',
      ),
    )
  }
  tellRefusal(reply)
  return reply
}
