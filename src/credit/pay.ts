import { isSettled, isWanted, mayPayAgain, refundsCredit } from '../charges/charge-notices.ts'
import { drop, isForOpenSale, keep, keepChosen, type OpenCharge } from '../charges/ledger.ts'
import { dropPickedMethod, mayTakeMoney, typedPart } from '../checkout/checkout.ts'
import { printSale } from '../devices/print.ts'
import { beginTyping } from '../input/keyboard-mode.ts'
import { makeid } from '../lib/makeid.ts'
import { amount, amount_round, cents } from '../lib/money.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { agreed, asked } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import type { Fields, Reply } from '../lib/service/service.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { codeOfSale } from '../sale/code.ts'
import { thisSale } from '../sale/reset.ts'
import { changeSale, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { ask, type Credited, complain, passes, tell } from './dialogs.ts'
import { authorised, creditBefore, moveCredit } from './requests.ts'
import { refundCredit, tellRefund } from './undo.ts'

const thisDialog = 'voucher_payModal'

/** The most that credit can pay. The service accepts only tenths of a dollar. */
function most(): number {
  const due = cents(pos.amount_due())
  return Math.max(0, amount(due - (due % 10)))
}

export async function on_call_voucher_pay_click(_: HTMLElement, event: Event): Promise<void> {
  const isOpen = still(thisSale)
  await saleWork.doneFirst()
  if (!isOpen()) return
  if (!mayTakeMoney(most() > 0)) return
  // Proposes the whole dollars of a typed part. Without any, credit pays all that it can.
  el('amount').value = String(Math.trunc(typedPart()) || most())
  el('inv_id').value = ''
  ask(thisDialog)
  pos.set_scan_target('inv_id')
  beginTyping('amount', event)
}

/**
 * Asks the service to take credit. The request is saved first: if the page is closed before the answer, staff will be asked
 * about the credit.
 */
async function spend(todo: string, fields: Fields, member: string, amount: string): Promise<Reply<Credited>> {
  const purpose = { purpose: 'spend', sale: codeOfSale(), member, before: creditBefore() } as const
  const charge = keep({ id: makeid(6), state: 'crediting', kind: 'credit', amount, ...purpose })
  const reply = await moveCredit(todo, fields)
  if (!reply.refused) dropPickedMethod()
  // Staff are asked about the credit if another tab has ended the sale meanwhile, or if the payment's number is missing,
  // which an order needs.
  if (reply.ok && (!reply.order_no || !isForOpenSale(charge))) return { ...reply, ok: false, lost: true }
  if (!reply.lost) drop(charge.id)
  return reply
}

function count(number: string, amount: string): void {
  store.set('voucher_array', { ...store.get('voucher_array'), [number]: amount })
  pos.gocheckoutbtn()
}

/** Staff may have typed a wrong number for a credit payment, so the order was refused. Asks them about the payment again. */
export function doubt_credit(): void {
  for (const [number, charge] of Object.entries(sale.typedCredit)) {
    if (!(number in store.get('voucher_array'))) continue
    keep(charge)
    pos.remove_voucher_list(number)
  }
  changeSale({ typedCredit: {} })
  pos.show_open_charges()
}

/**
 * Staff have seen that credit was taken, and type the payment's number. It then pays for its sale. If that sale is over, the
 * member gets the credit back. Staff may not know the number, as no receipt was printed: then only the amount counts.
 */
export async function count_credit(charge: OpenCharge): Promise<void> {
  const isOpen = isWanted(charge)
  const [zh, en] = isOpen
    ? [
        '如沒有單號，請留空，金額會以「購物禮券」計入付款。',
        'If nobody knows it, leave this empty: the amount then counts as a gift certificate.',
      ]
    : [
        '如沒有單號，請以其他方式退款給顧客，並留空。',
        'If nobody knows it, refund the customer in another way, and leave this empty.',
      ]
  const question = t(`請輸入該筆購物金付款的單號。${zh}`, `Please type the number of this voucher payment. ${en}`)
  const number = isOpen || refundsCredit() ? await asked(question) : ''
  if (number === undefined) return
  if (isOpen) {
    let unknown = '?'
    while (unknown in store.get('voucher_array')) unknown += '?'
    keepChosen()
    count(number || unknown, charge.amount)
    drop(charge.id)
    if (number) changeSale({ typedCredit: { ...sale.typedCredit, [number]: charge } })
  } else if (number) {
    const reply = await refundCredit(number)
    if (!reply.ok) return void keep({ ...charge, reason: reply.reason })
    drop(charge.id)
    tellRefund(reply)
  } else if (await isSettled()) drop(charge.id)
}

/** Takes an amount from a member's credit, and counts it as paid. */
async function pay(todo: string, member: Record<string, string>, nobody: [is: boolean, text: string]): Promise<void> {
  const byPhone = 'checkout_tel' in member
  const typed = el('amount').value
  const amount = amount_round(typed).toFixed(1)
  const reply = await authorised<Credited>(byPhone, async (voucher_otp) => {
    // Closes the display's prompt for members: a member who signs in now would change what is left to pay.
    pos.ipadcleanmsg()
    await saleWork.doneFirst()
    const open = most()
    const sound = passes(thisDialog, [
      [Number(amount) > open, t(`尚欠金額只有 $${open}`, `Only $${open} is left to pay`)],
      [Number(amount) <= 0, t('請輸入大於0的金額', 'Please enter an amount above 0')],
      [!typed, t('請輸入消費金額', 'Please enter the amount')],
      nobody,
    ])
    const question = t(`你是否確認核銷金額為$${amount}的操作嗎？`, `Take $${amount} from the member’s voucher?`)
    if (!sound || !(await mayPayAgain(amount)) || !(await agreed(question, t('注意!', 'Notice!')))) return undefined
    const fields = { ...member, amount, my_id: store.get('my_id') }
    const last = { ...(byPhone && { voucher_otp }), shop_id: store.get('shop_id') }
    return spend(todo, { ...fields, ...last }, member.qrcode ?? member.checkout_tel!, amount)
  })
  // A code that was scanned meanwhile must not stay for the next payment.
  el('inv_id').value = ''
  if (!reply) return
  if (!reply.ok) {
    // After a lost answer, the next tap in the open dialog could take the credit again.
    if (reply.lost) modal.close(thisDialog)
    else complain(thisDialog, reply.reason)
    pos.show_open_charges()
    return
  }
  el('checkout_tel').value = ''
  count(reply.order_no!, amount)
  tell(thisDialog, reply)
  printSale(() => pos.print_voucher_receipts(reply, 'credit'))
}

export const search_inv_id = (): Promise<void> =>
  alone(async () => {
    const qrcode = el('inv_id').value
    // Each code can be used once, so remove it.
    el('inv_id').value = ''
    await pay('search_qrcode_v2', { qrcode }, [!qrcode, t('請掃描會員號碼', 'Please scan the member’s code')])
  })

export const use_voucher_tel = (): Promise<void> =>
  alone(async () => {
    const checkout_tel = el('checkout_tel').value.trim()
    const member = { checkout_tel, use_voucher_area_code: el('use_voucher_area_code').value }
    await pay('use_voucher_tel', member, [!checkout_tel, t('請輸入會員電話', 'Please enter the member’s phone')])
  })

/** A letter that is typed into the amount belongs to a member's code. */
function leadToCode(_: HTMLElement, event: Event): void {
  const text = (event as InputEvent).data ?? ''
  if (!/\p{L}/u.test(text)) return
  event.preventDefault()
  const code = el('inv_id')
  if (!code.offsetParent) return
  code.focus()
  code.setRangeText(text, 0, code.value.length, 'end')
}

const clearAmount = () => {
  el('amount').value = ''
  el('amount').focus()
}

export const payRows: Row[] = [
  ['click', '#call_voucher_pay', on_call_voucher_pay_click],
  ['click', '#search_inv_id', search_inv_id],
  ['Enter', '#inv_id', search_inv_id],
  ['click', '#search_inv_id_tel', use_voucher_tel],
  ['Enter', '#checkout_tel', use_voucher_tel],
  ['click', '#clean_amount', clearAmount],
  ['beforeinput', '#amount', leadToCode],
]
