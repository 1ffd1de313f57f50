/*
 * Lets staff undo a payment made on the terminal. A click on a listed payment notes it in `chosen`
 * and opens a question about it; the buttons there then act on `chosen`. A refund goes to
 * `offerCardRefund` for a card and to `moveMoney` as a void for other kinds, while dropping the
 * payment is left to `pos`.
 */
import { offerRefund } from '../charges/charge-notices.ts'
import { moveMoney } from '../charges/settle.ts'
import { now_currency_price } from '../lib/money.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { invoiceOf } from './replies.ts'
import { voidRequest } from './requests.ts'
import { paymentName } from './results.ts'
import { offerCardRefund } from './services.ts'
import { tell } from './tell.ts'

/**
 * Replaced as a whole by each click on a payment, never changed in place.
 */
let chosen = { code: '', kind: '' }
/**
 * Amounts are kept by kind, then by code. An unknown payment gives ''.
 */
const amountOf = ({ code, kind }: typeof chosen): string =>
  store.get('use_macaupass_ecr_payment_array')[kind]?.[code] ?? ''

/** Asks what to do with a payment from the terminal. If the question is closed, nothing changes. */
function on_use_macaupass_ecr_list_click({ dataset }: HTMLElement): void {
  chosen = { code: dataset.id!, kind: dataset.payment_type! }
  const byCard = chosen.kind === 'macaupass'
  put(el('terminal_undo_what'), paymentName(chosen.kind, chosen.code))
  put(el('terminal_undo_amount'), now_currency_price(amountOf(chosen)))
  put(
    el('refund_terminal'),
    byCard
      ? both('退款：拍卡退回澳門通卡（充值）', 'Refund onto the card')
      : both('退款：在終端機撤銷付款', 'Refund (void on the terminal)'),
  )
  const isCoupon = chosen.kind === 'simplepay_coupon'
  offerRefund(chosen.code, !isCoupon, el('terminal_undo_first'), el('refund_terminal'), el('drop_terminal'), isCoupon)
  modal.open('terminal_undo')
}

/** Refunds a payment: from a wallet by a void, from a card by a reload. Until that is done, it counts for the sale. */
const refund_macaupass_ecr = (code: string, kind: string): Promise<void> =>
  alone(async () => {
    // Looked up again here, so a payment that is no longer in the store ends the refund before
    // anything is sent.
    const amount = amountOf({ code, kind })
    if (!amount) return
    // Cards leave here, before `del_payment_code` is set and a void is requested.
    if (kind === 'macaupass') return offerCardRefund(code, amount)
    store.set('del_payment_code', code)
    const cover = t('正在撤銷... ', 'Voiding ... ')
    tell(cover)
    const request = voidRequest(amount, invoiceOf(code), store.get('macaupass_TERMINALID'))
    const { outcome, reason } = await moveMoney(
      { kind: 'VOID', amount, purpose: 'void', payment: code },
      request,
      cover,
    )
    // Only approval clears the code; after any other outcome it stays in the store.
    if (outcome === 'approved') {
      store.set('del_payment_code', '')
      toast.success(t('成功撤銷!', 'Voided!'))
    } else if (reason) toast.error(reason, 6000)
    // Runs whatever the outcome.
    pos.show_payment()
    tell(outcome === 'approved' ? t('成功撤銷', 'Voided') : reason)
  })

/**
 * `chosen` is read at the click, not when `undoRows` is built, so the handler gets the latest
 * payment.
 */
const answer = (act: (payment: typeof chosen) => unknown) => () => {
  modal.close('terminal_undo')
  return act(chosen)
}

export const undoRows: Row[] = [
  ['click', '.use_macaupass_ecr_list', on_use_macaupass_ecr_list_click],
  ['click', '#refund_terminal', answer(({ code, kind }) => refund_macaupass_ecr(code, kind))],
  ['click', '#drop_terminal', answer(({ code }) => pos.remove_macaupass_ecr(code))],
]
