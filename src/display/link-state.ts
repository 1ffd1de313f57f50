import { html, icon, put } from '../lib/page/html.ts'
import { el, show } from '../lib/page/page.ts'
import { fail } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import type { RealtimeError } from '../lib/service/realtime-client.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

const states = ['success_badge', 'warning_badge', 'notifiy_badge'] as const

/** Shows the state of the link by the colour of its button. */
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

/** With 408 the network is down. Staff need no message then: the link comes back by itself. */
export function goeasyconnfail({ code }: RealtimeError): void {
  if (code !== 408)
    fail(t(`收銀機與客戶顯示設備未能連接（${code}）`, `The till and the customer display are not connected (${code})`))
  pos.mark_link('notifiy_badge')
}
