import type { Screen } from '../pos.ts'
import { showBannerSize, showBanners } from './banners.ts'
import { showNewest } from './cart.ts'
import { startLink } from './link.ts'
import { checkStore } from './merchant.ts'
import { customerPage, showMerchant } from './screen.ts'

/** Turning the device changes the size of the screen. */
function followSize(): void {
  showBannerSize()
  window.addEventListener('resize', showBannerSize)
  window.addEventListener('resize', showNewest)
}

/** The display that stands beside a till: it shows banners, and the cart of the customer who is served. */
export const besideTill: Screen = {
  ...customerPage,
  load: [...customerPage.load, checkStore, startLink],
  ready: [showMerchant, () => showBanners(1, 6000), followSize],
}
