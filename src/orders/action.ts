import { alone } from '../lib/one-at-a-time.ts'
import { modal } from '../lib/page/modal.ts'
import { waiting } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

/** Who acts, in the names of most commands. */
export const actor = () => ({ staff_email: store.get('my_email'), sale_shop: store.get('shop_id') })

/** Has something done to the order on the screen, says how that went, and shows the order as it is then. */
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
      // What became of the order stands below the dialog that it was done in.
      for (const { id } of modal.stack()) modal.close(id)
      explain(reply)
    }
    // What is refused may have been done on another till.
    if (!reply.over) pos.redraw_order(fields.order_id)
  })
