import { either, type SimulatedPlugin } from './plugin.ts'

const channel = new BroadcastChannel('simulated-push')

/** Taps a message about an order, on whatever page the app shows. */
export const tapMessage = (order: string): void => channel.postMessage(order)

const hearTaps = (tell: (message: { act: number; poid: number }) => void): void => {
  channel.onmessage = ({ data }) => tell({ act: 100, poid: Number(data) })
}

export const PushBots: SimulatedPlugin = {
  platforms: ['ios'],
  late: true,
  mute: true,
  create: (emit) => ({
    initialize(appId: string) {
      // Nothing is told of an application that the push service doesn't know.
      if (!/^[\da-f]{24}$/.test(appId)) return
      setTimeout(() => emit('user:ids', { token: 'simulated-ios' }), either(0, 500))
      hearTaps((alert) => emit('notification:received', { aps: { alert } }))
    },
  }),
}

export const Push: SimulatedPlugin = {
  platforms: ['android'],
  late: true,
  mute: true,
  create: (emit) => ({
    init({ ios, android, windows }: Record<'ios' | 'android' | 'windows', Record<string, string>>) {
      const isKnown = ios && windows && /^\d{12}$/.test(android.senderID ?? '')
      const [event, detail] = isKnown ? ['registration', { registrationId: 'simulated-android' }] : ['error', {}]
      setTimeout(() => emit(event, detail), either(0, 500))
      hearTaps((additionalData) => emit('notification', { additionalData }))
    },
  }),
}
