import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { realtime } from '../lib/service/realtime.ts'
import { store } from '../lib/store/store.ts'
import { goeasyconnok } from './link-state.ts'
import { type Message, readMessage } from './messages.ts'

/** `myipad` is the paired display's channel. `mygoeasy` is the till's own, which the display stores as `mainchannelcode`. */
const say = (display: string, message: Message) => realtime.publish(display, JSON.stringify(message))

/** A display shows the sale of whichever till called it last. */
export const callDisplay = (display: string): Promise<void> =>
  say(display, { type: 'connention', channelcode: store.get('mygoeasy') })

/** The paired display shows this till's sale: it has answered this till, and no other one has called it since. */
let isOurs = false

/**
 * Remembers that the display shows this till's sale. If the display reported without being called, this till calls it: any
 * other till that was paired with it hears the call, and unpairs.
 */
export function ownDisplay(wasCalled = false): void {
  if (!isOurs && !wasCalled) callDisplay(store.get('myipad')).catch(console.info)
  isOurs = true
}

/**
 * Finds out whether another till has called the display while this one had no link. Displays ignore this message, but a
 * till that owns the display answers it with a call.
 */
export function askForDisplay(): void {
  isOurs = false
  const display = store.get('myipad')
  if (display) say(display, { type: 'connentionok', codeno: Number(display.slice(-5)) }).catch(console.info)
}

/**
 * Listens to what is said to the paired display. Once another till has called the display, this till must send it nothing
 * more.
 */
export function watch_display(): void {
  const display = store.get('myipad')
  realtime.subscribe(display, (content) => {
    if (store.get('myipad') !== display) return
    const message = readMessage(content)
    if (message?.type === 'connentionok' && isOurs) callDisplay(display).catch(console.info)
    if (message?.type !== 'connention' || message.channelcode === store.get('mygoeasy')) return
    isOurs = false
    store.remove('myipad')
    goeasyconnok()
    toast.warning(t('客戶顯示設備已連接至另一部收銀機。', 'The customer display was connected to another till.'), 5000)
  })
}
