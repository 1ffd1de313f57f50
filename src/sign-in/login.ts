import { dialog } from '../lib/page/dialog.ts'
import { goTo, page } from '../lib/page/leaving.ts'
import { el, hide, show } from '../lib/page/page.ts'
import { fail } from '../lib/page/sure.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { keepProfile } from './profile.ts'

/** What staff are told at these statuses, in place of the service's message. */
export const refusals: Record<number, Words> = { 500: ['權限不足', 'This account may not use the sales screen'] }

function lock(pending: boolean): void {
  show('#login_btn', !pending)
  show('#login_load', pending)
  // A disabled field would lose the focus, and staff may have to type again.
  el('password').readOnly = pending
}

/** Another tab has signed in since this page was opened. Its open sale must not become somebody else's. */
function tellWhoIsSignedIn(): void {
  const name = store.get('display_name') || store.get('my_email')
  const [zh, en] = [
    `${name} 已在此裝置登入。如要使用其他帳號，請先登出。`,
    `${name} is signed in on this device. To use another account, sign out first.`,
  ]
  dialog.alert(t(zh, en), () => goTo('index'))
}

/**
 * Whether this tab's login is newer than that of another tab, which signed in while this one waited. If both used the same
 * account, the service has ended the older login.
 */
async function isNewer(email: unknown): Promise<boolean> {
  if (email !== store.get('my_email')) return false
  // Keep `service.post` from signing staff out if the other tab's login has ended.
  page.signingOut = true
  const { over } = await service.post('checktoken', {}, { quiet: true })
  return !!over
}

async function dologinpos(): Promise<void> {
  // A second tap would sign in again, and end the first login.
  if (el('password').readOnly) return
  if (store.has('getToken')) return tellWhoIsSignedIn()
  const [txtUName, txtUPass] = [el('email').value, el('password').value]
  if (!txtUName) return toast.error(t('請輸入電郵', 'Please enter email '), 3000)
  if (!txtUPass) return toast.error(t('請輸入密碼', 'Please enter password '), 3000)
  lock(true)
  const reply = await service.post('poslogin', {
    txtUName,
    txtUPass,
    devicetoken: store.has('devicetoken') ? store.get('devicetoken') : null,
    devicePlatform: pos.getplatform(),
  })
  if (reply.ok) {
    if (store.has('getToken') && !(await isNewer(reply.my_email))) return tellWhoIsSignedIn()
    keepProfile(reply)
    init_role(Number(reply.role_id))
    goTo('index')
    return
  }
  lock(false)
  // Focus the password first: when the message below closes, the focus returns there.
  el('password').focus()
  const refusal = refusals[reply.status]
  if (refusal) fail(t(...refusal))
  else explain(reply)
}

/** Shows the controls that a role may use. */
export function init_role(role: number): void {
  show('#tolvane_btn', role === 1)
  show('.pos_btn', [1, 4, 5, 6].includes(role))
  show('.Business', role !== 2)
  if (pos.getplatform() === 'browser') hide('.nobrowser')
  else show('.nobrowser')
}

/** A signed-in device has no use for the login page. */
export function forward_signed_in(): void {
  if (store.has('getToken')) goTo('index')
}

export const loginRows: Row[] = [
  ['Enter', '#email, #password', dologinpos],
  ['click', '#login_btn', dologinpos],
]
