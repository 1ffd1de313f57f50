/**
 * What the app offers the pages it shows; a plain browser has none of it. The app also raises events on the document:
 * `deviceready` once its plug-ins can be called, then `pause`, `resume`, `offline` and `online`.
 */
export interface NativeBridge {
  /** The platform's word: "ios", "android", or that of an app that isn't known yet. */
  getPlatform(): string
  /** The registered plug-ins by name, as objects with their methods. */
  plugins: Record<string, object | undefined>
  /** Calls a method of any plug-in. Older builds of the app reach plug-ins through `plugins` alone. */
  call?<Result>(plugin: string, method: string, options: object): Promise<Result>
  /** Registers for an event of a plug-in. */
  listen?(plugin: string, event: string, callback: (detail: Record<string, unknown>) => void): void
}

declare global {
  interface Window {
    nativeBridge?: NativeBridge
  }
}

/** With `?platform=ios` or `?platform=android` on its address, a page in a plain browser runs as in the app. */
export async function enterApp(): Promise<void> {
  const platform = new URLSearchParams(location.search).get('platform')
  if (window.nativeBridge || (platform !== 'ios' && platform !== 'android')) return
  const { simulateApp } = await import('./simulated/index.ts')
  window.nativeBridge = simulateApp(platform)
}
