import { dialog } from '../lib/dialog.ts'
import { el } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'

/** Whether the sale is a member's. */
export const hasMember = (): boolean => !['', '0', 'null'].includes(el('mem_id').value)

/** How the store gives points for a line. */
export const pointRules = () => ({ save_pt: store.get('save_pt'), unit_price: store.get('unit_price') })

/** Whether the member's points cover the cart once the line under `key` spends `points` of them. If not, says so. */
export function affordable(key: string, points: number): boolean {
  if (points <= 0) return true
  const others = Object.entries(store.get('show_cart_data')).filter(([other]) => other !== key)
  const spent = others.reduce((sum, [, line]) => sum + (Number(line.item_ptu_total) || 0), points)
  if (spent <= Number(el('now_pt').value)) return true
  dialog.alert(t('會員積分不足', 'Not enough membership points'))
  return false
}
