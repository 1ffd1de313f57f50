import { store } from '../lib/store.ts'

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
  window.StarEnv = {
    platform,
    display,
    isIOS: display === 'iOS',
    isAndroid: display === 'Android',
    isWeb: platform === 'browser',
  }
  return display
}

/** Tells every script of the page, and the next start, where it runs. */
export function setdev(): void {
  store.set('setdev', getplatform())
  store.set('devicePlatform', getplatform())
}
