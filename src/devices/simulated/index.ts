/*
 * Puts together the bridge of a simulated app from the plug-ins that the given platform has. Their
 * methods are wrapped when they are installed, and their events travel through one private
 * `EventTarget` under the key "plug-in event", so the bridge's `listen` and a plug-in's own
 * `listen` hear the same ones. Some plug-ins are there when `simulateApp` returns; the others join
 * the same `plugins` object just before `deviceready`.
 */
import type { NativeBridge } from '../bridge.ts'
import { BTPrinter } from './bluetooth.ts'
import { starprnt } from './older-star.ts'
import { either, type SimulatedPlugin } from './plugin.ts'
import { Push, PushBots } from './push.ts'
import { StarprntPlugin } from './star.ts'
import { SecondaryScreen, SunmiCameraScanner, SunmiNfc, SunmiPrinter } from './sunmi.ts'

/** The plug-ins of the simulated apps, under the names by which the pages call them. */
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

type Listen = NonNullable<NativeBridge['listen']>
type Plugin = Record<string, (...given: unknown[]) => unknown>

/** The bridge of a simulated app: with it, a desktop browser runs all that the pages do in the app. */
export function simulateApp(platform: 'ios' | 'android'): NativeBridge {
  const listeners = new EventTarget()
  const listen: Listen = (plugin, event, callback) =>
    listeners.addEventListener(`${plugin} ${event}`, (happened) => callback((happened as CustomEvent).detail))

  function start(name: string, { create, mute }: SimulatedPlugin): Plugin {
    const emit = (event: string, detail: Record<string, unknown> = {}) =>
      listeners.dispatchEvent(new CustomEvent(`${name} ${event}`, { detail }))
    const plugin: Plugin = { listen: (event, callback) => listen(name, event as string, callback as never) }
    for (const [method, act] of Object.entries(create(emit))) {
      // This is a `function` and not an arrow because the check needs the caller's `this`: a
      // method that was taken off its plug-in and called bare throws.
      plugin[method] = function (this: unknown, ...given) {
        if (this !== plugin) throw new TypeError(`"${method}" is a method of ${name}, and was called without it`)
        const answer = act(...given)
        return mute ? undefined : answer
      }
    }
    return plugin
  }

  const plugins: Record<string, Plugin> = {}
  const own = Object.entries(registry).filter(([, { platforms }]) => platforms.includes(platform))
  // Drawn for each late plug-in by itself, so on one start some can be there at once while others
  // are missing.
  const late = own.filter(([, plugin]) => plugin.late && either(true, false))
  const install = (some: typeof own) => {
    for (const [name, plugin] of some) plugins[name] = start(name, plugin)
  }
  install(own.filter((plugin) => !late.includes(plugin)))
  // Even with a delay of 0 this runs after the code that called `simulateApp`, which can still add
  // its listener. The plug-ins go in before the event, as a listener may use them at once.
  setTimeout(
    () => {
      install(late)
      document.dispatchEvent(new Event('deviceready'))
    },
    either(0, 300),
  )

  for (const event of ['offline', 'online']) {
    // An event that is being dispatched can't be dispatched again, so the document gets a new one.
    window.addEventListener(event, () => document.dispatchEvent(new Event(event)))
  }

  const call = async <Result>(plugin: string, method: string, options: object) => {
    const known = plugins[plugin]
    if (!known?.[method]) throw new Error(`"${plugin}.${method}" is not implemented on ${platform}`)
    return known[method](options) as Result
  }
  // The bridge may lack `listen`, or `call` as well; `plugins` is there in each case.
  return { getPlatform: () => platform, plugins, ...either({ call, listen }, { call }, {}) }
}
