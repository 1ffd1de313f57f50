import { dialog } from '../lib/dialog.ts'
import { modal } from '../lib/modal.ts'
import { el, setText } from '../lib/page.ts'
import { t } from '../lib/texts.ts'
import { isEnter, op, pos, type Row } from '../pos.ts'

let answer: ((code: string | undefined) => void) | undefined

/** Has a supervisor type the code for an order, which nobody beside the screen can read. Nothing comes of a refusal. */
export function askCode(order: string): Promise<string | undefined> {
  el('vcode').value = ''
  setText('#vcode_order', order)
  modal.open('vcodeModal')
  pos.set_scan_target('vcode')
  return new Promise((given) => {
    answer = given
  })
}

function settle(code?: string): void {
  const given = answer
  answer = undefined
  given?.(code)
}

export function on_vcode_ok_click(): void {
  const code = el('vcode').value
  el('vcode').value = ''
  settle(code || undefined)
  modal.close('vcodeModal')
  if (!code) dialog.alert(t('請輸入授權驗證碼！', 'Please enter the authorization verification code!'))
}

export const supervisorRows: Row[] = [
  ['click', '#vcode_ok', op.on_vcode_ok_click],
  ['keyup', '#vcode', (_, event) => isEnter(event) && pos.on_vcode_ok_click()],
  ['closed', '#vcodeModal', () => settle()],
]
