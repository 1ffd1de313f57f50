/*
 * Takes a card or wallet payment for the open sale on the terminal. Opening the dialog or choosing
 * a kind proposes an amount, and the charge then goes through `moveMoney`. After a payment the
 * dialog either proposes the next amount or shows that all is paid. `kind` and `proposed` last
 * between clicks, so a charge uses the kind that `choose` set last.
 */
import { moveMoney } from '../charges/settle.ts'
import { mayTakeMoney, stillDue, typedPart } from '../checkout/checkout.ts'
import { beginTyping } from '../input/keyboard-mode.ts'
import { cents } from '../lib/money.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { el } from '../lib/page/page.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { agreeToMore, codeOfSale } from '../sale/code.ts'
import { thisSale } from '../sale/reset.ts'
import { saleWork } from '../sale/sale-work.ts'
import { amountFault, conclude, openTerminal } from './dialog.ts'
import { line } from './line.ts'
import { saleRequest, type TerminalKind } from './requests.ts'
import { paymentLines } from './results.ts'
import { tell } from './tell.ts'
import { instruction } from './top-up.ts'

let kind: TerminalKind = 'macaupass'

/** What the page itself has put into the field for the amount. */
let proposed = ''

function get_macaupass_ecr_amount(): void {
  // A part that staff typed wins; when it is empty or zero, the whole amount due is proposed.
  proposed = String(typedPart() || pos.amount_due())
  el('macaupass_ecr_amount').value = proposed
}

/**
 * The field is filled anew only if it is empty or still holds the page's own proposal. With 100
 * proposed and 60 typed over it, switching to `simplepay` leaves the 60.
 */
function choose(next: TerminalKind, event: Event): void {
  kind = next
  openTerminal('sale', `#mpecr_${kind}`)
  // Staff may type the amount before they choose the kind. Then it stays.
  if (['', proposed].includes(el('macaupass_ecr_amount').value)) get_macaupass_ecr_amount()
  beginTyping('macaupass_ecr_amount', event)
  if (!line.loggedOn) return
  tell(
    t(
      '請確認支付方法及金額後，按下「確認扣款」',
      'Check the payment method and the amount, then press “Confirm deduction”',
    ),
  )
}

export async function on_call_terminal_click(_: HTMLElement, event: Event): Promise<void> {
  // Remembers the sale before the wait. If it is no longer the open one afterwards, the click
  // doesn't apply and nothing opens.
  const isOpen = still(thisSale)
  await saleWork.doneFirst()
  if (!isOpen()) return
  if (!mayTakeMoney(pos.amount_due() >= 0)) return
  choose('macaupass', event)
}

const mayTakeMore = (): Promise<boolean> =>
  agreedAllTheSame(
    t('已超出訂單金額！您是否繼續進行扣款手續嗎？', 'This is more than the order total! Charge it anyway?'),
  )

/** Charges the amount on the terminal, as a payment of the sale. */
export const on_macaupass_ecr_sale_click = (): Promise<void> =>
  alone(async () => {
    const amount = el('macaupass_ecr_amount').value.trim()
    const fault = amountFault(amount, t('請輸入消費金額', 'Please enter the amount'))
    if (fault) return dialog.alert(fault)
    // A member who signs in on the display now would change what there is to pay.
    pos.ipadcleanmsg()
    // Pending work on the sale may still change the amount due, which is compared next.
    await saleWork.doneFirst()
    // Compared in cents, so that floating-point remainders don't raise the question.
    if (cents(amount) > cents(pos.amount_due())) {
      if (!(await mayTakeMore())) return
      agreeToMore()
    }
    store.set('macaupass_cmd_voucher', '0')
    const cover = instruction(kind, amount)
    tell(cover)
    const charge = { kind, amount, purpose: 'sale', sale: codeOfSale() } as const
    // The `true` allows the terminal discounts of its own, so its answer can show less than
    // `amount`.
    const answer = await moveMoney(charge, saleRequest(kind, amount, true), cover)
    if (!conclude(answer)) return
    tell(paymentLines(answer.said), 'good')
    get_macaupass_ecr_amount()
    if (stillDue() > 0) return beginTyping('macaupass_ecr_amount')
    openTerminal('paid')
    el('macaupass_ecr_done').focus()
  })

/**
 * `proposed` stays as it was; the empty field alone makes `choose` fill in an amount again.
 */
function clearAmount(): void {
  el('macaupass_ecr_amount').value = ''
  el('macaupass_ecr_amount').focus()
}

export const payRows: Row[] = [
  ['click', '#call_macaupass_ecr_pay_macaupass', on_call_terminal_click],
  ['click', '#mpecr_macaupass', (_, event) => choose('macaupass', event)],
  ['click', '#mpecr_simplepay', (_, event) => choose('simplepay', event)],
  ['click', '#clean_macaupass_ecr_amount', clearAmount],
  ['click', '#macaupass_ecr_sale', on_macaupass_ecr_sale_click],
]
