import { show_banner_size, show_banners } from './customer/banners.ts'
import { show_newest } from './customer/cart.ts'
import { start_link } from './customer/link.ts'
import { check_store } from './customer/merchant.ts'
import { draw_older_page, speak_older } from './customer/older.ts'
import { display, show_merchant } from './customer/screen.ts'
import { start } from './pos.ts'
import { settings } from './settings.ts'

start({
  ...display,
  service: { address: () => settings.api_url_old },
  load: [...display.load, check_store, speak_older, start_link],
  without: '#logout_btn',
  ready: [draw_older_page, show_merchant, () => show_banners(1, 6000), show_banner_size],
})
window.addEventListener('resize', show_banner_size)
window.addEventListener('resize', show_newest)
