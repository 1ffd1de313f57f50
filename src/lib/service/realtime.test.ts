// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { Realtime } from '../../../service/devices/realtime.ts'
import { settings } from '../../installation.ts'
import { realtime } from './realtime.ts'
import type { Link, RealtimeClient } from './realtime-client.ts'

const server = createServer()
const service = new Realtime()
service.attach(server)
await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
afterAll(() => server.close())

let isMute = false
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
  await expect(realtime.publish('mine', 'too early')).rejects.toMatchObject({ code: 408 })

  realtime.connect({ host: 'ws', key: 'K', password, onConnecting: vi.fn(), onConnected, onFailed })
  await vi.waitFor(() => expect(onConnected).toHaveBeenCalledTimes(1))
  await realtime.publish('mine', 'first')
  service.interrupt()
  await vi.waitFor(() => expect(onConnected).toHaveBeenCalledTimes(2), 4000)
  await realtime.publish('mine', 'second')
  expect(heard).toEqual(['first', 'second'])

  vi.useFakeTimers({ toFake: ['setTimeout'] })
  isMute = true
  const sent = expect(realtime.publish('mine', 'into the void')).rejects.toMatchObject({ code: 408 })
  vi.advanceTimersByTime(10_000)
  await sent
  isMute = false
  await vi.waitFor(() => expect(onConnected).toHaveBeenCalledTimes(3))
  vi.useRealTimers()

  password.mockResolvedValue('used up')
  service.interrupt()
  await vi.waitFor(() => expect(onFailed).toHaveBeenCalledWith(expect.objectContaining({ code: 401 })), 4000)
})

it("speaks through the service's own client where the installation has one", async () => {
  vi.stubGlobal('document', { baseURI: 'http://127.0.0.1/' })
  vi.stubGlobal('window', new EventTarget())
  const heard: string[] = []
  let link: Link | undefined
  const client: RealtimeClient = {
    connect: (given) => (link = given),
    subscribe: (channel, onMessage) => onMessage(`${channel} is heard`),
    publish: (_, content) => (content ? Promise.resolve() : Promise.reject({ code: '408', content: 'Nothing sent' })),
  }
  Object.assign(globalThis, { client })
  vi.spyOn(settings, 'realtime_client', 'get').mockReturnValue(
    'data:text/javascript,export const { client } = globalThis',
  )
  realtime.subscribe('mine', (content) => heard.push(content))
  const onFailed = vi.fn()
  const calls = { onConnecting: vi.fn(), onConnected: vi.fn(), onFailed }
  const password = vi.fn(async () => 'once').mockRejectedValueOnce(new Error('The network was down'))
  await realtime.connect({ host: 'ws', key: 'K', password, ...calls })
  // It asks only once, and learns of no failure.
  setTimeout(() => window.dispatchEvent(new Event('online')), 50)
  expect([heard.at(-1), await link!.password(), realtime.started]).toEqual(['mine is heard', 'once', true])
  await realtime.publish('other', 'text')
  await expect(realtime.publish('other', '')).rejects.toMatchObject({ code: 408, message: 'Nothing sent' })

  // It tries again and again with a key that the service refuses.
  for (const code of [408, 401, 401, 408]) link!.onFailed({ code })
  link!.onConnected()
  link!.onFailed({ code: 401 })
  expect(onFailed.mock.calls.map(([{ code }]) => code)).toEqual([408, 401, 401])
})
