import { dialog } from '../lib/dialog.ts'
import { reasonFromService } from '../lib/foreign.ts'
import { alone, waiting } from '../lib/moving-money.ts'
import { type Fields, type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { pos } from '../pos.ts'

/** Who acts, in the names of most commands. */
export const actor = () => ({ staff_email: store.get('my_email'), sale_shop: store.get('shop_id') })

/** Says why something wasn't done. Whose login has ended is told so anyway. */
export function tellFailure({ ok, status, lost, message, msg }: Reply): void {
  if (lost) {
    dialog.alert(
      t(
        '服務沒有回應，這項操作可能已經完成。請先查看訂單現在的狀態和支付資料，再決定是否重試。',
        'No answer came, so this may have been done all the same. Look at the order’s status and payment as they are now before you try again.',
      ),
    )
  } else if (!ok && status) {
    const reason = message || msg
    dialog.alert(reason ? reasonFromService(reason) : t('服務拒絕了這項操作', 'The service refused this'), 'error')
  }
}

/** The same for what was only asked: that no answer came was told already. */
export const tellRefusal = (reply: Reply): void => tellFailure({ ...reply, lost: undefined })

/** Has something done to the order on the screen, says how that went, and shows the order as it is then. */
export const act = (todo: string, fields: Fields & { order_id: string }, done: () => void): Promise<void> =>
  alone(async () => {
    const reply = await service.post(todo, fields, waiting())
    if (reply.ok) done()
    tellFailure(reply)
    if (reply.ok || reply.lost) pos.redraw_order(fields.order_id)
  })
