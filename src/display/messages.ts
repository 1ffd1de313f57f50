import { el } from '../lib/page.ts'
import { type RealtimeError, realtime } from '../lib/realtime.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'

/** Publishes a message to the paired display, if there is one; then does what follows from it. */
export async function publish_to_display(
  message: { type: string; [field: string]: unknown },
  published?: () => void,
): Promise<void> {
  if (!store.has('myipad') || !realtime.started) return
  try {
    await realtime.publish(store.get('myipad'), JSON.stringify(message))
  } catch (error) {
    return pos.goeasyconnfail(error as RealtimeError)
  }
  pos.goeasyconnok()
  published?.()
}

/** The button that opens the display's member prompt closes it while it is open. */
const prompting = (open: boolean) => () => el('cus_memberbtn').setAttribute('data-chk_open', open ? '1' : '0')

/** Asks the customer for an account: the display shows its prompt. */
export function goeasy_member_popup(showtype: 'member' | 'voucher'): void {
  pos.publish_to_display({ type: showtype }, prompting(true))
}

export function ipadcleanmember(): void {
  pos.publish_to_display({ type: 'clean_member' }, prompting(false))
}

const prompts: Record<string, 'member' | 'voucher'> = {
  inputmyid: 'member',
  voucher_add_qrcode: 'voucher',
  inv_id: 'voucher',
}

/** The display prompts the customer for what the cashier is about to scan. */
export function on_nowinput_change({ value }: HTMLInputElement): void {
  const prompt = prompts[value]
  if (prompt) pos.goeasy_member_popup(prompt)
  else pos.ipadcleanmember()
}
