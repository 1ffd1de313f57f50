/*
 * Adds Credits to the balance of the merchant in `payer`. `topUp` asks for an amount, checks it
 * and posts it, then shows the new balance and prints a receipt if the reply holds one.
 */
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { asked } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { waiting } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import type { Row } from '../pos.ts'
import { checkContents, payer, showBalance } from './contents.ts'
import { goprnt } from './print.ts'

/** Sells Credits to the merchant whose balance is shown. */
async function topUp(): Promise<void> {
  const { store_id, store_name } = payer
  if (!store_id) return
  const credit = await asked(`${t('請輸入充值金額', 'Please enter the amount to recharge')}\n${store_name}`)
  // Undefined ends this without a word, while an empty answer gets a message.
  if (credit === undefined) return
  if (!credit) return dialog.alert(t('請輸入充值金額！', 'Please enter the amount to recharge!'))
  // Accepts 50 and 50.25, but not 50.255, -5 or 1e3. The pattern lets 0.00 pass, so the second
  // test refuses it.
  if (!/^\d+(\.\d{1,2})?$/.test(credit) || Number(credit) <= 0) {
    return dialog.alert(t(`「${credit}」不是有效的金額`, `"${credit}" is not a valid amount`))
  }
  const reply = await service.post<{ credit: number | string; print_mpos: string }>(
    'add_credits',
    { credit, store_id },
    waiting(),
  )
  // Without an answer, nobody knows whether the Credits were added, so this loads the balance
  // instead of reporting a failure.
  if (reply.lost) {
    const told = [
      `沒有回應：${store_name} 的充值可能已完成。請先查看餘額，再決定是否充值。`,
      `No answer: ${store_name} may have been recharged. Check the balance before you repeat this.`,
    ] as const
    dialog.alert(t(...told))
    return checkContents(waiting())
  }
  if (!reply.ok) return explain(reply)
  showBalance(reply.credit ?? '')
  toast.success(t('已成功充值!', 'Recharged!'))
  if (reply.print_mpos) goprnt([reply.print_mpos], ['充值收據', 'recharge receipt'])
}

export const topUpRows: Row[] = [['click', '#add_point', () => alone(topUp)]]
