import { publish_to_display as publish } from '../../display/link.ts'
import { maskPhone } from '../../display/masks.ts'
import type { Message } from '../../display/messages.ts'
import { settings } from '../../installation.ts'
import { sale } from '../../sale/sale.ts'
import { inOlderWords } from '../display-words.ts'

/** The older display knows one discount, has plain texts alone, and shows one more digit of the phone. */
function forOlderDisplay(message: Message): Message {
  if (message.type !== 'cartupdate') return inOlderWords(message)
  const { now_pt = 0, username = '' } = sale.member ?? {}
  const mem_tel = message.mem_tel && maskPhone(username, 5)
  const discount = (message.discount as Record<string, number>)['0'] ?? ''
  return { ...message, mem_tel, discount, now_pt: Number(now_pt) > 0 ? `[${now_pt}pt]` : '' }
}

/** The link to the older customer display: it has a key of its own, which needs no password. */
export const olderDisplay = {
  publish_to_display: ((message, published) => publish(forOlderDisplay(message), published)) as typeof publish,
  goEasyOTP: async (): Promise<string> => '',
}

export const useOlderKey = (): void => void Object.assign(settings, { realtimeKey: settings.realtimeKeyOld })
