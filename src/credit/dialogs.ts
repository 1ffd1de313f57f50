import { lastOf } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, hide, show } from '../lib/page/page.ts'
import { openTab } from '../lib/page/panels.ts'
import { both } from '../lib/page/texts.ts'
import type { Reply } from '../lib/service/service.ts'

/** One dialog pays by a member's credit, the other recharges it. Both ask for the member first, and show the result. */
type CreditDialog = 'voucher_payModal' | 'voucher_buy_Modal'

export function ask(id: CreditDialog): void {
  // If the tab for phone numbers were still open, a scanned member's code would be taken for a product.
  for (const tab of all(`#${id} [data-tab]:first-child`)) openTab(tab)
  hide(`#${id} .alert-reg, #${id} .result`)
  show(`#${id} .asks`)
  modal.open(id)
}

export function complain(id: CreditDialog, text = ''): void {
  for (const notice of all(`#${id} .alert-reg`)) put(notice, reasonFromService(text))
  show(`#${id} .alert-reg`, !!text)
}

/** Whether a form is complete. If not, the dialog shows the last fault in the list. */
export function passes(id: CreditDialog, faults: readonly [is: boolean, text: string][]): boolean {
  const found = lastOf(faults.filter(([is]) => is))
  complain(id, found?.[1] ?? '')
  return !found
}

/** The service's answer after a member's credit has changed. */
export interface Credited {
  order_no: string
  name: string
  credit: number | string
}

/** Shows the member and the new balance in the dialog, which opens again if staff have closed it meanwhile. */
export function tell(id: CreditDialog, { name, credit }: Reply<Credited>): void {
  hide(`#${id} .alert-reg, #${id} .asks`)
  for (const rows of all(`#${id} dl`)) {
    put(
      rows,
      html`<div><dt>${both('會員名稱', 'Member name')}</dt><dd>${name}</dd></div>
        <div><dt>${both('購物金餘額', 'Voucher balance')}</dt><dd class="num">${now_currency_price(credit)}</dd></div>`,
    )
  }
  show(`#${id} .result`)
  modal.open(id)
  for (const close of all(`#${id} .result [data-close]`)) close.focus()
}
