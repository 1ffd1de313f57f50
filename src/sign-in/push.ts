import { appPlugin, hearPlugin } from '../devices/bridge.ts'
import { settings } from '../installation.ts'
import { dialog } from '../lib/page/dialog.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { hearOrderMessage } from './order-message.ts'

/** A message's own fields: what it asks for, and the order that it is about. */
interface Message {
  act?: unknown
  poid?: unknown
}
type Told = { token?: string; registrationId?: string }
type Payload = { aps?: { alert?: Message }; additionalData?: Message }

/** Each platform has its own plug-in for push messages, with its own form of the device's token and of a message. */
const services = {
  iOS: {
    name: 'PushBots',
    begin: () => appPlugin('PushBots')!.initialize(settings.pushAppId, { android: { sender_id: 'GOOGLE_SENDER_ID' } }),
    registered: 'user:ids',
    token: ({ token }: Told) => JSON.stringify(token),
    message: 'notification:received',
    read: ({ aps }: Payload) => aps?.alert,
  },
  Android: {
    name: 'Push',
    begin: () =>
      appPlugin('Push')!.init({
        ios: { alert: 'true', badge: 'true', sound: 'true' },
        android: { senderID: settings.pushSenderId },
        windows: {},
      }),
    registered: 'registration',
    token: ({ registrationId }: Told) => String(registrationId),
    message: 'notification',
    read: ({ additionalData }: Payload) => additionalData,
  },
} as const

/** The `act` of a message that opens an order. */
const opensOrder = 100

function hear({ act, poid }: Message = {}): void {
  if (Number(act) === opensOrder && poid) hearOrderMessage(String(poid))
}

/** Lets the service reach this device: the sign-in and the sign-out name it by the token that is stored here. */
export function register_push(): void {
  const platform = pos.getplatform()
  if (platform === 'browser') return
  const { name, begin, registered, token, message, read } = services[platform]
  if (!appPlugin(name)) return
  // If a tap on a message has started the app, that message comes as soon as this listens.
  hearPlugin(name, message, (payload) => hear(read(payload)))
  hearPlugin(name, registered, (told) => store.set('devicetoken', token(told)))
  hearPlugin(name, 'error', (error) => {
    console.error('No push messages on this device', error)
    if (platform === 'Android') dialog.alert('error function calling on push notifications', 'Error')
  })
  begin()
}
