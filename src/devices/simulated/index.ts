import type { NativeBridge } from '../bridge.ts'
import { BTPrinter } from './bluetooth.ts'
import type { SimulatedPlugin } from './plugin.ts'
import { Push, PushBots } from './push.ts'
import { StarprntPlugin, starprnt } from './star.ts'
import { SecondaryScreen, SunmiCameraScanner, SunmiNfc, SunmiPrinter } from './sunmi.ts'

/** The plug-ins of the simulated apps, under the names by which the pages call them: one file each, beside this one. */
const registry: Record<string, SimulatedPlugin> = {
  PushBots,
  Push,
  StarprntPlugin,
  starprnt,
  BTPrinter,
  SunmiPrinter,
  SunmiCameraScanner,
  SunmiNfc,
  SecondaryScreen,
}

/** The bridge of a simulated app: with it, a desktop browser runs all that the pages do in the app. */
export function simulateApp(platform: 'ios' | 'android'): NativeBridge {
  const listeners = new EventTarget()
  const plugins: Record<string, Record<string, (options?: object, ...more: unknown[]) => Promise<unknown>>> = {}
  for (const [name, { platforms, create }] of Object.entries(registry)) {
    const emit = (event: string, detail: Record<string, unknown> = {}) =>
      listeners.dispatchEvent(new CustomEvent(`${name} ${event}`, { detail }))
    if (!platforms.includes(platform)) continue
    const methods = Object.entries(create(emit))
    plugins[name] = Object.fromEntries(
      methods.map(([method, act]) => [method, async (options = {}, ...more) => act(options, ...more)]),
    )
  }

  for (const event of ['offline', 'online']) {
    window.addEventListener(event, () => document.dispatchEvent(new Event(event)))
  }
  setTimeout(() => document.dispatchEvent(new Event('deviceready')))

  return {
    getPlatform: () => platform,
    plugins,
    async call<Result>(plugin: string, method: string, options: object) {
      const action = plugins[plugin]?.[method]
      if (!action) throw new Error(`"${plugin}.${method}" is not implemented on ${platform}`)
      return action(options) as Result
    },
    listen(plugin, event, callback) {
      listeners.addEventListener(`${plugin} ${event}`, (happened) => callback((happened as CustomEvent).detail))
    },
  }
}
