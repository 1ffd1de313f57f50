import { dropPickedMethod } from '../checkout/checkout.ts'
import { amount, cents } from '../lib/money.ts'
import { atRest, inTurn } from '../lib/one-at-a-time.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { waiting } from '../lib/service/change.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { type Answer, ask } from '../terminal/command.ts'
import type { Said } from '../terminal/frame.ts'
import {
  bookPayment,
  dropPayment,
  kindOf,
  type PaymentKind,
  paymentCode,
  type TerminalPayments,
} from '../terminal/replies.ts'
import { askFirst, isWanted, mayPayAgain } from './charge-notices.ts'
import {
  amountOf,
  type Charge,
  drop,
  isForOpenSale,
  isForService,
  keep,
  keepChosen,
  lacking,
  type OpenCharge,
  openCharge,
  openCharges,
  type Purpose,
} from './ledger.ts'
import { show_payment_result, show_reload_result } from './record.ts'

function change(payments: TerminalPayments): void {
  if (Object.keys(payments).length) store.set('use_macaupass_ecr_payment_array', payments)
  else store.remove('use_macaupass_ecr_payment_array')
  pos.updateAmount()
}

/** Removes a payment from the open sale, without a refund. */
export function remove_macaupass_ecr(code: string): void {
  change(dropPayment(store.get('use_macaupass_ecr_payment_array'), code))
}

/** Asks the service for a coupon's name and value: without them it can't be recorded, whatever the terminal says of it. */
async function lookUp(charge: OpenCharge): Promise<Reply & { charge: OpenCharge }> {
  const fields = { dataArray: charge.said }
  const reply = await service.post<{ dataArray: Said }>('update_COUPONSNAME', fields, waiting())
  if (!reply.ok || !reply.dataArray) return { ...reply, ok: false, charge }
  const said = { ...reply.dataArray, TOTALAMT: reply.dataArray.COUPONSSUMAMT ?? amountOf(charge) }
  return { ...reply, charge: keep({ ...charge, said, lookedUp: true }) }
}

/** Asks the service to record what the terminal did. */
async function record(charge: OpenCharge): Promise<OpenCharge | undefined> {
  const refused = (reply: Reply) => void keep({ ...charge, reason: reply.reason })
  if (charge.kind === 'simplepay_coupon' && !charge.lookedUp) {
    const found = await lookUp(charge)
    if (!found.ok) return refused(found)
    charge = found.charge
  }
  const { said, kind, purpose } = charge
  const reply =
    purpose === 'reload' || purpose === 'refund'
      ? await show_reload_result(said!, kind, purpose === 'reload' ? '1' : '0')
      : await show_payment_result(said!, kind)
  if (!reply.ok) return refused(reply)
  return keep({ ...charge, state: 'recorded', reason: undefined })
}

/** Counts the money for its sale. If that sale is over, staff are asked. */
async function count(charge: OpenCharge & { purpose: 'sale' }): Promise<void> {
  // An order that is being sent doesn't include this money. Once it is placed, the money must not count for its sale.
  await atRest('order')
  if (!isWanted(charge)) return
  const { said = {} } = charge
  const kind = (charge.kind || 'macaupass') as PaymentKind
  const code = paymentCode(said)
  const paid = amountOf(charge)
  if (kind === 'simplepay_coupon') {
    store.set('simplepay_coupon_array', { ...store.get('simplepay_coupon_array'), [code]: paid })
  }
  keepChosen()
  change(bookPayment(store.get('use_macaupass_ecr_payment_array'), kind, code, paid))
  drop(charge.id)
}

/** Adds the paid credit. If it was paid with a coupon of a lower value, staff first collect the rest. */
async function credit(charge: OpenCharge & { purpose: 'top_up' }, isNew: boolean): Promise<void> {
  const missing = cents(charge.topUp.price) - cents(amountOf(charge))
  if (isNew && missing > 0) {
    const rest = amount(missing).toFixed(2)
    keep({ ...charge, reason: t(`尚欠 $${rest}，請先收取。`, `$${rest} is still due. Take it first.`) })
  } else if (charge.topUp.todo.endsWith('tel')) await pos.add_voucher_user_tel(charge)
  else await pos.add_voucher_user_qrcode(charge)
}

/** Lets a payment count that the service can't record now. A copy, with "+" behind its id, is recorded later. */
export function recordLater<Paid extends OpenCharge>(charge: Paid): Paid {
  keep({ ...charge, id: `${charge.id}+`, counted: true })
  return keep({ ...charge, state: 'recorded', reason: undefined })
}

/**
 * Finishes a charge from its present state, and saves each step before the next. Gives back the terminal's answer,
 * to which the service has added a coupon's name and value.
 */
export async function settle_charge(charge: OpenCharge): Promise<Said> {
  const pays = charge.purpose === 'sale' || charge.purpose === 'top_up'
  if (pays && charge.said) charge = { ...charge, kind: kindOf(charge.said) ?? charge.kind }
  if (charge.purpose === 'sale' && charge.state === 'approved' && !charge.counted && isOffline())
    charge = recordLater(charge)
  // The customer has this money again, so it no longer counts for the sale.
  if (charge.purpose === 'refund' || charge.purpose === 'void') {
    if (charge.kind === 'credit') pos.remove_voucher_list(charge.payment)
    else pos.remove_macaupass_ecr(charge.payment)
  }
  const recorded = charge.state === 'approved' ? await record(charge) : charge
  if (recorded) {
    if (recorded.counted) drop(recorded.id)
    else if (recorded.purpose === 'sale') await count(recorded)
    else if (recorded.purpose === 'top_up') await credit(recorded, charge.state === 'approved')
    else if (recorded.purpose === 'spend') await pos.count_credit(recorded)
    else drop(recorded.id)
  }
  pos.show_open_charges()
  return recorded?.said ?? charge.said ?? {}
}

/** Has the service record what the terminal did, one charge after another, until one fails. */
export async function recordAll(): Promise<void> {
  for (const charge of openCharges().filter(isForService)) {
    await settle_charge(charge)
    if (openCharge(charge.id)) return
  }
}

/** Called when the network is back. */
export const record_charges = (): Promise<void> => inTurn(recordAll)

/** An unfinished charge for the same payment or the same sale. */
const begun = (next: Purpose): OpenCharge | undefined =>
  openCharges().find((open) =>
    'payment' in next
      ? 'payment' in open && open.payment === next.payment
      : next.purpose === 'sale' && open.purpose === 'sale' && isForOpenSale(open),
  )

/**
 * Charges or refunds on the terminal, and finishes the charge. While an earlier charge for the sale is unclear, staff have to
 * answer its notice first, or the customer could pay twice.
 */
export async function moveMoney(charge: Charge & Purpose, request: readonly string[], cover: string): Promise<Answer> {
  const open = begun(charge)
  if (open) {
    askFirst()
    return { id: open.id, outcome: 'unsent', said: {}, reason: '' }
  }
  if (charge.purpose === 'sale' && !(await mayPayAgain(charge.amount)))
    return { id: '', outcome: 'unsent', said: {}, reason: '' }
  const answer = await ask(request, { cover, charge })
  if (charge.purpose === 'sale' && ['approved', 'silent'].includes(answer.outcome)) dropPickedMethod()
  // Only a changed charge is written to the journal, so `paidAgain` changes it. Without that, a power cut could bring back the
  // method that the terminal's payment has replaced.
  if (answer.outcome === 'approved')
    return { ...answer, said: await settle_charge(keep({ ...openCharge(answer.id)!, paidAgain: true })) }
  pos.show_open_charges()
  if (answer.outcome !== 'refused') return answer
  return { ...answer, reason: `${answer.reason}\n${t('沒有任何款項轉移。', 'No money was moved.')}` }
}

/**
 * Handles an answer that came after staff had stopped waiting. If the sale no longer needs the money, staff decide: the
 * customer may have paid in another way.
 */
export async function hear_late_answer(charge: OpenCharge | undefined): Promise<void> {
  pos.show_open_charges()
  if (charge?.state !== 'approved') return
  const wanted = isForOpenSale(charge) && cents(amountOf(charge)) <= lacking()
  if (!charge.counted && (charge.purpose === 'top_up' || (charge.purpose === 'sale' && !wanted))) return
  toast.info(t(`終端機遲了確認 $${amountOf(charge)}。`, `The terminal confirmed $${amountOf(charge)} late.`), 4000)
  await inTurn(async () => void (await settle_charge(charge)))
}
