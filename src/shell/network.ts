import { dialog } from '../lib/page/dialog.ts'
import { all } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'

let lost = false

export const networkIsLost = (): boolean => lost

/** Whatever shows the state of the network hears of it. */
function become(now: boolean): void {
  lost = now
  document.body.dispatchEvent(new Event('network', { bubbles: true }))
}

/** Says so until the network is back. The sales screen has a notice in its place, which offers to go on. */
export function onOffline(): void {
  if (lost) return
  become(true)
  if (document.getElementById('offline_state')) return
  dialog.toast(
    t('🌐 網絡已中斷，請檢查您的連線', '🌐 Network connection failed\nPlease check your network connection!'),
    0,
  )
}

export function onOnline(): void {
  if (!lost) return
  become(false)
  for (const notice of all('.simple-toast')) notice.remove()
  dialog.toast(t('🌐 網絡已恢復', '🌐 The network is back'), 2000)
}

export function checkConnection(): void {
  if (!navigator.onLine) onOffline()
}

/** The web view tells the window, the app tells the document; either may be the first to know. */
export function watch_network(): void {
  for (const source of [window, document]) {
    source.addEventListener('offline', () => onOffline())
    source.addEventListener('online', () => onOnline())
  }
  // The shop's own network may be there, and nothing behind it. A late answer from before the loss proves nothing.
  service.reached = (isThere) => {
    if (!isThere) onOffline()
    else if (navigator.onLine) onOnline()
  }
}
