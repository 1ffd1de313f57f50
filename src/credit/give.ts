import type { VoucherCaller } from '../devices/receipts.ts'
import { modal } from '../lib/modal.ts'
import { el } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { sure } from '../lib/sure.ts'
import { t } from '../lib/texts.ts'
import { op, pos, type Row } from '../pos.ts'
import type { TerminalAnswer, TerminalKind } from '../terminal/terminal.ts'
import { type Credited, complain, tell } from './dialogs.ts'
import { drop, firstOpen, keep, type OpenTopUp, openTopUp, type TopUp } from './open-top-ups.ts'
import { forgetChoice } from './packages.ts'
import { alone, authorised, waiting, why } from './requests.ts'

const id = 'voucher_buy_Modal'

/** The commands that give credit, and how their receipts are printed. */
const receipts: Record<TopUp['todo'], VoucherCaller> = {
  checkout_voucher_v2: 'package',
  search_voucher_tel: 'package',
  add_voucher_user_qrcode: 'top_up_qrcode',
  add_voucher_user_tel: 'top_up_tel',
}

/** Top-ups that were given since the page was opened. */
const given = new Set<string>()

/** Has the service give the credit. What was open before stays open until it does. */
export async function give(topUp: TopUp, voucher_otp: string): Promise<Reply<Credited>> {
  const before = openTopUp(topUp.id)
  keep({ ...topUp, state: 'crediting' })
  const sender = { my_id: store.get('my_id'), staffmail: store.get('my_email') }
  const code = topUp.todo === 'search_voucher_tel' && { voucher_otp }
  const reply = await service.post<Credited>(topUp.todo, { ...topUp.fields, ...sender, ...code }, waiting())
  if (reply.ok) given.add(topUp.id)
  if (reply.lost) return reply
  if (before && !reply.ok) keep({ ...before, reason: why(reply) })
  else drop(topUp.id)
  return reply
}

/** Says how a top-up ended. One that is still open leaves the dialog: nobody may take it for unpaid and charge it again. */
export function conclude(topUp: TopUp, reply?: Reply<Credited>): void {
  const open = openTopUp(topUp.id)
  pos.show_open_top_ups()
  if (open || reply?.ok) {
    forgetChoice()
    for (const field of ['voucher_add_qrcode', 'voucher_add_tel']) el(field).value = ''
  }
  if (open) modal.close(id)
  else if (reply?.ok) {
    tell(id, reply)
    pos.print_voucher_receipts(reply, receipts[topUp.todo])
  } else if (reply) complain(id, why(reply))
}

/** Goes on with a top-up that is paid: first the service hears of the payment, then it gives the credit. */
async function complete(topUp: OpenTopUp): Promise<void> {
  if (topUp.said) {
    const told = await pos.show_payment_result(topUp.said, topUp.kind!)
    if (!told.ok) {
      keep({ ...topUp, reason: why(told) })
      return conclude(topUp)
    }
    topUp = keep({ ...topUp, said: undefined })
  }
  conclude(topUp, await authorised(topUp.todo === 'search_voucher_tel', (code) => give(topUp, code)))
}

/** The terminal speaks after the screen has given it up. If it took the money, staff say what becomes of that. */
function hearLate(topUp: TopUp, { approved, said }: TerminalAnswer): void {
  if (approved && given.has(topUp.id)) pos.show_payment_result(said, topUp.kind!)
  else if (approved) keep({ ...topUp, state: 'paid', said, reason: t('終端機遲了確認。', 'The terminal was late.') })
  else if (openTopUp(topUp.id)?.state === 'charging') drop(topUp.id)
  pos.show_open_top_ups()
}

export const add_voucher_user_qrcode = complete
export const add_voucher_user_tel = complete

type TerminalTopUp = TopUp & { todo: 'add_voucher_user_qrcode' | 'add_voucher_user_tel'; kind: TerminalKind }

/** Has the price paid on the terminal, and then gives the credit. */
export async function charge(topUp: TerminalTopUp): Promise<void> {
  keep({ ...topUp, state: 'charging' })
  const answer = await pos.voucher_payment(topUp.price, topUp.kind, (late) => hearLate(topUp, late))
  if (!answer) return conclude(topUp)
  if (answer.approved) return pos[topUp.todo](keep({ ...topUp, state: 'paid', said: answer.said }))
  drop(topUp.id)
  complain(id, answer.reason || t('終端機沒有接受付款', 'The terminal did not accept the payment'))
}

/** Tries again to give credit that was paid for. */
export const complete_top_up = (): Promise<void> =>
  alone(async () => {
    const topUp = firstOpen()
    if (topUp) await complete(topUp.state === 'charging' ? keep({ ...topUp, state: 'paid' }) : topUp)
  })

/** Staff have seen to it themselves. */
export function forget_top_up(): void {
  const topUp = firstOpen()
  if (!topUp || !sure('這項充值不會再顯示。是否繼續？', 'This top-up will not be shown again. Go on?')) return
  drop(topUp.id)
  pos.show_open_top_ups()
}

export const giveRows: Row[] = [
  ['click', '#complete_top_up', op.complete_top_up],
  ['click', '#forget_top_up', op.forget_top_up],
]
