import { runBatch } from '../lib/batch.ts'
import { dialog } from '../lib/dialog.ts'
import { modal } from '../lib/modal.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { sure } from '../lib/sure.ts'
import { t } from '../lib/texts.ts'
import type { Row } from '../pos.ts'
import { chosen, resultOf, tell, type Words } from './account.ts'
import { refreshList } from './load.ts'
import { type LockerOrder, numberOf } from './order.ts'
import { settle } from './show-board.ts'

/** What can be done with many orders at once: its command, what staff confirm, and what it is called afterwards. */
const changes: Record<
  'pickup' | 'sendtobox' | 'takeoktab' | 'returnback',
  { todo: string; question: Words; done: Words }
> = {
  pickup: {
    todo: 'tolvane_chk',
    question: ['您確認以下訂單物品內容沒有問題嗎？', 'Are the contents of these orders all right?'],
    done: ['已收件', 'Taken in'],
  },
  sendtobox: {
    todo: 'tolvane_post',
    question: ['您確認以下訂單已正確地進行投櫃？', 'Were these orders put into their lockers?'],
    done: ['已投櫃', 'Put in'],
  },
  takeoktab: {
    todo: 'tolvane_post_ok',
    question: ['您確認以下訂單已被領取？', 'Were these orders picked up?'],
    done: ['已領取', 'Picked up'],
  },
  returnback: {
    todo: 'tolvane_post_back',
    question: ['您確認以下訂單已退回？', 'Were these orders returned?'],
    done: ['已退回', 'Returned'],
  },
}

/** An order that isn't settled needs a supervisor's code. It serves for the rest of the batch, unless it counts only once. */
function authorisation(): (order: LockerOrder) => Promise<Reply> {
  let vcode = ''
  const send = ({ order_id }: LockerOrder) =>
    service.post(
      'order_order_status_pos',
      { order_id, value: 'A', my_id: store.get('my_id'), staff_email: store.get('my_email'), vcode },
      { quiet: true },
    )
  return async (order) => {
    const refused = vcode ? await send(order) : undefined
    if (refused?.ok || refused?.status === 0) return refused
    const question = [t('請輸入授權驗證碼', 'Please enter the authorisation code'), numberOf(order), refused?.message]
    vcode = dialog.prompt('', question.filter(Boolean).join('\n')) ?? ''
    if (!vcode) return refused ?? { status: -1, message: t('沒有輸入授權驗證碼', 'No authorisation code was entered') }
    const reply = await send(order)
    if (!reply.ok) vcode = ''
    return reply
  }
}

/** Changes the ticked orders one after the other, and says what became of them. */
async function changeChosen(name: keyof typeof changes): Promise<void> {
  const { todo, question, done } = changes[name]
  const orders = chosen()
  if (!orders.length) return modal.close('comfirm')
  const count = [`\n(${orders.length} 張)`, `\n(${orders.length})`] as const
  if (!sure(question[0] + count[0], question[1] + count[1])) return
  const authorise = authorisation()
  const account = await runBatch(
    orders,
    (at, of) => t(`正在更改狀態中...(${at}/${of})`, `Changing the orders... (${at}/${of})`),
    async (order) => {
      const reply = await service.post(todo, { order_id: order.order_id }, { quiet: true })
      return resultOf(reply.status === 500 && name === 'pickup' ? await authorise(order) : reply)
    },
  )
  if (!account) return
  modal.close('comfirm')
  settle(account.done, name !== 'pickup')
  // Where an order goes that was taken in, and what became of one without an answer, only the service knows.
  if (name === 'pickup' || account.left.length || account.failed.length) await refreshList()
  tell(account, done)
}

export const on_pickup_click = (): Promise<void> => changeChosen('pickup')
export const on_sendtobox_click = (): Promise<void> => changeChosen('sendtobox')
export const on_takeoktab_click = (): Promise<void> => changeChosen('takeoktab')
export const on_returnback_click = (): Promise<void> => changeChosen('returnback')

export const changesRows: Row[] = [
  ['click', '#pickup', on_pickup_click],
  ['click', '#sendtobox', on_sendtobox_click],
  ['click', '#takeoktab', on_takeoktab_click],
  ['click', '#returnback', on_returnback_click],
]
