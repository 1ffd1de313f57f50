import type { Screen } from '../pos.ts'
import { show_banner_size, show_banners } from './banners.ts'
import { show_newest } from './cart.ts'
import { start_link } from './link.ts'
import { check_store } from './merchant.ts'
import { display, show_merchant } from './screen.ts'

/** What depends on the size of the screen, also once the device has been turned. */
function follow_size(): void {
  show_banner_size()
  window.addEventListener('resize', show_banner_size)
  window.addEventListener('resize', show_newest)
}

/** The display that stands beside a till: it shows the cart of whoever is served there, and banners. */
export const besideTill: Screen = {
  ...display,
  load: [...display.load, check_store, start_link],
  ready: [show_merchant, () => show_banners(1, 6000), follow_size],
}
