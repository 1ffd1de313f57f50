import { planText } from '../../devices/receipts.ts'
import { explain } from '../../lib/service/explain.ts'
import { service } from '../../lib/service/service.ts'
import { pos, type Row } from '../../pos.ts'
import { shownOrder } from './shown-order.ts'

interface Receipt {
  print_mpos: string
  print_xprinter: string
  print_other: string
}

/** Prints the receipt of a past order, even in eco mode. Callers check that if staff haven't asked for the receipt. */
export async function reprint(order_id: string): Promise<void> {
  const reply = await service.post<Receipt>('reprint_receipt', { order_id, subdomain: 'pos' }, { busy: true })
  if (!reply.ok) return explain(reply)
  const { print_mpos, print_xprinter, print_other } = reply
  const plan = planText((road, { choice }) => {
    if (road === 'network' || road === 'star') return print_mpos
    return road === 'usb' && choice === '2' ? print_other : print_xprinter
  })
  pos.print_out(plan)
}

async function on_reprint_click(): Promise<void> {
  const order = shownOrder()
  if (order) await reprint(order.id)
}

export const reprintRows: Row[] = [['click', '#reprint', on_reprint_click]]
