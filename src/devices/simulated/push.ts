import { either, type SimulatedPlugin } from './plugin.ts'

/** Where a message waits for a page that listens. */
const waiting = 'simulated-push'

/** Sends a push message about an order. The page hears of it at once, whether staff tap the notification or not. */
export const sendMessage = (order: string): void => localStorage.setItem(waiting, order)

function receive(tell: (message: { act: number; poid: string | number }) => void): void {
  const take = () => {
    const order = localStorage.getItem(waiting)
    localStorage.removeItem(waiting)
    if (order) tell({ act: 100, poid: either<string | number>(order, Number(order)) })
  }
  window.addEventListener('storage', take)
  take()
}

export const PushBots: SimulatedPlugin = {
  platforms: ['ios'],
  late: true,
  mute: true,
  create: (emit) => ({
    initialize(appId: string) {
      // The push service sends nothing to an app that it doesn't know.
      if (!/^[\da-f]{24}$/.test(appId)) return
      setTimeout(() => emit('user:ids', { token: 'simulated-ios' }), either(0, 500))
      receive((alert) => emit('notification:received', { aps: { alert } }))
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
      receive((additionalData) => emit('notification', { additionalData }))
    },
  }),
}
