import { dialog } from '../lib/dialog.ts'
import { html, icon, put } from '../lib/html.ts'
import { el } from '../lib/page.ts'
import { type RealtimeError, realtime } from '../lib/realtime.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import { settings } from '../settings.ts'

const states = ['success_badge', 'warning_badge', 'notifiy_badge'] as const

function badge(state: (typeof states)[number]): void {
  for (const other of states) el('cloud_btn').classList.toggle(other, other === state)
}

export function goeasyconnok(): void {
  const display = store.get('myipad')
  put(el('cloud_btn'), display ? html`${icon('screen')}${display.slice(-5)}` : icon('cloud'))
  badge('success_badge')
}

/** 408 is a network that lets the link wait; it will be back. */
export function goeasyconnfail({ code, message }: RealtimeError): void {
  if (code !== 408) dialog.alert(`Error code:：${code} / Error msg:${message}`, 'Error')
  badge('notifiy_badge')
}

/** A one-time password for the realtime service; none where the service offers no link. Fails if no answer comes. */
export async function goEasyOTP(): Promise<string | undefined> {
  const reply = await service.post<{ opt: string }>('goEasyOTP', { now_domain: location.hostname }, { quiet: true })
  if (reply.lost) throw new Error('No one-time password for the realtime service')
  return reply.ok ? reply.opt : undefined
}

/** What a customer display has to say: the account and the code that a member typed there. */
const replies: Record<string, (message: Record<string, string>) => void> = {
  returnemail({ maildata = '' }) {
    el('inputmyid').value = maildata
    pos.addmyidfn(maildata)
  },
  returnrandcode: ({ randcode = '' }) => pos.chkuserfn(randcode),
}

export function on_display_message(content: string): void {
  const message = JSON.parse(content)
  if (Object.hasOwn(replies, message.type)) replies[message.type]!(message)
}

/** Links this screen to the customer displays for as long as the page lives. */
export function start_display_link(): void {
  if (store.has('mygoeasy')) realtime.subscribe(store.get('mygoeasy'), (content) => pos.on_display_message(content))
  realtime.connect({
    host: settings.realtimeHost,
    key: settings.realtimeKey,
    password: () => pos.goEasyOTP(),
    onConnecting: () => badge('warning_badge'),
    onConnected: () => pos.goeasyconnok(),
    onFailed: (error) => pos.goeasyconnfail(error),
  })
}
