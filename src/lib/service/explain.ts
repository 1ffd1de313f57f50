import { dialog } from '../page/dialog.ts'
import { reasonFromService } from '../page/foreign.ts'
import { html } from '../page/html.ts'
import { fail } from '../page/sure.ts'
import { t } from '../page/texts.ts'
import { toast } from '../page/toast.ts'
import type { Reply } from './service.ts'

/** Tells staff why a request failed. It opens a box, since staff who miss a short notice do the work twice. */
export function explain({ lost, reason }: Reply): void {
  if (!reason) return
  const unknown = t(
    '服務沒有回應，這項操作可能已經完成。請先查看現在的情況，再決定是否重試。如欠收據或標籤，請補印。',
    'No answer came, so this may already be done. Check before you try again. Print any receipt or label that is missing.',
  )
  if (lost) dialog.alert(unknown)
  else fail(reasonFromService(reason))
}

/** Tells staff in a short notice why a request failed, if it does no harm to send it again. */
export function mention({ reason }: Reply): void {
  if (reason) toast.error(html`${t('錯誤!', 'Error')} ${reasonFromService(reason)}`, 6000)
}
