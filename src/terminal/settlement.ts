import { alone, inTurn } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pos, type Row } from '../pos.ts'
import { errorLines } from './error-texts.ts'
import type { Said } from './frame.ts'
import { settlementRequest } from './requests.ts'
import { inquire } from './services.ts'
import { summaryLines } from './summary.ts'
import { tell } from './tell.ts'

/** Has the service record a settlement. Gives the text for staff: its figures, and what to do if that failed. */
async function record(said: Said): Promise<{ ok?: boolean | undefined; text: string }> {
  const { ok } = await pos.show_gettotal_result(said)
  const unrecorded = t(
    '終端機已結算，但服務未確認記錄，亦沒有單據。請抄下以下數字。',
    'The terminal is settled, but the service has not confirmed its record, and there are no slips. Please write these figures down.',
  )
  return { ok, text: `${ok ? '' : `${unrecorded}\n------\n`}${summaryLines(said)}` }
}

const on_macaupass_gettotal_click = (): Promise<void> =>
  alone(async () => {
    if (!(await sure('你是否確認結算？', 'Settle the terminal now?'))) return
    const said = await inquire('.macaupass_gettotal_btn', settlementRequest, {
      cover: t('正在結算... ', 'Settling ... '),
      // The settlement with the banks takes longest.
      patience: 60,
      unheard: t(
        '終端機仍未完成結算，請查看終端機。完成後會自動記錄。',
        'The terminal has not finished settling. Please check it. The settlement is recorded as soon as it is done.',
      ),
    })
    if (said) tell((await record(said)).text)
  })

/** Handles the answer to a settlement for which staff have stopped waiting: they may be serving a customer. */
export async function hear_late_settlement(said: Said): Promise<void> {
  const refused = t('終端機未能完成結算。', 'The terminal could not settle.')
  const { ok, text } =
    said.STATUS === 'A'
      ? await inTurn(() => record(said))
      : { ok: false, text: `${refused}\n${errorLines(said.RETCODE)}` }
  if (!ok) return dialog.alert(text)
  tell(text)
  toast.info(t('終端機已完成結算。', 'The terminal has settled.'), 4000)
}

export const settlementRows: Row[] = [['click', '.macaupass_gettotal_btn', on_macaupass_gettotal_click]]
