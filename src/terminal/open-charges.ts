/*
 * Shows staff a charge that is not settled yet and carries out the choice they make about it.
 * `show_open_charges` draws the first one that `unsettled` gives, with a text and two button
 * labels picked by purpose and state. The two buttons read that list afresh and either hand the
 * charge to `pos.settle_charge`, changed through `keep` where its state or sale moves on, or let
 * it go with `giveUp` or `drop`. The labels and the handlers branch on the same states, so a
 * change to one needs the other changed as well.
 */
import { dialog } from '../lib/dialog.ts'
import { reasonFromService } from '../lib/foreign.ts'
import { type Html, html, put } from '../lib/html.ts'
import { alone } from '../lib/moving-money.ts'
import { el, setText, show } from '../lib/page.ts'
import { sure } from '../lib/sure.ts'
import { both, t } from '../lib/texts.ts'
import { op, pos, type Row } from '../pos.ts'
import { codeOfSale } from '../sale/code.ts'
import { giveUp, unsettled } from './command.ts'
import type { Said } from './frame.ts'
import { amountOf, drop, isForOpenSale, keep, type OpenCharge } from './ledger.ts'
import { invoiceOf } from './replies.ts'

/** What staff are told of money, and the two ways out: go on with it, or let it be. */
type Notice = readonly [text: Html, goOn: Html, letBe: Html]

const recordAgain = () => both('再試記錄', 'Record again')
const settled = () => both('已另行處理', 'Settled otherwise')

/**
 * The states are tried in order: `asked` has no answer yet, `approved` lacks the service's record,
 * and what is left at the end is money that belongs to no open sale.
 */
function aboutSale(charge: OpenCharge, money: string): Notice {
  const { state, said, counted } = charge
  const invoice = said?.INVOICENO ? ` #${said.INVOICENO}` : ''
  if (state === 'asked') {
    return [
      both(
        `終端機沒有回應。請查看終端機有否扣款 ${money}，切勿重複收款。`,
        `The terminal did not answer. Please look there whether it took ${money} before you charge again.`,
      ),
      both('已扣款，計入付款', 'It did: count it'),
      both('沒有扣款', 'It did not'),
    ]
  }
  // Money that is already counted, or was meant for the open sale, must not be taken twice. For a
  // counted charge the second button ends the matter; otherwise `forget_charge` moves it to
  // `recorded` without the service's record.
  if (state === 'approved' && (counted || isForOpenSale(charge))) {
    return [
      both(
        `終端機已收款 ${money}${invoice}，請勿再收。服務未有記錄。`,
        `The terminal took ${money}${invoice}: do not charge again. The service has not recorded it.`,
      ),
      recordAgain(),
      counted ? settled() : both('不再記錄，計入付款', 'Count it as paid'),
    ]
  }
  // Whoever is served now has paid nothing yet.
  if (state === 'approved') {
    return [
      both(
        `終端機已收款 ${money}${invoice}，但不屬於現時的單。服務未有記錄。`,
        `The terminal took ${money}${invoice}, but not for the sale that is open. The service has not recorded it.`,
      ),
      recordAgain(),
      both('不再記錄', 'Do not record it'),
    ]
  }
  return [
    both(
      `終端機已收款 ${money}${invoice}，但不屬於現時的單。請退款給顧客，或計入現時的單。`,
      `The terminal took ${money}${invoice}, but not for the sale that is open. Refund the customer, or count it for this sale.`,
    ),
    both('計入現時的單', 'Count it for this sale'),
    settled(),
  ]
}

function aboutTopUp({ state, ...charge }: OpenCharge & { purpose: 'top_up' }, money: string): Notice {
  const member = charge.topUp.fields.qrcode!
  const credit = `$${Number(charge.topUp.credit).toFixed(2)}`
  if (state === 'asked') {
    return [
      both(
        `終端機沒有回應。請查看終端機有否扣款 ${money}（會員 ${member}）。`,
        `The terminal did not answer. Please look there whether it took ${money} (member ${member}).`,
      ),
      both('已扣款，充值', 'It did: top up'),
      both('沒有扣款', 'It did not'),
    ]
  }
  // The credit may have arrived although nothing confirmed it, so trying again blindly could
  // credit the member twice.
  if (state === 'crediting') {
    return [
      both(
        `未能確定會員 ${member} 是否已獲得 ${credit} 購物金。請先查看會員的購物金餘額。`,
        `Member ${member} may or may not have got the ${credit} of credit. Please look at the member’s credit first.`,
      ),
      both('未獲得，再試充值', 'Not there: try again'),
      both('已獲得', 'It is there'),
    ]
  }
  return [
    both(
      `已收款 ${money}，但會員 ${member} 未獲得 ${credit} 購物金。`,
      `${money} was paid, but member ${member} did not get the ${credit} of credit.`,
    ),
    both('再試充值', 'Try again'),
    settled(),
  ]
}

/** Money on its way back to a customer, or onto a card. */
function aboutReturn(charge: OpenCharge, money: string): Notice {
  // A void is named by the invoice number at the end of its payment's code, such as #000123. The
  // other purposes that come here put money onto a card or wallet and are told by amount alone.
  const voids = charge.purpose === 'void'
  const invoice = voids ? `#${invoiceOf(charge.payment)}` : ''
  if (charge.state === 'asked') {
    return [
      voids
        ? both(
            `終端機沒有回應。請查看付款 ${invoice}（${money}）是否已撤銷。`,
            `The terminal did not answer. Please look there whether payment ${invoice} (${money}) was voided.`,
          )
        : both(
            `終端機沒有回應。請查看卡或錢包有否加值 ${money}。`,
            `The terminal did not answer. Please look whether ${money} was put onto the card or wallet.`,
          ),
      both('已完成', 'It was'),
      both('沒有', 'It was not'),
    ]
  }
  return [
    voids
      ? both(
          `付款 ${invoice}（${money}）已撤銷，但服務未有記錄。`,
          `Payment ${invoice} (${money}) is voided, but the service has not recorded it.`,
        )
      : both(
          `已加值 ${money}，但服務未有記錄。`,
          `${money} was put onto the card or wallet, but the service has not recorded it.`,
        ),
    recordAgain(),
    settled(),
  ]
}

/**
 * Amounts get two decimals, so 12.5 reads $12.50. Whatever is neither a sale nor a top-up falls to
 * `aboutReturn`.
 */
function noticeOf(charge: OpenCharge): Notice {
  const money = `$${Number(amountOf(charge)).toFixed(2)}`
  if (charge.purpose === 'sale') return aboutSale(charge, money)
  return charge.purpose === 'top_up' ? aboutTopUp(charge, money) : aboutReturn(charge, money)
}

/** Money that was taken stays in sight until it is where it belongs, or staff have settled it themselves. */
export function show_open_charges(): void {
  const open = unsettled()
  const [first] = open
  show('#open_charge', !!first)
  // With one open charge the counter is empty; with three it reads “× 3”, though only the first is
  // described.
  setText('#open_charge_count', open.length > 1 ? `× ${open.length}` : '')
  if (!first) return
  const [text, goOn, letBe] = noticeOf(first)
  put(el('open_charge_text'), html`${text}${first.reason && reasonFromService(`\n${first.reason}`)}`)
  put(el('complete_charge'), goOn)
  put(el('forget_charge'), letBe)
}

/** What stands on the terminal's slip, as far as a sale needs it. */
function readSlip(charge: OpenCharge): Said | undefined {
  const question = t('請輸入終端機單據上的發票號碼', 'Please type the invoice number from the terminal’s slip')
  const INVOICENO = dialog.prompt('', question)?.trim()
  if (!INVOICENO) return undefined
  // A hyphen must not get in, since `invoiceOf` cuts a payment's code at its last one: 12-34 would
  // come back as 34.
  if (!/^\w+$/.test(INVOICENO)) {
    dialog.alert(t('發票號碼只有數字和字母', 'An invoice number has digits and letters alone'))
    return undefined
  }
  // The charge's id serves as a time in milliseconds. The Swedish format puts the year first, so
  // 23 December 2026 at 12:00:05 becomes 20261223 and 120005, in the device's own time zone.
  const [TXNDATE, TXNTIME] = new Date(Number(charge.id)).toLocaleString('sv').replace(/[-:]/g, '').split(' ')
  return { TXNDATE: TXNDATE!, TXNTIME: TXNTIME!, INVOICENO, TOTALAMT: charge.amount }
}

/** The terminal didn't answer, and staff have seen that it did its work. */
async function confirmed(charge: OpenCharge): Promise<void> {
  // Asked before anything changes: if staff cancel or mistype the number, the charge stays
  // `asked`.
  const said = charge.purpose === 'sale' ? readSlip(charge) : undefined
  if (charge.purpose === 'sale' && !said) return
  giveUp(charge, true)
  // Goes straight to `recorded`, skipping `approved`. Only a sale gets what was typed from the
  // slip; other purposes keep the `said` they had.
  await pos.settle_charge(keep({ ...charge, state: 'recorded', ...(said && { said }) }))
}

/** Goes on with money that stopped half-way. */
export const complete_charge = (): Promise<void> =>
  alone(async () => {
    const [charge] = unsettled()
    if (!charge) return
    if (charge.state === 'asked') await confirmed(charge)
    else if (charge.purpose === 'sale' && charge.state === 'recorded') {
      // Replaces the code of the sale that the money was taken for with that of the open one, as
      // “Count it for this sale” promises.
      await pos.settle_charge(keep({ ...charge, sale: codeOfSale() }))
    } else await pos.settle_charge(charge)
  })

/** Staff have seen to it themselves. */
export const forget_charge = (): Promise<void> =>
  alone(async () => {
    const [charge] = unsettled()
    if (!charge) return
    // This needs no confirmation, because the charge is kept and only moves on to `recorded`. The
    // old reason is cleared, or it would still show under the new text.
    if (charge.purpose === 'sale' && charge.state === 'approved' && !charge.counted) {
      await pos.settle_charge(keep({ ...charge, state: 'recorded', reason: undefined }))
      return
    }
    if (!sure('這項紀錄不會再顯示。是否繼續？', 'This will not be shown again. Go on?')) return
    // A charge without an answer is let go through `giveUp`; any other state is dropped by its id.
    if (charge.state === 'asked') giveUp(charge)
    else drop(charge.id)
    pos.show_open_charges()
    // An order may have waited for this.
    pos.show_payment()
  })

export const openChargesRows: Row[] = [
  ['click', '#complete_charge', op.complete_charge],
  ['click', '#forget_charge', op.forget_charge],
]
