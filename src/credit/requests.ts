import { written } from '../charges/journal.ts'
import { dialog } from '../lib/page/dialog.ts'
import { setText } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { waiting } from '../lib/service/change.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { changeSale, sale } from '../sale/sale.ts'
import type { Credited } from './dialogs.ts'

/**
 * Has the service change a member's credit. The balance beside the cart is from before, and nobody may go by it, nor on
 * the page that comes after this one.
 */
export async function moveCredit(todo: string, fields: Fields): Promise<Reply<Credited>> {
  const { member } = sale
  const unsure = member && { ...member, total_sum: '0.00' }
  if (unsure) changeSale({ member: unsure })
  await written()
  const reply = await service.post<Credited>(todo, fields, waiting())
  if (reply.ok || reply.lost) setText('#voucher_total_sum', '')
  else if (unsure && sale.member === unsure) changeSale({ member })
  return reply
}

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
  return reply?.over ? undefined : reply
}
