import { dialog } from '../lib/page/dialog.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { html, put } from '../lib/page/html.ts'
import { page } from '../lib/page/leaving.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { waiting } from '../lib/service/change.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'

let answer: ((code: string | undefined) => void) | undefined

/**
 * Asks for a supervisor's code, and shows why the last code was refused. The result is undefined if the dialog is closed
 * without a code.
 */
function askCode(what: string, refusal: string | undefined): Promise<string | undefined> {
  put(el('vcode_order'), html`${refusal && [reasonFromService(refusal), html`<br>`]}${what}`)
  modal.open('vcodeModal')
  pos.set_scan_target('vcode')
  return new Promise((given) => {
    answer = given
  })
}

function endQuestion(code?: string): void {
  const given = answer
  answer = undefined
  given?.(code)
}

export function on_vcode_ok_click(): void {
  const code = el('vcode').value
  endQuestion(code || undefined)
  modal.close('vcodeModal')
  if (!code) dialog.alert(t('請輸入授權驗證碼！', 'Please enter the authorization verification code!'))
}

/** A supervisor's code, which is used again for the orders that follow, unless it is valid only once. */
export interface Supervisor {
  code?: string
  /** The orders that needed the code. */
  allowed: Set<string>
  /** The dialog was closed without a code, so further orders don't open it. */
  gone?: boolean
}

/** Repeats a change of status with a supervisor's code, after the service has refused it without one. */
export async function allow(
  order_id: string,
  value: string,
  what: string,
  supervisor: Supervisor,
  payment: Fields = {},
): Promise<Reply> {
  supervisor.allowed.add(order_id)
  const none = { status: 500, refused: true, reason: t('沒有授權驗證碼', 'No authorization code') }
  if (supervisor.gone || page.isTakenOver) return none
  const fields = { order_id, value, my_id: store.get('my_id'), staff_email: store.get('my_email'), ...payment }
  const send = (vcode: string) => service.post('order_order_status_pos', { ...fields, vcode }, waiting())
  const again = supervisor.code ? await send(supervisor.code) : undefined
  if (again && !again.refused) return again
  dialog.hidePreloader()
  supervisor.code = await askCode(what, again?.reason)
  if (supervisor.code) return send(supervisor.code)
  supervisor.gone = true
  return none
}

export const supervisorRows: Row[] = [
  ['click', '#vcode_ok', op.on_vcode_ok_click],
  ['Enter', '#vcode', op.on_vcode_ok_click],
  ['closed', '#vcodeModal', () => endQuestion()],
]
