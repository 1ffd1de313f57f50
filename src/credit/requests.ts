import { dialog } from '../lib/dialog.ts'
import type { Options, Reply } from '../lib/service.ts'
import { t } from '../lib/texts.ts'

let busy = false

/** Money moves once at a time. What is tapped or scanned meanwhile starts nothing. */
export async function alone(work: () => Promise<void>): Promise<void> {
  if (busy) return
  busy = true
  try {
    await work()
  } finally {
    busy = false
  }
}

/**
 * Sends a request about a member. For one who is named by phone the service may first want the code that it has sent
 * there: the attempt is then made again with it. Nothing comes back when staff gave up, or the login ended.
 */
export async function authorised<Own>(
  byPhone: boolean,
  attempt: (voucher_otp: string) => Promise<Reply<Own>> | undefined,
): Promise<Reply<Own> | undefined> {
  let reply = await attempt('')
  if (byPhone && reply?.status === 500) {
    const code = dialog.prompt('', t('請輸入授權驗證碼', 'Please enter the authorization verification code'))
    if (code === '') {
      dialog.alert(t('請輸入授權驗證碼！', 'Please enter the authorization verification code!'))
    }
    reply = code ? await attempt(code.trim()) : undefined
    if (reply?.status === 500) dialog.alert(t('授權驗證碼錯誤！!', 'Authorization verification code error!'))
  }
  return reply?.status || reply?.lost ? reply : undefined
}

/** Nobody changes anything while money moves, and whoever sends the request says what a lost answer means. */
export const waiting = (): Options => ({ busy: t('請 稍 候 ...', 'Please wait ...'), quiet: true })

/** Why a request came to nothing. `unknown` is what to say when nobody knows whether it did. */
export const why = ({ lost, msg }: Reply, unknown = t('服務沒有回應', 'The service did not answer')): string =>
  lost ? unknown : msg || t('服務拒絕了這項操作', 'The service refused this')
