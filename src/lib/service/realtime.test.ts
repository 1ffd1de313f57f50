// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { Realtime } from '../../../service/devices/realtime.ts'
import { settings } from '../../installation.ts'
import { realtime } from './realtime.ts'

const server = createServer()
const service = new Realtime()
service.attach(server)
// Port 0 lets the system pick a free one. The stubbed `location` below reads it back, and the
// relative host `ws` is resolved against it.
await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
afterAll(() => server.close())

let isMute = false
/**
 * While mute, it swallows what the page sends but stays open, like a line that nothing comes
 * through any more.
 */
class Line extends WebSocket {
  override send(data: string): void {
    if (!isMute) super.send(data)
  }
}

it('connects again after an interruption, with a new password, and still hears its channel', async () => {
  vi.stubGlobal('WebSocket', Line)
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('location', { href: `http://127.0.0.1:${(server.address() as AddressInfo).port}/index.html` })
  const heard: string[] = []
  const [password, onConnected, onFailed] = [vi.fn(async () => service.password()), vi.fn(), vi.fn()]
  realtime.subscribe('mine', (content) => heard.push(content))
  // `connect` hasn't been called, so there is no client and the message is refused at once. The
  // subscription above is kept and passed on later.
  await expect(realtime.publish('mine', 'too early')).rejects.toMatchObject({ code: 408 })

  realtime.connect({ host: 'ws', key: 'K', password, onConnecting: vi.fn(), onConnected, onFailed })
  await vi.waitFor(() => expect(onConnected).toHaveBeenCalledTimes(1))
  await realtime.publish('mine', 'first')
  service.interrupt()
  // By default, `waitFor` gives up after one second, which is tight for a pause and a new
  // handshake.
  await vi.waitFor(() => expect(onConnected).toHaveBeenCalledTimes(2), 4000)
  await realtime.publish('mine', 'second')
  expect(heard).toEqual(['first', 'second'])

  // Has to come before `publish`, whose ten-second timer would otherwise be a real one.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  isMute = true
  // The expectation is attached before time moves on, so that the rejection finds a handler. The
  // timer that fires also gives up the silent connection, which leads to the third `onConnected`.
  const sent = expect(realtime.publish('mine', 'into the void')).rejects.toMatchObject({ code: 408 })
  vi.advanceTimersByTime(10_000)
  await sent
  // The new session has to send its password, so the line must let requests through again.
  isMute = false
  await vi.waitFor(() => expect(onConnected).toHaveBeenCalledTimes(3))
  vi.useRealTimers()

  // The service refuses this password with 401, which also ends the client's loop.
  password.mockResolvedValue('used up')
  service.interrupt()
  await vi.waitFor(() => expect(onFailed).toHaveBeenCalledWith(expect.objectContaining({ code: 401 })), 4000)
})

it("speaks through the service's own library where the installation has one", async () => {
  vi.stubGlobal('document', { baseURI: 'http://127.0.0.1/' })
  vi.stubGlobal('window', new EventTarget())
  // This library can't subscribe before it is told to connect.
  type Called = (answer?: object) => void
  // The link that the library was given. The test calls its callbacks to play the library's part.
  let told: { otp: string; onConnected: Called; onFailed: Called; onClosed: Called } | undefined
  const library = {
    connect: (link: typeof told) => (told = link),
    subscribe(channel: string, onMessage: Called) {
      if (!told) throw new Error('There is no host and no password')
      onMessage({ content: `${channel} is heard` })
    },
    publish: (_: string, content: string, done: Called, refused: Called) =>
      content ? done() : refused({ code: '408', content: 'Nothing sent' }),
  }
  Object.assign(globalThis, { library })
  const address = new URL('../../../docs/realtime-client.js', import.meta.url).href
  vi.spyOn(settings, 'realtime_client', 'get').mockReturnValue(address)
  const heard: string[] = []
  realtime.subscribe('mine', (content) => heard.push(content))
  const onFailed = vi.fn()
  const states: string[] = []
  const shows = (state: string) => () => states.push(state)
  const calls = { onConnecting: shows('connecting'), onConnected: shows('connected'), onFailed }
  const password = vi
    .fn(async () => 'once')
    .mockImplementationOnce(async () => {
      // The timer lets the error be thrown first, so that the event comes when the page is already
      // waiting for the network. The second try then gets `once`.
      setTimeout(() => window.dispatchEvent(new Event('online')))
      throw new Error('The network was down')
    })
  await realtime.connect({ host: 'ws', key: 'K', password, ...calls })
  expect([heard.at(-1), told!.otp, realtime.started]).toEqual(['mine is heard', 'once', true])
  await realtime.publish('other', 'text')
  // The library gives its code as a text, and `asError` makes it a number.
  await expect(realtime.publish('other', '')).rejects.toMatchObject({ code: 408, message: 'Nothing sent' })

  // After a cut, the link is down until the service gives another password and lets the page in again.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  told!.onConnected()
  expect(states.at(-1)).toBe('connected')
  password.mockResolvedValueOnce('another')
  told!.onClosed()
  expect(states.at(-1)).toBe('connecting')
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  // A new password alone doesn't count as connected: the state changes only when the library calls
  // `onConnected`.
  expect([told!.otp, states.at(-1)]).toEqual(['another', 'connecting'])

  // The library tries again and again with a key that the service refuses.
  for (const code of [408, 401, 401, 408]) told!.onFailed({ code })
  told!.onConnected()
  told!.onFailed({ code: 401 })
  // The first 408 and the first 401 are told. The 401 silences the next two, until `onConnected`
  // lifts that and the last 401 is told again.
  expect(onFailed.mock.calls.map(([{ code }]) => code)).toEqual([408, 401, 401])
})
