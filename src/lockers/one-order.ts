import { isOn } from '../lib/lists.ts'
import { sure } from '../lib/page/sure.ts'
import { change } from '../lib/service/change.ts'
import type { Reply } from '../lib/service/service.ts'
import type { Row } from '../pos.ts'
import { board } from './board.ts'
import { refreshList } from './load.ts'
import type { LockerOrder } from './order.ts'
import { changeBoard, untickDone } from './show-board.ts'

/** Changes one order. If the answer is lost, the list is loaded again: a second tap could undo the change. */
async function changeOne(todo: string, order_id: string): Promise<Reply<{ newtimeout: number }> | undefined> {
  const reply: Reply<{ newtimeout: number }> = await change(todo, { order_id })
  if (reply.lost) await refreshList()
  return reply.ok ? reply : undefined
}

async function cancelBooking(order_id: string): Promise<void> {
  if (!(await sure('您確認要取消預約嗎？', 'Cancel this booking?'))) return
  if (await changeOne('cancelbook', order_id)) untickDone([{ order_id }], true)
}

async function changeMark(order_id: string): Promise<void> {
  const reply = await changeOne('over48', order_id)
  if (!reply) return
  const changed = (order: LockerOrder) =>
    order.order_id === order_id ? { ...order, tolvane_timeout: isOn(reply.newtimeout) ? 1 : 0 } : order
  changeBoard({ orders: board.orders.map(changed) })
}

/** Read the order's id before anything is awaited: a list loaded meanwhile may give the button to another order. */
export const oneOrderRows: Row[] = [
  ['click', '.cancelbook', ({ dataset }) => cancelBooking(dataset.id!)],
  ['click', '.over48', ({ dataset }) => changeMark(dataset.id!)],
]
