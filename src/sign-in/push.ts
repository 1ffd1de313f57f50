import { appPlugin } from '../devices/bridge.ts'
import { settings } from '../installation.ts'
import { dialog } from '../lib/page/dialog.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

/** A message's own fields: what a tap on it does, and the order that it is about. */
interface Message {
  act?: unknown
  poid?: unknown
}
type Payload = { aps?: { alert?: Message }; additionalData?: Message }

/** Each platform has its own plug-in for push messages, with its own form of the device's token and of a message. */
const services = {
  iOS: {
    plugin: 'PushBots' as const,
    options: { appId: settings.pushAppId },
    stored: JSON.stringify,
    event: 'notification:received',
    read: ({ aps }: Payload) => aps?.alert,
  },
  Android: {
    plugin: 'Push' as const,
    options: { senderID: settings.pushSenderId, alert: true, badge: true, sound: true },
    stored: String,
    event: 'notification',
    read: ({ additionalData }: Payload) => additionalData,
  },
}

/** The `act` of a message that opens an order. */
const opensOrder = 100

/** A page without orders only stores the order's number: the next sales screen opens that order. */
function openMessage({ act, poid }: Message = {}): void {
  if (Number(act) !== opensOrder || !poid) return
  store.set('click_order', String(poid))
  pos.open_clicked_order()
}

/** Lets the service reach this device: the sign-in and the sign-out name it by the token that is stored here. */
export async function register_push(): Promise<void> {
  const platform = pos.getplatform()
  if (platform === 'browser') return
  const { plugin, options, stored, event, read } = services[platform]
  const push = appPlugin(plugin)
  if (!push) return
  try {
    // Before `register`: the message whose tap has started the app comes as soon as somebody listens.
    window.nativeBridge?.listen?.(plugin, event, (payload) => openMessage(read(payload)))
    const { token } = await push.register(options)
    store.set('devicetoken', stored(token))
  } catch (error) {
    console.error('No push messages on this device', error)
    if (platform === 'Android') dialog.alert('error function calling on push notifications', 'Error')
  }
}
