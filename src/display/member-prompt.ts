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

/** Asks the customer for an account: the display shows its prompt. */
export function goeasy_member_popup(showtype: 'member' | 'voucher'): void {
  pos.publish_to_display({ type: showtype }, prompting(true))
}

export function ipadcleanmember(): void {
  pos.publish_to_display({ type: 'clean_member' }, prompting(false))
}

/** Closes whatever the display asks or tells, or tells something else in its place. */
export function ipadcleanmsg(instead: Message = { type: 'cleanmsg' }): void {
  pos.publish_to_display(instead, prompting(false))
}

function on_cus_memberbtn_click(button: HTMLElement): void {
  if (button.dataset.chk_open === '1') pos.ipadcleanmsg()
  else goeasy_member_popup('member')
}

/** The display prompts the customer for what the cashier is about to scan. */
function on_nowinput_change({ value }: HTMLInputElement): void {
  const prompt = promptFor(value)
  if (prompt) goeasy_member_popup(prompt)
  else ipadcleanmember()
}

export const memberPromptRows: Row[] = [
  ['change', '#nowinput', on_nowinput_change],
  ['click', '#cus_memberbtn', on_cus_memberbtn_click],
]
