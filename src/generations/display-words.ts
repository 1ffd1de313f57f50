import { shownSums } from '../display/customer-view.ts'
import { publish_to_display as publish } from '../display/link.ts'
import type { Message } from '../display/messages.ts'

/**
 * Before the seventh generation, `success_msg` was called `success`, and `cartupdate` brought the sums, since the service kept
 * none for the display.
 */
export function inOlderWords(message: Message): Message {
  if (message.type === 'success_msg') return { ...message, type: 'success' }
  return message.type === 'cartupdate' ? { price_option_area: shownSums(), ...message } : message
}

export const publish_to_display: typeof publish = (message, published) => publish(inOlderWords(message), published)
