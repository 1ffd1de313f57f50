import type { SimulatedPlugin } from './plugin.ts'

/** Registers an application whose id has the push service's form. */
const service = (platform: 'ios' | 'android', id: string, form: RegExp): SimulatedPlugin => ({
  platforms: [platform],
  create: () => ({
    register(options: Record<string, string>) {
      if (!form.test(options[id] ?? '')) throw new Error(`No application "${options[id]}"`)
      return { token: `simulated-${platform}` }
    },
  }),
})

export const PushBots = service('ios', 'appId', /^[\da-f]{24}$/)
export const Push = service('android', 'senderID', /^\d{12}$/)
