import { settings } from '../installation.ts'
import { all } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

export type Platform = 'iOS' | 'Android' | 'browser'

declare global {
  interface Window {
    StarEnv?: { platform: string; display: Platform; isIOS: boolean; isAndroid: boolean; isWeb: boolean }
  }
}

const names: Record<string, Platform> = { ios: 'iOS', android: 'Android' }

export function getplatform(): Platform {
  const platform = window.nativeBridge?.getPlatform() ?? 'browser'
  const display = names[platform] ?? 'browser'
  // For other scripts on the page.
  window.StarEnv = {
    platform,
    display,
    isIOS: display === 'iOS',
    isAndroid: display === 'Android',
    isWeb: platform === 'browser',
  }
  return display
}

/** Stores the platform for other scripts of the page, and for the next start. */
export function setdev(): void {
  store.set('setdev', pos.getplatform())
  store.set('devicePlatform', pos.getplatform())
}

/** The main site only presents the product: staff who open a page there are sent to the real login page. */
export function leave_main_site(): void {
  const { mainDomain, productionLogin } = settings
  if (productionLogin && location.hostname === mainDomain) location.replace(productionLogin)
}

/** Controls that can do nothing on a platform. */
const idleControls: Record<Platform, string> = {
  browser: '#mpopbtn, #m_pop',
  iOS: '#starprntbtn, #c_starprnt, .requestfullscreen, .macaupass_ecr_tab',
  Android: '#starprntbtn, #c_starprnt, .requestfullscreen, .macaupass_ecr_tab',
}

export function remove_idle_controls(): void {
  for (const control of all(idleControls[pos.getplatform()])) control.remove()
}

/** On iOS, staff can search the last catalogue before the service answers. */
export function show_cached_tiles(): void {
  if (pos.getplatform() === 'iOS' && store.get('loadready_search_product') === '1')
    pos.get_db('search_product_result_html')
}
