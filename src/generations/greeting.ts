import { publish_to_display as publish } from '../display/link.ts'
import type { Message } from '../display/messages.ts'

/** The notice that a display shows for a moment had another name before the seventh generation. */
export const inOlderWord = (message: Message): Message =>
  message.type === 'success_msg' ? { ...message, type: 'success' } : message

export const publish_to_display: typeof publish = (message, published) => publish(inOlderWord(message), published)
