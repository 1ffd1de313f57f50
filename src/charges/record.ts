import { printSale } from '../devices/print.ts'
import { el } from '../lib/page/page.ts'
import { waiting } from '../lib/service/change.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import type { Said } from '../terminal/frame.ts'
import type { Charge } from './ledger.ts'

/** Sends the terminal's answer to the service, and prints the slips. With `second`, the shop gets a slip, too. */
async function record(todo: string, said: Said, more: Fields = {}, second = true): Promise<Reply> {
  const fields = {
    return_data: JSON.stringify(said),
    my_id: store.get('my_id'),
    shop_id: store.get('shop_id'),
    drawer_id: el('drawer_id').value,
    staff_email: store.get('my_email'),
    ...more,
  }
  const reply = await service.post(todo, fields, waiting())
  const print = () => pos.print_mpecr_receipts(reply, second)
  // A settlement has no second slip, and belongs to no customer's receipts.
  if (reply.ok && second) printSale(print)
  else if (reply.ok) print()
  return reply
}

/** Has the service record a payment or a void. */
export const show_payment_result = (said: Said, cmd_paytype: Charge['kind']): Promise<Reply> =>
  record('use_macaupass_ecr', said, { cmd_paytype })

/** Records a reload of a card or a wallet: paid in cash (1), or as a refund (0). */
export const show_reload_result = (
  said: Said,
  cmd_paytype: Charge['kind'],
  macaupass_ecr_reload_type: '1' | '0',
): Promise<Reply> => record('use_macaupass_ecr', said, { cmd_paytype, macaupass_ecr_reload_type })

/** Records the terminal's totals after a settlement. */
export const show_gettotal_result = (said: Said): Promise<Reply> =>
  record('use_macaupass_ecr_gettotal', said, {}, false)
