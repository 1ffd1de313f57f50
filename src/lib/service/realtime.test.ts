// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { Realtime } from '../../../service/devices/realtime.ts'
import { realtime } from './realtime.ts'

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
