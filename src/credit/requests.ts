import { dialog } from '../lib/dialog.ts'
import type { Reply } from '../lib/service.ts'
import { t } from '../lib/texts.ts'

/**
 * Sends a request about a member. For one who is named by phone the service may first want the code that it has sent
 * there: the attempt is then made again with it. Nothing comes back when staff gave up, or the login ended.
 */
export async function authorised<Own>(
  byPhone: boolean,
  attempt: (voucher_otp: string) => Promise<Reply<Own> | undefined> | undefined,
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
