import { drop, keep, type OpenCharge, openCharge } from '../charges/ledger.ts'
import { printSale } from '../devices/print.ts'
import type { VoucherCaller } from '../devices/receipt-ways.ts'
import { makeid } from '../lib/makeid.ts'
import { now_currency_price } from '../lib/money.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import type { Reply } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import type { TerminalKind } from '../terminal/requests.ts'
import { type Credited, complain, tell } from './dialogs.ts'
import { authorised, moveCredit } from './requests.ts'
import type { TopUp } from './top-up.ts'

const thisDialog = 'voucher_buy_Modal'

/** A payment for a member's recharge. */
type PaidTopUp = OpenCharge & { purpose: 'top_up' }

/** The commands that recharge credit, each with its kind of receipt. */
const receipts: Record<TopUp['todo'], VoucherCaller> = {
  checkout_voucher_v2: 'package',
  search_voucher_tel: 'package',
  add_voucher_user_qrcode: 'top_up_qrcode',
  add_voucher_user_tel: 'top_up_tel',
}

/** Asks the service to add the credit. The payment stays open until that is done. */
async function give(charge: PaidTopUp, voucher_otp: string): Promise<Reply<Credited>> {
  const isNoted = !!openCharge(charge.id)
  const { todo, fields } = charge.topUp
  keep({ ...charge, state: 'crediting', reason: undefined })
  const sender = { my_id: store.get('my_id'), staffmail: store.get('my_email') }
  const code = todo === 'search_voucher_tel' && { voucher_otp }
  const reply = await moveCredit(todo, { ...fields, ...sender, ...code })
  if (reply.lost) return reply
  // A customer who has paid gets the credit later, even if the login has ended.
  if (!reply.ok && (isNoted || reply.over)) keep({ ...charge, reason: reply.reason })
  else drop(charge.id)
  return reply
}

/**
 * Shows how a recharge ended. `open`: the customer has paid, or may have, but the credit isn't confirmed. Then the dialog
 * closes: otherwise staff might charge again.
 */
export function conclude(todo: TopUp['todo'], reply?: Reply<Credited>, open = false): void {
  pos.show_open_charges()
  if (open || reply?.ok) {
    pos.forget_recharge()
    for (const field of ['voucher_add_qrcode', 'voucher_add_tel']) el(field).value = ''
  }
  if (open) modal.close(thisDialog)
  else if (reply?.ok) {
    tell(thisDialog, reply)
    // The receipt isn't part of the open sale, which may be another customer's.
    printSale(() => pos.print_voucher_receipts(reply, receipts[todo]), {})
  } else if (reply) complain(thisDialog, reply.reason)
}

/** Adds the credit for a payment, after staff have agreed. */
async function credit(charge: PaidTopUp, mayGive = async () => true): Promise<void> {
  const { todo } = charge.topUp
  const reply = await authorised(todo === 'search_voucher_tel', async (code) =>
    (await mayGive()) ? give(charge, code) : undefined,
  )
  // If staff try an earlier recharge again, the dialog may still show another customer's amount.
  put(el('vchg_val'), now_currency_price(charge.topUp.credit))
  conclude(todo, reply, !!openCharge(charge.id))
}

export const add_voucher_user_qrcode = (charge: PaidTopUp): Promise<void> => credit(charge)
export const add_voucher_user_tel = add_voucher_user_qrcode

/** Sells credit that isn't paid on the terminal. */
export const sellAtOnce = (topUp: TopUp, mayGive: () => Promise<boolean>): Promise<void> =>
  credit({ id: makeid(6), purpose: 'top_up', state: 'recorded', kind: 'cash', amount: topUp.price, topUp }, mayGive)

/** Charges the price on the terminal. After that, the credit is added. */
export async function charge(topUp: TopUp, kind: TerminalKind): Promise<void> {
  const { id, outcome, reason } = await pos.voucher_payment(topUp, kind)
  if (openCharge(id)) conclude(topUp.todo, undefined, true)
  else if (outcome !== 'approved') complain(thisDialog, reason)
}
