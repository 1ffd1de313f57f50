import { dialog } from '../lib/dialog.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import { settings } from '../settings.ts'

interface PushPlugin {
  register(options: object): Promise<{ token: string }>
}

/** The push service goes by another plug-in on each platform, and by another form of the device's token. */
const services = {
  iOS: { plugin: 'PushBots', options: { appId: settings.pushAppId }, stored: JSON.stringify },
  Android: {
    plugin: 'Push',
    options: { senderID: settings.pushSenderId, alert: true, badge: true, sound: true },
    stored: String,
  },
}

/** What the service lets a tapped message do. */
const opensOrder = 100

function openMessage({ action, order_id }: Record<string, unknown>): void {
  if (Number(action) === opensOrder && order_id) pos.viewhistory(String(order_id))
}

/** Lets the service reach this device: the sign-in and the sign-out name it by the token that is stored here. */
export async function register_push(): Promise<void> {
  const platform = pos.getplatform()
  if (platform === 'browser') return
  const { plugin, options, stored } = services[platform]
  const push = window.nativeBridge?.plugins[plugin] as PushPlugin | undefined
  if (!push) return
  try {
    const { token } = await push.register(options)
    store.set('devicetoken', stored(token))
    window.nativeBridge?.listen?.(plugin, 'notification', openMessage)
  } catch (error) {
    console.error('No push messages on this device', error)
    if (platform === 'Android') dialog.alert('error function calling on push notifications', 'Error')
  }
}
