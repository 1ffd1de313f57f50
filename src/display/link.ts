import { settings } from '../installation.ts'
import { html, icon, put } from '../lib/page/html.ts'
import { el, show } from '../lib/page/page.ts'
import { fail } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { realtime } from '../lib/service/realtime.ts'
import type { RealtimeError } from '../lib/service/realtime-client.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { sale } from '../sale/sale.ts'
import { type Heard, type Kind, type Message, readMessage } from './messages.ts'
import { askForDisplay, watch_display } from './ownership.ts'
import { on_display_ready } from './pairing.ts'

const states = ['success_badge', 'warning_badge', 'notifiy_badge'] as const

export function mark_link(state: (typeof states)[number]): void {
  for (const other of states) el('cloud_btn').classList.toggle(other, other === state)
}

export function goeasyconnok(): void {
  const display = store.get('myipad')
  const paired = html`${icon('screen')}<span class="num">${display.slice(-5)}</span>`
  put(el('cloud_btn'), display ? paired : html`${icon('cloud')}${both('客屏', 'Display')}`)
  show('#cus_memberbtn', !!display)
  pos.mark_link('success_badge')
}

/** 408 is a network that lets the link wait; it will be back. */
export function goeasyconnfail({ code }: RealtimeError): void {
  if (code !== 408)
    fail(t(`收銀機與客戶顯示設備未能連接（${code}）`, `The till and the customer display are not connected (${code})`))
  pos.mark_link('notifiy_badge')
}

/** A one-time password for the realtime service; none where the service offers no link. Fails if no answer comes. */
export async function goEasyOTP(): Promise<string | undefined> {
  const reply = await service.post<{ opt: string }>('goEasyOTP', { now_domain: location.hostname }, { quiet: true })
  if (reply.lost) throw new Error('No one-time password for the realtime service')
  return reply.ok ? reply.opt : undefined
}

/** What the display's prompt answers with, for as long as it is open there. */
let awaited: Kind | undefined
const prompts: Partial<Record<Kind, Kind>> = { member: 'returnemail', conn_tel: 'returnrandcode' }
const besidePrompts: Kind[] = ['cartupdate', 'clean_member', 'voucher']

/** Publishes a message to the paired display, if there is one; then does what follows from it. */
export async function publish_to_display(message: Message, published?: () => void): Promise<void> {
  if (!besidePrompts.includes(message.type)) awaited = prompts[message.type]
  if (!store.has('myipad') || !realtime.started) return
  try {
    await realtime.publish(store.get('myipad'), JSON.stringify(message))
  } catch (error) {
    return pos.goeasyconnfail(error as RealtimeError)
  }
  pos.goeasyconnok()
  published?.()
}

/** The account and the code that a customer typed on the display. */
const answers: Partial<Record<Kind, (message: Heard) => void>> = {
  async returnemail({ maildata = '' }) {
    el('inputmyid').value = maildata
    await pos.addmyidfn(maildata)
    // Nobody at the till has typed anything: staff read whose sale it is now.
    const name = sale.foundBy === maildata && sale.member?.info_name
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

/** Links this screen to the customer displays for as long as the page lives. */
export function start_display_link(): void {
  if (store.has('mygoeasy')) realtime.subscribe(store.get('mygoeasy'), (content) => on_display_message(content))
  if (store.has('myipad')) watch_display()
  let isNew = true
  realtime.connect({
    host: settings.realtimeHost,
    key: settings.realtimeKey,
    password: () => pos.goEasyOTP(),
    onConnecting: () => pos.mark_link('warning_badge'),
    onConnected() {
      pos.goeasyconnok()
      askForDisplay()
      // What it missed meanwhile. (The page may have begun just now, and then its cart comes with the first totals.)
      if (store.has('myipad')) pos.mirror_cart(true)
      // What the page before this one has asked there would stand before the next customer, with what was typed.
      if (isNew) pos.ipadcleanmsg()
      isNew = false
    },
    onFailed: (error) => pos.goeasyconnfail(error),
  })
}
