import { show_banner_size, show_banners } from './customer/banners.ts'
import { show_newest } from './customer/cart.ts'
import { link, start_link } from './customer/link.ts'
import { check_store } from './customer/merchant.ts'
import { reactions } from './customer/reactions.ts'
import { display, keep_browser_controls, show_merchant } from './customer/screen.ts'
import { start } from './pos.ts'

link.reactions = reactions
start({
  ...display,
  handlers: [...display.handlers],
  load: [...display.load, check_store, start_link],
  ready: [keep_browser_controls, show_merchant, () => show_banners(1, 6000), show_banner_size],
})
window.addEventListener('resize', show_banner_size)
window.addEventListener('resize', show_newest)
