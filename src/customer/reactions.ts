import { show_lines, show_sale } from './cart.ts'
import type { link } from './link.ts'
import { steps } from './member-steps.ts'
import { endThanks, notices } from './notices.ts'
import { ask_phone } from './phone.ts'

/** What the display does with each kind of message. The others change nothing on it. */
export const reactions: typeof link.reactions = {
  ...notices,
  cartupdate(message) {
    endThanks(message)
    return show_sale(message)
  },
  cartlines(message) {
    endThanks(message)
    show_lines(message)
  },
  member: () => steps.join(),
  conn_tel: (message) => steps.ask_code({ email: message.email! }),
  gotel: ask_phone,
}
