import type { SimulatedPlugin } from './plugin.ts'

const channel = new BroadcastChannel('simulated-push')

/** Taps a message about an order, on whatever page the app shows. */
export const tapMessage = (order: string): void => channel.postMessage(order)

type Message = { act: number; poid: number }

/** Registers an application whose id has the push service's form, and tells of messages as this service does. */
const service = (
  platform: 'ios' | 'android',
  id: string,
  form: RegExp,
  event: string,
  pack: (message: Message) => Record<string, unknown>,
): SimulatedPlugin => ({
  platforms: [platform],
  create: (emit) => ({
    register(options: Record<string, string>) {
      if (!form.test(options[id] ?? '')) throw new Error(`No application "${options[id]}"`)
      channel.onmessage = ({ data }) => emit(event, pack({ act: 100, poid: Number(data) }))
      return { token: `simulated-${platform}` }
    },
  }),
})

export const PushBots = service('ios', 'appId', /^[\da-f]{24}$/, 'notification:received', (alert) => ({
  aps: { alert },
}))
export const Push = service('android', 'senderID', /^\d{12}$/, 'notification', (additionalData) => ({ additionalData }))
