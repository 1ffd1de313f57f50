import { dialog } from '../lib/page/dialog.ts'
import { all } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'

let lost = false

export const networkIsLost = (): boolean => lost

/** Notes whether the network is lost, and tells the parts of the page that show it. */
function setLost(isLost: boolean): void {
  lost = isLost
  document.body.dispatchEvent(new Event('network', { bubbles: true }))
}

/** Shows a notice until the network is back. The sales screen has another one, which offers to sell offline. */
export function onOffline(): void {
  if (lost) return
  setLost(true)
  if (document.getElementById('offline_state')) return
  dialog.toast(
    t('🌐 網絡已中斷，請檢查您的連線', '🌐 Network connection failed\nPlease check your network connection!'),
    0,
  )
}

export function onOnline(): void {
  if (!lost) return
  setLost(false)
  for (const notice of all('.simple-toast')) notice.remove()
  dialog.toast(t('🌐 網絡已恢復', '🌐 The network is back'), 2000)
}

export function checkConnection(): void {
  if (!navigator.onLine) onOffline()
}

/** The web view raises these events on the window, the app on the document. Either may be the first to know. */
export function watch_network(): void {
  for (const source of [window, document]) {
    source.addEventListener('offline', () => onOffline())
    source.addEventListener('online', () => onOnline())
  }
  // The browser notices only if the shop's own network fails, so requests tell the rest. But an answer that was on its way
  // when the network failed doesn't mean that it is back.
  service.reached = (isThere) => {
    if (!isThere) onOffline()
    else if (navigator.onLine) onOnline()
  }
}
