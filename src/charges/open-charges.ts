import { dropPickedMethod } from '../checkout/checkout.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { html, put } from '../lib/page/html.ts'
import { el, reveal, setText, show } from '../lib/page/page.ts'
import { asked } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { codeOfSale } from '../sale/code.ts'
import { closeUnanswered, unsettled } from '../terminal/command.ts'
import type { Said } from '../terminal/frame.ts'
import { isSettled, noticeOf } from './charge-notices.ts'
import { drop, hasChanged, isForService, keep, type OpenCharge } from './ledger.ts'
import { recordAll, recordLater, settle_charge } from './settle.ts'

/** Shows the notice about the first open charge. It stays until the charge is finished, or staff have dealt with it. */
export function show_open_charges(): void {
  const open = unsettled()
  const [first] = open
  show('#open_charge', !!first)
  setText('#open_charge_count', open.length > 1 ? `× ${open.length}` : '')
  if (!first) return
  const [text, goOn, letBe] = noticeOf(first)
  put(el('open_charge_text'), html`${text}${first.reason && reasonFromService(`\n${first.reason}`)}`)
  put(el('complete_charge'), html`${goOn}`)
  reveal(el('complete_charge'), !!goOn)
  put(el('forget_charge'), letBe)
}

/** Asks staff for the invoice number on the terminal's slip, which a payment needs. */
async function readSlip(charge: OpenCharge): Promise<Said | undefined> {
  const question = t('請輸入終端機單據上的發票號碼', 'Please type the invoice number from the terminal’s slip')
  const INVOICENO = await asked(question)
  if (!INVOICENO) return undefined
  if (!/^\w+$/.test(INVOICENO)) {
    dialog.alert(t('發票號碼只有數字和字母', 'Digits and letters only'))
    return undefined
  }
  const [TXNDATE, TXNTIME] = new Date(Number(charge.id)).toLocaleString('sv').replace(/[-:]/g, '').split(' ')
  return { STATUS: 'A', TXNDATE: TXNDATE!, TXNTIME: TXNTIME!, INVOICENO, TOTALAMT: charge.amount }
}

/**
 * Goes on with a charge that the terminal didn't answer, because staff have seen that it was made. A sale's payment
 * and a reload are recorded from the slip, all others only if the terminal still answers.
 */
async function confirmed(charge: OpenCharge): Promise<void> {
  const hasSlip = charge.purpose === 'sale' || charge.purpose === 'reload'
  const said = hasSlip ? await readSlip(charge) : undefined
  if (hasSlip && (!said || hasChanged(charge))) return
  const seen: OpenCharge = {
    ...charge,
    reason: undefined,
    ...(said ? { said, state: 'approved' } : { state: 'recorded' }),
  }
  closeUnanswered(seen, true)
  await settle_charge(keep(seen))
}

/** The first button of the notice about an unfinished charge: does what is still missing, without charging again. */
export const complete_charge = (): Promise<void> =>
  alone(async () => {
    const [charge] = unsettled()
    if (!charge) return
    if (charge.state === 'asked') await confirmed(charge)
    else if (isForService(charge)) await recordAll()
    else if (charge.purpose === 'sale' && charge.state === 'recorded') {
      dropPickedMethod()
      await settle_charge(keep({ ...charge, sale: codeOfSale() }))
    } else await settle_charge(charge)
  })

/** The notice's second button: staff have dealt with the charge, or count it now and have it recorded later. */
export const forget_charge = (): Promise<void> =>
  alone(async () => {
    const [charge] = unsettled()
    if (!charge) return
    if (charge.purpose === 'sale' && charge.state === 'approved' && !charge.counted) {
      await settle_charge(recordLater(charge))
      return
    }
    if (!(await isSettled()) || hasChanged(charge)) return
    // If the terminal later answers that it isn't sure, the charge comes back. Staff may then take money without a question.
    if (charge.state === 'asked') closeUnanswered({ ...charge, paidAgain: true })
    else drop(charge.id)
    pos.show_open_charges()
    // An open notice may have kept the order from being sent.
    pos.show_payment()
  })

export const openChargesRows: Row[] = [
  ['click', '#complete_charge', complete_charge],
  ['click', '#forget_charge', forget_charge],
]
