import { alone } from '../lib/one-at-a-time.ts'
import { modal } from '../lib/page/modal.ts'
import { waiting } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

/** The fields that name the staff member and the shop in commands that change an order's status or payment. */
export const actor = () => ({ staff_email: store.get('my_email'), sale_shop: store.get('shop_id') })

/** Sends an action for the order on the screen, tells staff the result, and shows the order again. */
export const act = (
  todo: string,
  fields: Fields & { order_id: string },
  done: () => void,
  refused: (reply: Reply) => void = explain,
): Promise<void> =>
  alone(async () => {
    const reply = await service.post(todo, fields, waiting())
    if (reply.ok) done()
    if (reply.refused) refused(reply)
    if (reply.lost) {
      modal.closeAll('unanswered')
      explain(reply)
    }
    // Also after a refusal: another till may have changed the order.
    if (!reply.over) pos.redraw_order(fields.order_id)
  })
