import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { realtime } from '../lib/service/realtime.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { type Message, readMessage } from './messages.ts'

const say = (display: string, message: Message) => realtime.publish(display, JSON.stringify(message))

/** A display shows the sale of whichever till called it last. */
export const callDisplay = (display: string): Promise<void> =>
  say(display, { type: 'connention', channelcode: store.get('mygoeasy') })

/** The display has answered this till, which has heard every call to it since. */
let isOurs = false

/** Whoever else takes the display for theirs hears the call, too. */
export function ownDisplay(wasCalled = false): void {
  if (!isOurs && !wasCalled) callDisplay(store.get('myipad')).catch(console.info)
  isOurs = true
}

/** Another till may have called the display while this one was away. Displays pass over this message; that till doesn't. */
export function askForDisplay(): void {
  isOurs = false
  const display = store.get('myipad')
  if (display) say(display, { type: 'connentionok', codeno: Number(display.slice(-5)) }).catch(console.info)
}

/** Once another till calls the paired display, that till's customer stands there, and nothing of this one may. */
export function watch_display(): void {
  const display = store.get('myipad')
  realtime.subscribe(display, (content) => {
    if (store.get('myipad') !== display) return
    const message = readMessage(content)
    if (message?.type === 'connentionok' && isOurs) callDisplay(display).catch(console.info)
    if (message?.type !== 'connention' || message.channelcode === store.get('mygoeasy')) return
    isOurs = false
    store.remove('myipad')
    pos.goeasyconnok()
    toast.warning(t('客戶顯示設備已連接至另一部收銀機。', 'The customer display was connected to another till.'), 5000)
  })
}
