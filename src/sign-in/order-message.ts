import { lastOf } from '../lib/lists.ts'
import { isCovered, isWaiting } from '../lib/page/covers.ts'
import { all, setText, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { t } from '../lib/page/texts.ts'
import { session, store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'

/** The orders of the messages that staff haven't looked at yet. */
let unread: string[] = []

/** Panels where staff take money or count stock. If an order covered the stock sheet, scanned codes would get into the cart. */
const work = ['checkout', 'voucher', 'inventory_order']
const fields = 'input.form-control:not([type=date]), textarea'
const ticks = '[role=checkbox][aria-checked=true], [role=checkbox][aria-checked=mixed]'

/** Whether staff are in the middle of something that opening an order would interrupt. */
function isBusy(): boolean {
  if (isCovered() || isWaiting() || work.some(panels.isOpen)) return true
  const typed = all<HTMLInputElement>(fields).filter(({ value, defaultValue }) => value !== defaultValue)
  return [...typed, ...all(ticks)].some(({ offsetParent }) => offsetParent)
}

/** Shows the last message. If the page is reloaded before staff have looked at it, it opens the message's order. */
function showUnread(): void {
  const id = lastOf(unread)
  show('#order_message', !!id)
  setText('#order_message_text', t(`訂單 #${id} 有新消息。`, `There is a message about order #${id}.`))
  setText('#order_message_count', unread.length > 1 ? `× ${unread.length}` : '')
  if (id) store.set('click_order', id)
  else store.remove('click_order')
}

/** Gives the order that is to be opened now, if there is one, and removes its notice. */
export function takeClickedOrder(): string {
  const id = store.get('click_order')
  unread = unread.filter((other) => other !== id)
  showUnread()
  return id
}

/** On a page without orders, only the id is stored, and the next sales screen opens the order. */
function open(id: string): void {
  store.set('click_order', id)
  pos.open_clicked_order()
}

/**
 * Opens the order that a message is about, when staff have tapped the message, or when it has just come. Busy staff get a
 * notice instead.
 */
export function hearOrderMessage(id: string): void {
  if (!isBusy()) open(id)
  else {
    unread = [...unread.filter((other) => other !== id), id]
    showUnread()
  }
}

/**
 * At the start, opens the order of a message that came before. Staff who were counting stock get a notice instead: with the
 * order open, what they scan next would be sold.
 */
export function openWaitingMessage(): void {
  const id = store.get('click_order')
  if (id && session.get('stocktake_sheet')) {
    unread = [id]
    showUnread()
  } else pos.open_clicked_order()
}

function forgetLast(): string {
  const id = unread.pop()!
  showUnread()
  return id
}

export const orderMessageRows: Row[] = [
  ['click', '#open_order_message', () => open(forgetLast())],
  ['click', '#forget_order_message', forgetLast],
]
