import { written } from '../charges/journal.ts'
import type { CreditBefore } from '../charges/ledger.ts'
import { dialog } from '../lib/page/dialog.ts'
import { setText } from '../lib/page/page.ts'
import { asked } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { pleaseWait, waiting } from '../lib/service/change.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { newest } from '../lib/still.ts'
import { pos } from '../pos.ts'
import { changeSale, memberName, sale } from '../sale/sale.ts'
import type { Credited } from './dialogs.ts'

/** Read this before credit is moved: after that, the balance isn't sure. */
export function creditBefore(): CreditBefore | undefined {
  const { member } = sale
  const credit = Number(member?.total_sum ?? 0)
  return member && credit > 0 ? { name: memberName(member), credit: credit.toFixed(2) } : undefined
}

/**
 * Asks the service to change a member's credit. Unless it refuses, the shown balance is removed until the member is looked up
 * again.
 */
export async function moveCredit(todo: string, fields: Fields): Promise<Reply<Credited>> {
  const { member } = sale
  const unsure = member && { ...member, total_sum: '0.00' }
  if (unsure) changeSale({ member: unsure })
  // Under this cover, a scanned product is sold, instead of going into the field for the member's code.
  dialog.showPreloader(pleaseWait())
  await written()
  // A lookup that is under way may bring the old balance. However this ends, the member is looked up again.
  newest('renewal')
  const reply = await service.post<Credited>(todo, fields, waiting())
  if (reply.ok || reply.lost) setText('#voucher_total_sum', '')
  else {
    if (unsure && sale.member === unsure) changeSale({ member })
    pos.renew_member()
  }
  return reply
}

/**
 * Sends a request about a member. If the member is named by phone, the service may first send a code there; staff type
 * it, and the request is sent again with it. Undefined comes back if staff gave up, or the login has ended.
 */
export async function authorised<Own>(
  byPhone: boolean,
  attempt: (voucher_otp: string) => Promise<Reply<Own> | undefined> | undefined,
): Promise<Reply<Own> | undefined> {
  let reply = await attempt('')
  if (byPhone && reply?.status === 500) {
    const code = await asked(t('請輸入授權驗證碼', 'Please enter the authorization verification code'))
    if (code === '') {
      dialog.alert(t('請輸入授權驗證碼！', 'Please enter the authorization verification code!'))
    }
    reply = code ? await attempt(code) : undefined
    if (reply?.status === 500) dialog.alert(t('授權驗證碼錯誤！!', 'Authorization verification code error!'))
  }
  return reply?.over ? undefined : reply
}
