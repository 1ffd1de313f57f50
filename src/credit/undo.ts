import { aboutTakenMoney, askFirst, offerRefund, refundsCredit } from '../charges/charge-notices.ts'
import { drop, isForOpenSale, keep, openCharges } from '../charges/ledger.ts'
import { hasGivenByHand, isUnknown } from '../checkout/payment.ts'
import { printSale } from '../devices/print.ts'
import { makeid } from '../lib/makeid.ts'
import { now_currency_price } from '../lib/money.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el, setText } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { warn } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import type { Reply } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { sale } from '../sale/sale.ts'
import { unplacedOrder } from '../sale/unplaced.ts'
import type { Credited } from './dialogs.ts'
import { moveCredit } from './requests.ts'

let chosen = ''

/** Asks what to do with a payment by credit. If the question is closed, nothing changes. */
export function on_voucher_list_click({ dataset }: HTMLElement): void {
  chosen = dataset.id!
  setText('#voucher_undo_no', chosen)
  put(el('voucher_undo_amount'), now_currency_price(store.get('voucher_array')[chosen]))
  const mayRefund = refundsCredit() && !isUnknown(chosen)
  offerRefund(chosen, mayRefund, el('voucher_undo_first'), el('return_checkout_voucher'), el('drop_voucher'))
  modal.open('voucher_undo')
}

/** Removes a payment by credit from the sale. The credit itself isn't changed. */
export function remove_voucher_list(number: string): void {
  const { [number]: _, ...left } = store.get('voucher_array')
  if (Object.keys(left).length) store.set('voucher_array', left)
  else store.remove('voucher_array')
  pos.gocheckoutbtn()
}

/**
 * Whether money was taken for this sale. If so, opens the checkout, and tells staff to finish the sale or to refund the money
 * first. Cash and the like count only with `byHand`, and not for an unplaced order, which is parked together with its payment.
 */
export function warn_of_taken_money(byHand = true): boolean {
  const isTaken = store.has('voucher_array') || store.has('use_macaupass_ecr_payment_array')
  const paid = isTaken || (byHand && hasGivenByHand(sale.payment) && !unplacedOrder())
  if (!paid && !openCharges().some(isForOpenSale)) return false
  if (paid) warn(...aboutTakenMoney())
  else askFirst()
  panels.open('checkout')
  pos.gocheckoutbtn()
  // The dialogs of parked carts and of returns cover the checkout.
  for (const id of ['savelist', 'orderproductModal']) modal.close(id)
  return true
}

function drop_voucher(): void {
  modal.close('voucher_undo')
  pos.remove_voucher_list(chosen)
}

/** Asks the service to put a payment back onto the member's voucher. */
export const refundCredit = (voucher_id: string): Promise<Reply<Credited>> =>
  moveCredit('return_checkout_voucher', { voucher_id, shop_id: store.get('shop_id') })

export function tellRefund(reply: Reply<Credited>): void {
  dialog.alert(t('已成功退款', 'Refunded'))
  printSale(() => pos.print_voucher_receipts(reply, 'refund'))
}

export const return_checkout_voucher = (): Promise<void> =>
  alone(async () => {
    const voucher_id = chosen
    if (openCharges().some((charge) => 'payment' in charge && charge.payment === voucher_id)) return askFirst()
    const amount = store.get('voucher_array')[voucher_id] ?? ''
    const purpose = { purpose: 'void', payment: voucher_id } as const
    const { id } = keep({ id: makeid(6), state: 'crediting', kind: 'credit', amount, ...purpose })
    const reply = await refundCredit(voucher_id)
    if (!reply.lost) drop(id)
    if (reply.ok || reply.lost) modal.close('voucher_undo')
    if (reply.ok) {
      pos.remove_voucher_list(voucher_id)
      tellRefund(reply)
    } else if (reply.refused) dialog.alert(reply.reason)
    // If the refund got no answer, a notice asks staff about it, and the order has to wait.
    pos.show_open_charges()
    pos.show_payment()
  })

export const undoRows: Row[] = [
  ['click', '.voucher_list', on_voucher_list_click],
  ['click', '#return_checkout_voucher', return_checkout_voucher],
  ['click', '#drop_voucher', drop_voucher],
]
