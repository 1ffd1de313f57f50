import { dialog } from '../lib/dialog.ts'
import { all } from '../lib/page.ts'
import { t } from '../lib/texts.ts'
import { pos } from '../pos.ts'

let lost = false

/** Says so once, until the network is back. It covers nothing: sales without a network go on. */
export function onOffline(): void {
  if (lost) return
  lost = true
  dialog.toast(
    t('🌐 網絡已中斷，請檢查您的連線', '🌐 Network connection failed\nPlease check your network connection!'),
    0,
  )
}

export function onOnline(): void {
  if (!lost) return
  lost = false
  for (const notice of all('.simple-toast')) notice.remove()
  dialog.toast(t('🌐 網絡已恢復', '🌐 The network is back'), 2000)
}

export function checkConnection(): void {
  if (!navigator.onLine) pos.onOffline()
}

/** The web view tells the window, the app tells the document; either may be the first to know. */
export function watch_network(): void {
  for (const source of [window, document]) {
    source.addEventListener('offline', () => pos.onOffline())
    source.addEventListener('online', () => pos.onOnline())
  }
}
