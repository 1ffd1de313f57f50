import { present } from '../lib/lists.ts'
import { type Html, html } from '../lib/page/html.ts'
import { both, type Words } from '../lib/page/texts.ts'

/** The names of a status, and the colour of its label, by letter. */
type Letters = Record<string, readonly [zh: string, en: string, colour: string]>

export const orderStatus: Letters = {
  A: ['處理中', 'Processing', 'grey'],
  B: ['已確認', 'Confirmed', 'blue'],
  C: ['已取消', 'Cancelled', 'red'],
  D: ['已完成', 'Completed', 'green'],
  X: ['已關閉', 'Closed', 'black'],
}

/** The status that staff choose for “Completed”. The order then has the status D. */
export const toComplete = 'E'

/** The statuses that can't be changed. Up to the fifth generation, a cancelled order can still be changed. */
export const lasting = { statuses: ['C', 'X'] }

export const paymentStatus: Letters = {
  A: ['未付款', 'Unpaid', 'grey'],
  B: ['付款待確認', 'Payment to be confirmed', 'grey'],
  C: ['已付款', 'Paid', 'green'],
  D: ['已退款', 'Refunded', 'red'],
  E: ['待退款', 'Refund pending', 'red'],
  P: ['部分付款', 'Paid in part', 'teal'],
  Z: ['', '', 'teal'],
  X: ['', '', 'pink'],
}

export const shipStatus: Letters = {
  A: ['備貨中', 'Preparing', 'grey'],
  B: ['已發貨', 'Shipped', 'blue'],
  C: ['已到達', 'Arrived', 'blue'],
  D: ['已取貨', 'Picked up', 'green'],
  E: ['已退貨', 'Returned', 'red'],
  F: ['準備發送', 'Ready to send', 'blue'],
  G: ['已投櫃', 'In the locker', 'green'],
  H: ['可取貨', 'Ready for pick-up', 'purple'],
}

const unknown = ['', '', 'grey'] as const

export const nameOf = (letters: Letters, letter: string): Words => {
  const [zh, en] = letters[letter] ?? unknown
  return [zh, en]
}

/** The label of a status. The service may send its own text. If that is the usual Chinese one, it is translated. */
export function statusLabel(letters: Letters, letter: string, own?: string): Html {
  const [zh, en, colour] = letters[letter] ?? unknown
  const text = present(own) && own !== zh ? own : both(zh, en)
  return html`<span class="label status ${colour}">${text}</span>`
}
