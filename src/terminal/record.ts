import { waiting } from '../lib/moving-money.ts'
import { el } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import type { Said } from './frame.ts'
import type { Charge } from './ledger.ts'

/** What the terminal said, and who stood at it. */
const fields = (said: Said) => ({
  return_data: JSON.stringify(said),
  my_id: store.get('my_id'),
  shop_id: store.get('shop_id'),
  drawer_id: el('drawer_id').value,
  staff_email: store.get('my_email'),
})

/** Prints the slips of what was recorded. */
async function printed(reply: Reply, second: boolean): Promise<Reply> {
  if (reply.ok) pos.print_mpecr_receipts(reply, second)
  return reply
}

/** Tells the service of a payment, or of one that was voided. */
export const show_payment_result = async (said: Said, cmd_paytype: Charge['kind']): Promise<Reply> =>
  printed(await service.post('use_macaupass_ecr', { ...fields(said), cmd_paytype }, waiting()), true)

/** Tells the service of money put onto a card or into a wallet: paid in cash, or given back. */
export const show_reload_result = async (
  said: Said,
  cmd_paytype: Charge['kind'],
  macaupass_ecr_reload_type: '1' | '0',
): Promise<Reply> =>
  printed(
    await service.post('use_macaupass_ecr', { ...fields(said), cmd_paytype, macaupass_ecr_reload_type }, waiting()),
    true,
  )

/** Tells the service that the terminal was settled. */
export const show_gettotal_result = async (said: Said): Promise<Reply> =>
  printed(await service.post('use_macaupass_ecr_gettotal', fields(said), waiting()), false)
