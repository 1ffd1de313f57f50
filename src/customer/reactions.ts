import { showLines, showSale } from './cart.ts'
import type { link } from './link.ts'
import { steps } from './member-steps.ts'
import { endThanks, notices } from './notices.ts'
import { askPhone } from './phone.ts'

/** What the display does with each kind of message. It ignores kinds that aren't listed. */
export const reactions: typeof link.reactions = {
  ...notices,
  success: notices.success_msg,
  cartupdate(message) {
    endThanks(message)
    return showSale(message)
  },
  cartlines(message) {
    endThanks(message)
    showLines(message)
  },
  member: () => steps.join(),
  conn_tel: (message) => steps.askCode({ email: message.email! }),
  gotel: askPhone,
}
