/*
 * Sets up the page, the service and the `pos` commands for tests of member credit, and offers
 * helpers to fill in fields and read complaints. `openCounter` comes first, since it signs in and
 * shows the fragments that hold the dialogs.
 */
import { staff } from '../../service/staff/staff.ts'
import * as charges from '../charges/index.ts'
import * as checkout from '../checkout/index.ts'
import { all, el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { showFragments, signInToShop, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import * as promotions from '../promotions/index.ts'
import type { CartLine } from '../sale/types.ts'
import * as terminal from '../terminal/index.ts'
import * as creditFeature from './index.ts'

const elsewhere = [
  'gocheckoutbtn',
  'ipadcleanmsg',
  'set_scan_target',
  'print_voucher_receipts',
  'print_mpecr_receipts',
  'updateAmount',
  'mirror_cart',
  'mark_paid_cart',
  'recode_held_cart',
  'show_buyer',
  'renew_member',
]

/** A counter of its own shop, with a sale of which $70 is left to pay. */
export function openCounter() {
  const { shop, sent, fates } = signInToShop(staff[1])
  showFragments('credit/dialogs', 'credit/panel', 'charges/open-charges', 'terminal/settings')
  // Later sources win: `silent` replaces commands of the same name from the features before it,
  // and `amount_due` is fixed last.
  Object.assign(pos, checkout, promotions, charges, terminal, creditFeature, silent(...elsewhere), {
    amount_due: () => 70,
  })
  // Looks the member up at each call, so a test can compare the credit before and after. An
  // unknown id throws.
  const credit = (id = '128') => shop.kept.members.find((member) => member.id === id)!.credit
  return { shop, sent, fates, credit }
}

/** A sale that was paid in another way while the terminal or the service was silent. */
export const paidOtherwise = [
  ['is over', () => store.remove('sale_code')],
  [
    'was ordered, though no answer came',
    () => {
      const cart = { 'A-1': { item_qty: 1 } as unknown as CartLine }
      // The same cart is stored as the one on show and as the refused order's.
      store.set('show_cart_data', cart)
      store.set('refused_order', { reason: '', order: {}, paidBy: '', cart })
    },
  ],
] as const

/** What a dialog complains about. */
export const complaint = (id: string): string =>
  all(`#${id} .alert-reg:not([hidden])`)
    .map(({ textContent }) => textContent)
    .join()
export const fill = (fields: Record<string, string>): void => {
  // Setting `value` from code fires no input or change event, so listeners for these don't run.
  for (const [id, value] of Object.entries(fields)) el(id).value = value
}
