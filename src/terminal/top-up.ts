/*
 * Takes a payment by card or code for stored credit. The same instruction goes to the message
 * places and, as the cover, to `moveMoney`, whose answer is returned after its reason has replaced
 * the instruction.
 */
import { moveMoney } from '../charges/settle.ts'
import type { TopUp } from '../credit/top-up.ts'
import { t } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import type { Answer } from './command.ts'
import { saleRequest, type TerminalKind } from './requests.ts'
import { tell } from './tell.ts'

/**
 * Functions, so that `t` runs for each instruction and not once when the module loads.
 */
const instructions: Record<TerminalKind, () => string> = {
  macaupass: () => t('請拍卡扣款...MOP ', 'Please tap the card ... MOP '),
  simplepay: () => t('請出示「付款二維碼/條碼」扣款...MOP ', 'Please show the payment code ... MOP '),
}

/**
 * The amount goes last: '50' gives `Please tap the card ... MOP 50`.
 */
export const instruction = (kind: TerminalKind, amount: string): string => instructions[kind]() + amount

/** Takes the money for a member's stored credit on the terminal. Then `settle_charge` adds the credit. */
export async function voucher_payment(topUp: TopUp, kind: TerminalKind): Promise<Answer> {
  // Only other scripts on the page read these.
  store.set('macaupass_cmd_voucher', '1')
  store.set('macaupass_cmd_voucher_type', topUp.todo === 'add_voucher_user_tel' ? 'tel' : 'qrcode')
  const cover = instruction(kind, topUp.price)
  tell(cover)
  const charge = { kind, amount: topUp.price, purpose: 'top_up', topUp } as const
  const answer = await moveMoney(charge, saleRequest(kind, topUp.price, false), cover)
  store.set('macaupass_cmd_voucher', '0')
  tell(answer.reason)
  return answer
}
