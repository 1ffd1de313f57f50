import { dialog } from '../lib/page/dialog.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { memberId, sale } from '../sale/sale.ts'

/** The member who got the last confirmation code. */
let mailedTo = ''

/** Sends the member a code by email. The member types it on the customer display. */
export async function conn_tel(): Promise<void> {
  const mem_id = memberId()
  const email = sale.member?.email ?? ''
  const busy = t('請稍候，正在發送驗證郵件', 'Please wait, verification email is being sent')
  const { ok, refused } = await service.post('conn_tel', { mem_id }, { busy })
  if (refused) toast.error(t('未能發送驗證郵件', 'The verification email could not be sent'), 3000)
  if (!ok || memberId() !== mem_id) return
  mailedTo = mem_id
  if (!store.has('myipad')) {
    const en = 'The member types the mailed code on a customer display. Connect one, then tap this again.'
    toast.warning(t('會員須在客戶顯示設備輸入郵件中的驗證碼。請先連接，再按一次。', en), 6000)
  }
  pos.publish_to_display({ type: 'conn_tel', email })
}

/** Checks the code that was typed on the display, for the member who got it. */
export async function chkuserfn(randcode: string): Promise<void> {
  const mem_id = mailedTo
  const { ok, refused } = await service.post('chkuserfn', { mem_id, randcode })
  el('inputmyid').value = ''
  // If the member has left, the display would ask the next customer for this member's phone.
  if (memberId() !== mem_id) return
  if (ok) pos.publish_to_display({ type: 'gotel' })
  if (!refused) return
  dialog.alert(t('期限已過!', 'Deadline has passed!'), t('錯誤!', 'error!'))
  pos.publish_to_display({ type: 'error', msgtext: '期限已過' })
}

export const verificationRows: Row[] = [['click', '#conn_tel', conn_tel]]
