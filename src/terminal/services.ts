import { moveMoney } from '../charges/settle.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { ask, type Options } from './command.ts'
import { amountFault, closeTerminal, conclude, openTerminal } from './dialog.ts'
import type { Said } from './frame.ts'
import { has } from './replies.ts'
import { balanceRequest, reloadRequest, summaryRequest } from './requests.ts'
import { balanceLines, paymentLines } from './results.ts'
import { summaryLines } from './summary.ts'
import { tell } from './tell.ts'

/** Has the terminal do something that moves no money. Gives its answer, unless it refuses or isn't heard in time. */
export async function inquire(
  button: string,
  request: string[],
  options: Options & { cover: string },
): Promise<Said | undefined> {
  openTerminal('result', button)
  tell(options.cover)
  const answer = await ask(request, options)
  return conclude(answer) ? answer.said : undefined
}

const on_macaupass_balance_click = (): Promise<void> =>
  alone(async () => {
    const cover = t('請拍卡查詢澳門通餘額... ', 'Please tap the card to see its balance ... ')
    const said = await inquire('.macaupass_balance_btn', balanceRequest, { cover })
    if (said && has(said, 'BALANCE1')) tell(balanceLines(said), 'good')
  })

const on_macaupass_getsum_click = (): Promise<void> =>
  alone(async () => {
    const cover = t('正在匯總... ', 'Adding up ... ')
    const said = await inquire('.macaupass_getsum_btn', summaryRequest, { cover, patience: 30 })
    if (said) tell(summaryLines(said))
  })

interface Reload {
  kind: 'macaupass' | 'mpay'
  payment?: string
}

/**
 * What the dialog loads onto a card or wallet: either the customer pays cash for it, or it refunds a payment of the open sale.
 */
let reload: Reload = { kind: 'macaupass' }

/**
 * The amount after a step of 50, and whether “+” and “-” stay in sight. From 1000 on, each “+” hides itself until staff tap
 * “-”.
 */
export function stepReload(typed: string, by: 50 | -50): { amount: string; up: boolean; down: boolean } {
  const next = (Number(typed) || 0) + by
  const [up, down] = by > 0 ? [next < 1000, next > 50] : [next < 3000, next > 50]
  return { amount: next >= 50 && next <= (by > 0 ? 3000 : next) ? String(next) : typed, up, down }
}

function step(by: 50 | -50): void {
  const { amount, up, down } = stepReload(el('macaupass_ecr_reload_amount').value, by)
  el('macaupass_ecr_reload_amount').value = amount
  show('.reload_amount_up', up)
  show('.reload_amount_down', down)
}

function offer(next: Reload, amount = '50'): void {
  reload = next
  const refunds = !!next.payment
  openTerminal(
    refunds ? 'refund' : 'reload',
    next.kind === 'mpay' ? '.macaupass_reload_mpay_btn' : '.macaupass_reload_btn',
  )
  setText('#macaupass_ecr_reload_type', refunds ? t('退款充值', 'Refund and recharge') : t('現金充值', 'Cash recharge'))
  el('macaupass_ecr_reload_amount').value = amount
  // A refund is always the whole payment.
  el('macaupass_ecr_reload_amount').disabled = refunds
  show('.reload_amount_up', !refunds)
  show('.reload_amount_down', !refunds && Number(amount) > 50)
  tell(
    refunds
      ? next.kind === 'mpay'
        ? t('按下「確認充值」，然後請顧客出示付款碼', 'Press “Confirm recharge”, then ask for the payment code')
        : t('按下「確認充值」，然後請顧客拍卡', 'Press “Confirm recharge”, then ask the customer to tap the card')
      : t('請輸入充值金額後，按下「確認充值」', 'Enter the amount, then press “Confirm recharge”'),
  )
}

/** Opens the dialog to refund a card payment onto the card. Until that is done, the payment counts for the sale. */
export const offerCardRefund = (payment: string, amount: string): void => offer({ kind: 'macaupass', payment }, amount)

/** When the dialog closes, its refund is forgotten: the next customer pays for a reload in cash. */
function forgetOffer(): void {
  reload = { kind: 'macaupass' }
  el('macaupass_ecr_reload_amount').value = '50'
}

const on_macaupass_ecr_reload_click = (): Promise<void> =>
  alone(async () => {
    const amount = el('macaupass_ecr_reload_amount').value.trim()
    const fault = amountFault(amount, t('請輸入充值金額', 'Please enter the amount'))
    if (fault) return dialog.alert(fault)
    const { kind, payment } = reload
    const cover =
      kind === 'mpay'
        ? t('請出示「付款二維碼/條碼」充值... MOP ', 'Please show the payment code to recharge ... MOP ') + amount
        : `${t('請拍卡充值... ', 'Please tap the card to recharge ... ')}MOP ${amount}`
    tell(cover)
    const purpose = payment ? ({ purpose: 'refund', payment } as const) : ({ purpose: 'reload' } as const)
    const money = { kind: kind === 'mpay' ? 'mpay_reload' : 'macaupass_reload', amount } as const
    const answer = await moveMoney({ ...money, ...purpose }, reloadRequest(kind, amount), cover)
    pos.show_payment()
    if (!conclude(answer)) return
    offer({ kind })
    tell(paymentLines(answer.said, true), 'good')
    if (payment) closeTerminal()
  })

export const servicesRows: Row[] = [
  ['click', '.macaupass_balance_btn', on_macaupass_balance_click],
  ['click', '.macaupass_getsum_btn', on_macaupass_getsum_click],
  ['click', '.macaupass_reload_btn', () => offer({ kind: 'macaupass' })],
  // Once staff confirm, the customer's wallet gets the money: either new cash, or the card payment that is refunded.
  [
    'click',
    '.macaupass_reload_mpay_btn',
    () => offer({ ...reload, kind: 'mpay' }, el('macaupass_ecr_reload_amount').value),
  ],
  ['closed', '#macaupass_ecr_payModal', forgetOffer],
  ['click', '.reload_amount_up', () => step(50)],
  ['click', '.reload_amount_down', () => step(-50)],
  ['click', '#macaupass_ecr_reload', on_macaupass_ecr_reload_click],
]
