import { enterApp } from '../../devices/bridge.ts'
import { settings } from '../../installation.ts'
import { page } from '../../lib/page/leaving.ts'
import { store } from '../../lib/store/store.ts'
import { start } from '../../pos.ts'
import { second } from '../earliest/index.ts'

await enterApp()

/** Some stores sell on a page of their own. */
function leaveForOwnPage(): void {
  const own = settings.otherPages[store.get('store_id')]
  if (!own) return
  page.leaving = true
  location.replace(own)
}

/** The second generation: the first with a cart on the device. */
start({ ...second, load: [leaveForOwnPage, ...second.load] })
