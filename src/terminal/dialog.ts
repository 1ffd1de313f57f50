import { openCharge } from '../charges/ledger.ts'
import { modal } from '../lib/page/modal.ts'
import { all, markChosen, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { t } from '../lib/page/texts.ts'
import type { Answer } from './command.ts'
import { isAmount } from './requests.ts'
import { tell } from './tell.ts'

const thisDialog = 'macaupass_ecr_payModal'

/** The modes of the dialog. `paid`: nothing is left to pay. */
type Mode = 'sale' | 'reload' | 'refund' | 'result' | 'paid'

export function openTerminal(mode: Mode, chosen?: string): void {
  for (const button of all('.mpecr_css')) markChosen(button, !!chosen && button.matches(chosen))
  show('.terminal .kinds', panels.isOpen('checkout') && mode !== 'refund' && mode !== 'paid')
  show('.mpecr_sale_area, #macaupass_ecr_sale', mode === 'sale')
  show('.mpecr_reload_area, #macaupass_ecr_reload', mode === 'reload' || mode === 'refund')
  show('#macaupass_ecr_done', mode === 'paid')
  if (mode !== 'result') modal.open(thisDialog)
}

export const closeTerminal = (): void => modal.close(thisDialog)

/**
 * Shows why a command failed. Gives true if all is done. If the terminal hasn't answered a charge, or the service hasn't
 * recorded it, the dialog closes, so that staff see the notice about it.
 */
export function conclude({ id, outcome, reason }: Answer): boolean {
  if (outcome !== 'approved') tell(reason, 'bad')
  if (!openCharge(id)) return outcome === 'approved'
  closeTerminal()
  return false
}

/** The fault in a typed amount; undefined if it is right. */
export function amountFault(typed: string, empty: string): string | undefined {
  if (!typed) return empty
  if (!isAmount(typed)) return t('金額只可有數字及最多兩位小數', 'Digits only, with at most two decimals')
  return Number(typed) > 0 ? undefined : t('請輸入大於0的金額', 'Please enter an amount above 0')
}
