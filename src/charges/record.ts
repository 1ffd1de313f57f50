import { el } from '../lib/page/page.ts'
import { waiting } from '../lib/service/change.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import type { Said } from '../terminal/frame.ts'
import type { Charge } from './ledger.ts'

/** What the terminal said, and who stood at it. */
const fields = (said: Said) => ({
  return_data: JSON.stringify(said),
  my_id: store.get('my_id'),
  shop_id: store.get('shop_id'),
  drawer_id: el('drawer_id').value,
  staff_email: store.get('my_email'),
})

/** Tells the service, and prints the slips that it composes. Of money that moved there is one for the shop too. */
async function record(todo: string, said: Said, more: Fields = {}, second = true): Promise<Reply> {
  const reply = await service.post(todo, { ...fields(said), ...more }, waiting())
  if (reply.ok) pos.print_mpecr_receipts(reply, second)
  return reply
}

/** A payment, or one that was voided. */
export const show_payment_result = (said: Said, cmd_paytype: Charge['kind']): Promise<Reply> =>
  record('use_macaupass_ecr', said, { cmd_paytype })

/** Money put onto a card or into a wallet: paid in cash, or given back. */
export const show_reload_result = (
  said: Said,
  cmd_paytype: Charge['kind'],
  macaupass_ecr_reload_type: '1' | '0',
): Promise<Reply> => record('use_macaupass_ecr', said, { cmd_paytype, macaupass_ecr_reload_type })

/** The terminal was settled. */
export const show_gettotal_result = (said: Said): Promise<Reply> =>
  record('use_macaupass_ecr_gettotal', said, {}, false)
