import { settings } from '../installation.ts'
import { makeid } from '../lib/makeid.ts'
import { el, show } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { realtime } from '../lib/service/realtime.ts'
import type { RealtimeError } from '../lib/service/realtime-client.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { memberName, sale } from '../sale/sale.ts'
import { goeasyconnok } from './link-state.ts'
import { type Heard, type Kind, type Message, readMessage } from './messages.ts'
import { askForDisplay, watch_display } from './ownership.ts'
import { on_display_ready } from './pairing.ts'

/** A one-time password for the realtime service; none where the service offers no link. Fails if no answer comes. */
export async function goEasyOTP(): Promise<string | undefined> {
  const reply = await service.post<{ opt: string }>('goEasyOTP', { now_domain: location.hostname }, { quiet: true })
  if (reply.lost) throw new Error('No one-time password for the realtime service')
  return reply.ok ? reply.opt : undefined
}

/** The messages that open a prompt on the display, each with the one that answers it. */
const prompts: Partial<Record<Kind, Kind>> = { member: 'returnemail', conn_tel: 'returnrandcode' }
/** The messages that leave an open prompt as it is. All others close it. */
const besidePrompts: Kind[] = ['cartupdate', 'clean_member', 'voucher']
/** The answer that the open prompt waits for. Any other answer may be the last customer's, and is ignored. */
let awaited: Kind | undefined

/** Sends a message to the paired display, if there is one. `published` is called once the realtime service has it. */
export async function publish_to_display(message: Message, published?: () => void): Promise<void> {
  if (!besidePrompts.includes(message.type)) awaited = prompts[message.type]
  if (!store.has('myipad') || !realtime.started) return
  try {
    await realtime.publish(store.get('myipad'), JSON.stringify(message))
  } catch (error) {
    return pos.goeasyconnfail(error as RealtimeError)
  }
  goeasyconnok()
  published?.()
}

/** What happens with the account or the code that a customer has typed on the display. */
const answers: Partial<Record<Kind, (message: Heard) => void>> = {
  async returnemail({ maildata = '' }) {
    el('inputmyid').value = maildata
    await pos.addmyidfn(maildata)
    // Staff have typed nothing themselves, so they are told whose sale this is now.
    const name = sale.foundBy === maildata && sale.member && memberName(sale.member)
    if (name) toast.info(t(`客戶已在客屏登入：${name}`, `Signed in on the display: ${name}`), 4000)
  },
  returnrandcode: ({ randcode = '' }) => pos.chkuserfn(randcode),
}

export function on_display_message(content: string): void {
  const message = readMessage(content)
  if (message?.type === 'connentionok') on_display_ready(message.codeno!)
  if (!message || message.type !== awaited || !store.has('myipad')) return
  awaited = undefined
  answers[message.type]?.(message)
}

/** The display that `pairAnew` has unpaired. */
let forgotten = ''

/** For some older sales screens, on which staff pair the display anew after each start. */
export function pairAnew(): void {
  forgotten = store.get('myipad')
  store.remove('myipad')
}

/**
 * Empties the display that was paired earlier: it would go on showing the last sale. If it shows another till's sale by now,
 * it ignores the message.
 */
function emptyForgotten(): void {
  const empty = readMessage('{"type":"cartlines"}')
  const message = { ...empty, view: makeid(8), channelcode: store.get('mygoeasy') }
  realtime.publish(forgotten, JSON.stringify(message)).catch(console.info)
}

/** Links this screen to the customer displays for as long as the page lives. */
export function start_display_link(): void {
  show('#cloud_btn', !!settings.realtimeHost)
  if (store.has('mygoeasy')) realtime.subscribe(store.get('mygoeasy'), (content) => on_display_message(content))
  if (store.has('myipad')) watch_display()
  let isNew = true
  realtime.connect({
    host: settings.realtimeHost,
    key: settings.realtimeKey,
    password: () => pos.goEasyOTP(),
    onConnecting: () => pos.mark_link('warning_badge'),
    onConnected() {
      goeasyconnok()
      askForDisplay()
      // The display missed what has changed while there was no link.
      if (store.has('myipad')) pos.mirror_cart(true)
      // Before this page was loaded, the till may have opened a prompt on the display: the next customer would see what
      // was typed there.
      if (isNew) pos.ipadcleanmsg()
      if (isNew && forgotten) emptyForgotten()
      isNew = false
    },
    onFailed: (error) => pos.goeasyconnfail(error),
  })
}
