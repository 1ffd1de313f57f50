import { settings } from '../../installation.ts'
import { supplied } from '../supplied.ts'
import { untilOnline } from '../wait.ts'
import { plainLine } from './plain-line.ts'
import { type Link, type RealtimeClient, RealtimeError, type Refusal } from './realtime-client.ts'

const asError = ({ code, content = '' }: Refusal): RealtimeError => new RealtimeError(Number(code), content)

/** Loads the client that the installation supplies. A page that was opened without a network tries until it gets it. */
async function suppliedClient(): Promise<RealtimeClient> {
  for (let tries = 0; ; tries++) {
    // After a failure, browsers don't load a module from the same address again: each try has another one.
    try {
      return await supplied(settings.realtime_client + (tries ? `?${tries}` : ''), 'client')
    } catch (error) {
      console.error('No client for the realtime service', error)
      await untilOnline(10_000)
    }
  }
}

let client: RealtimeClient | undefined
const subscribed = new Map<string, (content: string) => void>()

/** The link between sales screens and customer displays. */
export const realtime = {
  /** The service has let this page connect to customer displays. The connection may be down just now. */
  started: false,

  async connect(link: Omit<Link, 'onFailed'> & { onFailed(error: RealtimeError): void }): Promise<void> {
    if (!link.host) return
    const next = settings.realtime_client ? await suppliedClient() : plainLine
    let hasLink = true
    // The client may try again and again. Staff are told of a refusal once, until the service has let it in.
    let isRefused = false
    await next.connect({
      ...link,
      /** Repeats the request for a password until it is answered, since some clients ask only once. */
      async password() {
        for (;;) {
          try {
            const password = await link.password()
            hasLink = password !== undefined
            if (hasLink) realtime.started = true
            return password
          } catch {
            await untilOnline(5000)
          }
        }
      },
      onConnecting: () => isRefused || link.onConnecting(),
      onConnected() {
        isRefused = false
        link.onConnected()
      },
      onFailed(refusal) {
        const error = asError(refusal)
        if (!isRefused) link.onFailed(error)
        isRefused ||= error.code !== 408
      },
    })
    if (!hasLink) return
    client = next
    for (const [channel, onMessage] of subscribed) client.subscribe(channel, onMessage)
  },

  subscribe(channel: string, onMessage: (content: string) => void): void {
    subscribed.set(channel, onMessage)
    client?.subscribe(channel, onMessage)
  },

  /** Fails with a `RealtimeError` unless the service has taken the message; nothing is sent again. */
  async publish(channel: string, content: string): Promise<void> {
    if (!client) throw new RealtimeError(408, 'Not connected')
    await client.publish(channel, content).catch((refusal) => {
      throw asError(refusal)
    })
  },
}
