import { promptFor } from '../input/scan-target.ts'
import { icon, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { pos, type Row } from '../pos.ts'
import type { Message } from './messages.ts'

/** The button that opens the display's member prompt closes it while it is open. */
const prompting = (open: boolean) => () => {
  el('cus_memberbtn').setAttribute('data-chk_open', open ? '1' : '0')
  put(el('cus_memberbtn'), icon(open ? 'close' : 'screen'))
}

/** Opens the member prompt on the display. Fields for stored credit send `voucher`, which displays ignore. */
export function goeasy_member_popup(showtype: 'member' | 'voucher'): void {
  pos.publish_to_display({ type: showtype }, prompting(true))
}

/** Displays ignore this message: an open prompt stays, and only the till's own button changes. */
export function ipadcleanmember(): void {
  pos.publish_to_display({ type: 'clean_member' }, prompting(false))
}

/**
 * Closes any prompt or notice on the display, or puts another notice in its place. The thanks for a sale stay, unless that is an
 * error.
 */
export function ipadcleanmsg(instead: Message = { type: 'cleanmsg' }): void {
  pos.publish_to_display(instead, prompting(false))
}

function on_cus_memberbtn_click(button: HTMLElement): void {
  if (button.dataset.chk_open === '1') pos.ipadcleanmsg()
  else goeasy_member_popup('member')
}

/** If the next scan is to be a member's account, the display asks the customer for it. */
function on_nowinput_change({ value }: HTMLInputElement): void {
  const prompt = promptFor(value)
  if (prompt) goeasy_member_popup(prompt)
  else ipadcleanmember()
}

export const memberPromptRows: Row[] = [
  ['change', '#nowinput', on_nowinput_change],
  ['click', '#cus_memberbtn', on_cus_memberbtn_click],
]
