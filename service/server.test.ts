// @vitest-environment node
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { serve } from './server.ts'
import { Shop } from './shop.ts'

const shop = new Shop()
/**
 * A path that the shop doesn't know goes to `next`, which here answers with a plain page.
 */
const handle = serve(shop)
const server = createServer((request, response) => handle(request, response, () => response.end('a page')))
shop.realtime.attach(server)
let address: string

beforeAll(async () => {
  // Port 0 lets the system choose a free port, so the address can be read only once the server is
  // listening.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  address = `127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close())

// The first path holds a broken percent escape, the second body is JSON cut short, and the third
// is valid JSON with nothing to take fields from.
it.each([
  ['/img/100%.svg', undefined],
  ['/stand-in/faults', '{'],
  ['/stand-in/paper', 'null'],
  ['/api/index10.php', 'todo=checkout_pos_v4&todo[a]=1'],
])('answers %s with an error that it cannot read, and stays open', async (path, body) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answer = await fetch(`http://${address}${path}`, body === undefined ? {} : { method: 'POST', body })
  expect(answer.status).toBe(400)
  // A second request shows that the server still answers after the failure.
  expect(await (await fetch(`http://${address}/stand-in/orders`)).json()).toEqual([])
})

it.each(['{', 'null'])('ends a realtime connection that sends %s', async (message) => {
  const socket = new WebSocket(`ws://${address}/ws`)
  await once(socket, 'open')
  socket.send(message)
  // In the WebSocket standard, 1007 closes a connection for data that can't be read.
  expect((await once(socket, 'close'))[0]).toBe(1007)
})
