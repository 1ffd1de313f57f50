/*
 * Keeps one WebSocket open to a realtime service and carries texts over it both ways. `connect`
 * starts a loop that fetches a password, runs one session until it ends and rests before the next.
 * Requests carry a number that leads each answer back to whoever waits for it, while frames
 * without a number go to the subscriber of their channel. Socket, waiting requests and
 * subscriptions belong to the module, so it serves a single link.
 */
import { untilOnline } from '../wait.ts'
import { type Link, type RealtimeClient, RealtimeError } from './realtime-client.ts'

interface Frame {
  id?: number
  code?: number
  channel?: string
  content: string
}

const patience = 10_000
const shortestPause = 250
const longestPause = 30_000
const once = (target: EventTarget, event: string) =>
  new Promise((done) => target.addEventListener(event, done, { once: true }))

let socket: WebSocket | undefined
let connected = false
/** Gives up a connection that nothing comes through any more. The browser may take minutes to notice. */
let giveUp = (_?: unknown): void => {}
/**
 * Raised before use, so the first id is 1: `receive` takes an id of 0 for none.
 */
let last = 0
const unanswered = new Map<number, (frame: Frame) => void>()
const subscribed = new Map<string, (content: string) => void>()

function receive({ data }: MessageEvent<string>): void {
  const frame: Frame = JSON.parse(data)
  if (frame.id) unanswered.get(frame.id)?.(frame)
  else subscribed.get(frame.channel!)?.(frame.content)
}

function ask(request: Record<string, string>): Promise<void> {
  return new Promise((resolve, reject) => {
    const id = ++last
    const answered = ({ code = 200, content }: Frame) => {
      clearTimeout(late)
      unanswered.delete(id)
      if (code === 200) resolve()
      else reject(new RealtimeError(code, content))
    }
    const late = setTimeout(() => {
      answered({ code: 408, content: 'No answer' })
      giveUp()
    }, patience)
    unanswered.set(id, answered)
    if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify({ id, ...request }))
    else answered({ code: 408, content: 'Not connected' })
  })
}

/** One connection, from its password to its end. */
async function session(link: Link, password: string): Promise<void> {
  const address = new URL(link.host, location.href)
  address.protocol = address.protocol.replace('http', 'ws')
  socket = new WebSocket(address)
  socket.onmessage = receive
  const closed = Promise.race([once(socket, 'close'), new Promise((done) => (giveUp = done))])
  try {
    // A connection that fails to open fires `close`, which ends this wait too. `ask` then rejects
    // with 408.
    await Promise.race([once(socket, 'open'), closed])
    await ask({ connect: link.key, password })
    // A channel added while this runs gets its turn as well, since a Map's iterator visits late
    // entries. `subscribe` sends nothing itself until `connected` is set.
    for (const channel of subscribed.keys()) await ask({ subscribe: channel })
    connected = true
    link.onConnected()
    await closed
  } finally {
    connected = false
    socket.close()
    // Without this, callers would wait out their ten seconds for answers that can't come any more.
    for (const answered of unanswered.values()) answered({ code: 408, content: 'The connection was lost' })
  }
}

async function keepConnected(link: Link): Promise<void> {
  let rest = shortestPause
  for (;;) {
    try {
      const password = await link.password()
      if (password === undefined) return
      link.onConnecting()
      await session(link, password)
      link.onConnecting()
      rest = shortestPause
    } catch (error) {
      if (error instanceof RealtimeError) {
        link.onFailed(error)
        // After a 408 it tries again. Any other code, such as 401, ends the loop for good.
        if (error.code !== 408) return
      }
      // Failures in a row rest 500, 1000, 2000 ms and so on, up to 30 seconds.
      rest = Math.min(2 * rest, longestPause)
    }
    await untilOnline(rest)
  }
}

/** Speaks to the realtime service of the sample shop, over a plain WebSocket. */
export const plainLine: RealtimeClient = {
  connect: (link) => void keepConnected(link),

  subscribe(channel, onMessage) {
    subscribed.set(channel, onMessage)
    if (connected) ask({ subscribe: channel }).catch(console.error)
  },

  async publish(channel, content) {
    if (!connected) throw new RealtimeError(408, 'Not connected')
    await ask({ publish: channel, content })
  },
}
