import { openCharge } from '../charges/ledger.ts'
import { modal } from '../lib/page/modal.ts'
import { all, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { t } from '../lib/page/texts.ts'
import type { Answer } from './command.ts'
import { isAmount } from './requests.ts'
import { tell } from './tell.ts'

const thisDialog = 'macaupass_ecr_payModal'

/** What the dialog is for: each has its own fields and its one way on. `paid`: nothing is left to do. */
type Mode = 'sale' | 'reload' | 'refund' | 'result' | 'paid'

export function openTerminal(mode: Mode, chosen?: string): void {
  for (const button of all('.mpecr_css')) button.classList.toggle('selected', !!chosen && button.matches(chosen))
  show('.terminal .kinds', panels.isOpen('checkout') && mode !== 'refund' && mode !== 'paid')
  show('.mpecr_sale_area, #macaupass_ecr_sale', mode === 'sale')
  show('.mpecr_reload_area, #macaupass_ecr_reload', mode === 'reload' || mode === 'refund')
  show('#macaupass_ecr_done', mode === 'paid')
  if (mode !== 'result') modal.open(thisDialog)
}

export const closeTerminal = (): void => modal.close(thisDialog)

/**
 * Says why money didn't move. Where that isn't clear, or the money isn't where it belongs, the dialog makes room for the
 * question what became of it.
 */
export function conclude({ id, outcome, reason }: Answer): boolean {
  if (outcome !== 'approved') tell(reason, 'bad')
  if (!openCharge(id)) return outcome === 'approved'
  closeTerminal()
  return false
}

/** What is wrong with an amount that was typed. */
export function amountFault(typed: string, empty: string): string | undefined {
  if (!typed) return empty
  if (!isAmount(typed)) return t('金額只可有數字及最多兩位小數', 'Digits only, with at most two decimals')
  return Number(typed) > 0 ? undefined : t('請輸入大於0的金額', 'Please enter an amount above 0')
}
