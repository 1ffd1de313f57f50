import { amount, cents } from '../lib/money.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { reveal } from '../lib/page/page.ts'
import { agreedAllTheSame, sure, warn } from '../lib/page/sure.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { pos } from '../pos.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import type { Numeric } from '../sale/types.ts'
import { unplacedOrder } from '../sale/unplaced.ts'
import { invoiceOf, paymentCode } from '../terminal/replies.ts'
import {
  amountOf,
  type CreditBefore,
  countedPayments,
  hasChanged,
  isForOpenSale,
  isOfGivenUp,
  keep,
  type OpenCharge,
  unclearForSale,
} from './ledger.ts'

/** The text about an unfinished charge, and the labels of the two buttons below it. The first may be missing. */
type Notice = readonly [text: Html, goOn: Html | undefined, letBe: Html]

const recordAgain = () => both('再試記錄', 'Record again')
const settled = () => both('已另行處理', 'Dealt with another way')

export const isSettled = (): Promise<boolean> => sure('是否關閉這項提示？', 'Close this notice?')

/** Tells staff to answer the notice about earlier money first. */
export const askFirst = (): void =>
  warn(
    '上一次的款項仍未處理。請先按該款項提示中的按鈕，說明結果。',
    'The last attempt is not settled yet. Answer the notice about it first.',
  )

/** A late payment can't pay for an order that was sent without it, nor for other goods once staff gave up its own order. */
const mayCount = ({ id }: OpenCharge): boolean => !unplacedOrder() && !isOfGivenUp(id)

/** Whether a payment was requested for the open sale, and may still pay for it. */
export const isWanted = (charge: OpenCharge): boolean => isForOpenSale(charge) && mayCount(charge)

/** What a notice says of money that can't pay for the open sale. */
const ofOtherSale = ['（不屬於現時的單）', ' (not for the open sale)'] as const

function aboutSale(charge: OpenCharge, money: string): Notice {
  const { state, said, counted } = charge
  const invoice = said?.INVOICENO ? ` #${said.INVOICENO}` : ''
  if (state === 'asked') {
    const isOpen = isWanted(charge)
    const [zh, en] = isOpen ? ['，切勿重複收款', '. Do not charge twice'] : ofOtherSale
    return [
      both(
        `終端機沒有回應。請查看終端機有否扣款 ${money}${zh}。`,
        `The terminal did not answer. Check on the terminal whether it charged ${money}${en}.`,
      ),
      isOpen ? both('已扣款，計入付款', 'Charged: count as paid') : both('已扣款', 'Charged'),
      both('沒有扣款', 'Not charged'),
    ]
  }
  if (state === 'approved') {
    // A counted payment belongs to the open sale as long as the sale lists it.
    const isOpen = counted ? countedPayments().includes(paymentCode(said!)) : isWanted(charge)
    const [zh, en] = isOpen ? ['，請勿再收', ': do not charge again'] : ofOtherSale
    const count = isOpen ? both('計入付款', 'Count as paid') : both('稍後記錄', 'Record it later')
    return [
      both(
        `終端機已收款 ${money}${invoice}${zh}。服務未確認記錄。`,
        `The terminal charged ${money}${invoice}${en}. The service has not confirmed its record.`,
      ),
      recordAgain(),
      counted ? settled() : count,
    ]
  }
  // The money can only pay for a sale with goods in it.
  const isSelling = hasGoods(currentCart()) && mayCount(charge)
  const [zh, en] = isSelling ? ['，或計入現時的單', ', or count it for this sale'] : ['', '']
  return [
    both(
      `終端機已收款 ${money}${invoice}，但不屬於現時的單。請退款給顧客${zh}。`,
      `The terminal charged ${money}${invoice}, but not for the open sale. Refund the customer${en}.`,
    ),
    isSelling ? both('計入現時的單', 'Count for this sale') : undefined,
    settled(),
  ]
}

/** What a balance was before, so that staff can tell whether it has changed. */
const hadBefore = (before?: CreditBefore): Words =>
  before
    ? [
        `此單會員「${before.name}」之前有 $${before.credit}。`,
        ` ${before.name}, the sale’s member, had $${before.credit} before.`,
      ]
    : ['', '']

function aboutTopUp({ state, ...charge }: OpenCharge & { purpose: 'top_up' }, money: string): Notice {
  const member = charge.topUp.fields.qrcode!
  const credit = `$${Number(charge.topUp.credit).toFixed(2)}`
  if (state === 'asked') {
    return [
      both(
        `終端機沒有回應。請查看終端機有否扣款 ${money}（會員 ${member}）。`,
        `The terminal did not answer. Check on the terminal whether it charged ${money} (member ${member}).`,
      ),
      both('已扣款，充值', 'Charged: recharge'),
      both('沒有扣款', 'Not charged'),
    ]
  }
  if (state === 'crediting') {
    const [zh, en] = hadBefore(charge.topUp.before)
    return [
      both(
        `未能確定會員 ${member} 是否已獲得 ${credit} 購物金。請先查看會員的購物金餘額。${zh}`,
        `It is not clear whether member ${member} got the ${credit} voucher. Check the member’s voucher balance first.${en}`,
      ),
      both('未獲得，再試充值', 'Not received: try again'),
      both('已獲得', 'Received'),
    ]
  }
  return [
    both(
      `已收款 ${money}，但會員 ${member} 未獲得 ${credit} 購物金。`,
      `${money} was paid, but member ${member} did not get the ${credit} voucher.`,
    ),
    both('再試充值', 'Try again'),
    settled(),
  ]
}

/** What to do with a payment whose order staff gave up, without knowing whether it was placed. */
const checkHistoryFirst: Words = [
  '請先查看訂單履歷：如已有此訂單，只在此撤銷記錄，並移除該訂單的商品；如未有，請退款，並移除顧客不要的商品。',
  'Check the order history first. If the order is there, only remove the payment here, and the goods of that order. If not, refund it, and remove the goods that the customer does not want.',
]

/** What staff have to do about money that was taken, before they can clear or park the sale. */
export const aboutTakenMoney = (): Words =>
  countedPayments().some(isOfGivenUp)
    ? checkHistoryFirst
    : [
        '此單已收款。請先完成落單，或點按該付款以退款或撤銷。',
        'Money was taken for this sale. Place the order first, or tap the payment to refund or remove it.',
      ]

const refundElsewhere: Words = [
  '此付款不能在此退回。請先以其他方式退款給顧客，然後撤銷記錄。',
  'This payment cannot be refunded here. Refund the customer in another way, then remove it.',
]

const nothingPaid: Words = [
  '此優惠券沒有在此收款，只會從此單移除。',
  'No money was paid here for this coupon. It is only removed from the sale.',
]

/**
 * Offers to refund a payment, if that is possible here, or only to remove it. If its order was placed after all, the customer has
 * the goods, and would get the money, too.
 */
export function offerRefund(
  payment: string,
  mayRefund: boolean,
  note: HTMLElement,
  refund: HTMLElement,
  drop: HTMLElement,
  isCoupon = false,
) {
  const mayBePlaced = isOfGivenUp(payment)
  const unrefunded = isCoupon ? nothingPaid : refundElsewhere
  put(note, both(...(mayBePlaced && !isCoupon ? checkHistoryFirst : unrefunded)))
  reveal(note, mayBePlaced || !mayRefund)
  reveal(refund, mayRefund)
  refund.classList.toggle('primary', !mayBePlaced)
  put(
    drop,
    mayBePlaced || mayRefund || isCoupon
      ? both('只撤銷記錄，不退款', 'Remove only, no refund')
      : both('已另行退回', 'Refunded elsewhere'),
  )
}

/** Whether this screen can refund credit. Older sales screens lack the button, as older services can't. */
export const refundsCredit = (): boolean => !!document.getElementById('return_checkout_voucher')

/**
 * The notice about credit that may have been taken: the service's answer was lost. If its sale is over, the customer has
 * paid in another way, and gets the credit back.
 */
function aboutCredit(charge: OpenCharge & { purpose: 'spend' }, money: string): Notice {
  const isOpen = isWanted(charge)
  const [zh, en] = isOpen ? ['', ''] : ofOtherSale
  const elsewhere = isOpen || refundsCredit() ? ['', ''] : ['此畫面不能退回購物金。', ' This screen cannot refund it.']
  const before = hadBefore(charge.before)
  const taken = refundsCredit() ? both('已扣除，退回會員', 'Taken: refund') : both('已另行退回', 'Refunded elsewhere')
  return [
    both(
      `未能確定是否已從會員 ${charge.member} 扣除 ${money} 購物金${zh}。請先查看會員的購物金餘額。${before[0]}${elsewhere[0]}`,
      `It is not clear whether ${money} was taken from the voucher of member ${charge.member}${en}. Check the voucher balance first.${before[1]}${elsewhere[1]}`,
    ),
    isOpen ? both('已扣除，計入付款', 'Taken: count as paid') : taken,
    both('沒有扣除', 'Not taken'),
  ]
}

const aboutCreditBack = (payment: string, money: string): Notice => [
  both(
    `未能確定購物金付款 ${payment}（${money}）是否已退回會員。請先查看會員的購物金餘額。`,
    `It is not clear whether voucher payment ${payment} (${money}) was refunded. Check the member’s voucher balance first.`,
  ),
  both('已退回', 'Refunded'),
  both('沒有退回', 'Not refunded'),
]

/** The notice about a voided payment, or about money put onto a card. */
function aboutReturn(charge: OpenCharge, money: string): Notice {
  const voids = charge.purpose === 'void'
  const invoice = voids ? `#${invoiceOf(charge.payment)}` : ''
  if (charge.state === 'asked') {
    return [
      voids
        ? both(
            `終端機沒有回應。請查看付款 ${invoice}（${money}）是否已撤銷。`,
            `The terminal did not answer. Check on the terminal whether payment ${invoice} (${money}) was voided.`,
          )
        : both(
            `終端機沒有回應。請查看卡或錢包有否加值 ${money}。`,
            `The terminal did not answer. Check whether ${money} was put onto the card or wallet.`,
          ),
      both('已完成', 'Done'),
      both('沒有', 'Not done'),
    ]
  }
  return [
    voids
      ? both(
          `付款 ${invoice}（${money}）已撤銷，但服務未確認記錄。`,
          `Payment ${invoice} (${money}) is voided, but the service has not confirmed its record.`,
        )
      : both(
          `已加值 ${money}，但服務未確認記錄。`,
          `${money} was put onto the card or wallet, but the service has not confirmed its record.`,
        ),
    recordAgain(),
    settled(),
  ]
}

export function noticeOf(charge: OpenCharge): Notice {
  const money = `$${Number(amountOf(charge)).toFixed(2)}`
  if (charge.purpose === 'sale') return aboutSale(charge, money)
  if (charge.purpose === 'spend') return aboutCredit(charge, money)
  if ('payment' in charge && charge.kind === 'credit') return aboutCreditBack(charge.payment, money)
  return charge.purpose === 'top_up' ? aboutTopUp(charge, money) : aboutReturn(charge, money)
}

/**
 * A payment for this sale got no answer, so the customer may have paid already. Asks staff whether to take money in another way
 * all the same, as the queue has to move. They aren't asked if both amounts together don't exceed what is due.
 */
export async function mayPayAgain(typed: Numeric = ''): Promise<boolean> {
  const due = cents(pos.amount_due())
  const taking = Math.min(cents(typed) || due, due)
  const charge = unclearForSale().find((open) => !open.paidAgain && cents(amountOf(open)) > due - taking)
  if (!charge || taking <= 0) return true
  const money = `$${amount(taking).toFixed(2)}`
  const question = t(`顧客可能會重複付款。是否仍然收取 ${money}？`, `The customer may pay twice. Take ${money} anyway?`)
  if (!(await agreedAllTheSame(html`${noticeOf(charge)[0]}<br><br>${question}`)) || hasChanged(charge)) return false
  keep({ ...charge, paidAgain: true })
  return mayPayAgain(typed)
}
