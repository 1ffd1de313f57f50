import { modal } from '../lib/page/modal.ts'
import { warn } from '../lib/page/sure.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { runBatch, tellAccount } from '../lib/service/batch.ts'
import { pleaseWait } from '../lib/service/change.ts'
import { service } from '../lib/service/service.ts'
import { allow, type Supervisor } from '../orders/supervisor.ts'
import type { Row } from '../pos.ts'
import { board } from './board.ts'
import { chosen, sureOfChosen } from './choose.ts'
import { refreshList } from './load.ts'
import { type LockerOrder, numberOf } from './order.ts'
import { untickDone } from './show-board.ts'

/** The buttons for several orders: the command, the question before, and the word for the result. */
const changes: Record<string, { todo: string; question: Words; done: Words }> = {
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

/**
 * Checks that the orders are still in the list, which may be an hour old. An order that a colleague has already marked as
 * returned would be returned twice, and vanish from all lists.
 */
async function areStillListed(orders: readonly LockerOrder[]): Promise<boolean> {
  if (!(await refreshList({ busy: pleaseWait() }))) return false
  const gone = orders.filter(({ order_id }) => !board.orders.some((order) => order.order_id === order_id))
  if (!gone.length) return true
  const numbers = gone.map(numberOf).join('\n')
  warn(
    `以下訂單剛在其他地方更改，已不在此列表。請再查看仍然選取的訂單。\n${numbers}`,
    `These orders were changed elsewhere and are no longer in this list. Please check those that are still ticked.\n${numbers}`,
  )
  return false
}

/** Changes the ticked orders one after the other, and shows the results. */
async function changeChosen(button: string): Promise<void> {
  const { todo, question, done } = changes[button]!
  const orders = chosen()
  if (!orders.length) return modal.close('comfirm')
  if (!(await sureOfChosen(orders, question))) return
  // Close the dialog, or it would still show the orders that are taken in now.
  modal.close('comfirm')
  if (!(await areStillListed(orders))) return
  const supervisor: Supervisor = { allowed: new Set() }
  const account = await runBatch(
    orders,
    (at, of) => t(`正在更改狀態中...(${at}/${of})`, `Changing the orders... (${at}/${of})`),
    async (order) => {
      const { order_id } = order
      const reply = await service.post(todo, { order_id }, { quiet: true })
      // An unpaid order needs a supervisor's code.
      const needsCode = reply.status === 500 && button === 'pickup'
      return needsCode ? allow(order_id, 'A', numberOf(order), supervisor) : reply
    },
  )
  if (!account) return
  untickDone(account.done, true)
  // Load the list again: only the service knows where these orders are now.
  if (button === 'pickup' || account.left.length || account.failed.length) await refreshList()
  tellAccount(account, numberOf, done)
}

export const changesRows: Row[] = [
  ['click', '#pickup, #sendtobox, #takeoktab, #returnback', ({ id }) => changeChosen(id)],
]
