/*
 * Drives the connection code with a made-up serial port in navigator, and reads the outcome from
 * the message on the page, from line.link and from the calls that the port received. The login is
 * a mock, so connecting ends once the port is open; the last test puts the real one back. The
 * connection module and line keep their state between tests.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { page } from '../lib/page/leaving.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { connectToMacauPass, disconnectMacauPass } from './connection.ts'
import * as terminal from './index.ts'
import { line } from './line.ts'

const port = {
  readable: new ReadableStream(),
  writable: new WritableStream(),
  open: vi.fn(),
  close: vi.fn(async () => {}),
}
const serial = { getPorts: vi.fn(), requestPort: vi.fn(), addEventListener: vi.fn() }
const said = () => document.querySelector('.macaupass_result')!.textContent

beforeEach(() => {
  put(document.body, html`<p class="macaupass_result"></p>`)
  // The mock comes after terminal, so it replaces the real macaupass_login, which would send a
  // logon request.
  Object.assign(pos, terminal, { getplatform: () => 'browser', macaupass_login: vi.fn() })
  Object.assign(navigator, { serial })
  vi.resetAllMocks()
  store.set('getToken', 'T')
  store.set('clang', '_en')
})

it('uses the port that was chosen once, and comes back with it when it is plugged in', async () => {
  serial.getPorts.mockResolvedValueOnce([]).mockResolvedValue([port])
  await terminal.connect_terminal()
  expect([said(), line.link]).toEqual([expect.stringContaining('No terminal was chosen yet'), undefined])
  const [[, pluggedIn]] = serial.addEventListener.mock.calls as [[string, () => Promise<void>]]
  await pluggedIn()
  expect(port.open).toHaveBeenCalledWith({ baudRate: 115200 })
  expect([serial.requestPort.mock.calls.length, !!line.link]).toEqual([0, true])
  await disconnectMacauPass()
  // Disconnecting stored macaupass_disconnect as "true", so the listener now stops before it opens
  // the port.
  await pluggedIn()
  expect([port.close.mock.calls.length, line.link]).toEqual([1, undefined])
})

it('leaves the port to another tab that sells now, even if it was just being opened', async () => {
  // Closing a link cancels its readable stream for good, so this port gets streams of its own. It
  // still shares the open and close mocks.
  const slow = { ...port, readable: new ReadableStream(), writable: new WritableStream() }
  serial.getPorts.mockResolvedValue([slow])
  let opened = () => {}
  port.open.mockReturnValue(
    new Promise<void>((done) => {
      opened = done
    }),
  )
  terminal.connect_terminal()
  await vi.waitFor(() => expect(port.open).toHaveBeenCalled())
  page.isTakenOver = true
  // This waits for the port that is being opened, so awaiting it before opened() would hang.
  const left = terminal.leave_terminal()
  opened()
  await left
  expect([port.close.mock.calls.length, line.link]).toEqual([1, undefined])
  // Another tab has the port now. This one may still be starting, and must not take it back.
  await terminal.connect_terminal()
  // The second attempt finds the port but stops at page.isTakenOver, just before Link.open.
  expect(port.open).toHaveBeenCalledOnce()
})

it.each([
  ['no port is chosen', () => serial.requestPort.mockRejectedValue(new Error('none')), 'No terminal was chosen'],
  [
    'another program has the port',
    () => {
      serial.requestPort.mockResolvedValue(port)
      port.open.mockRejectedValue(new Error('in use'))
    },
    'close other programs that use it, and connect again.Failed to reconnect: Error: in use',
  ],
])('says what to do when %s', async (_, happens, text) => {
  serial.getPorts.mockResolvedValue([])
  happens()
  // This call sets the serial interface that connectToMacauPass needs. It never asks for a port;
  // only the 1 below does.
  await terminal.connect_terminal()
  await connectToMacauPass(1)
  expect([said(), line.link]).toEqual([expect.stringContaining(text), undefined])
})

it('says that the terminal is connected again only if it has taken the new login', async () => {
  // Puts the real login back, whose request fails on the link below.
  Object.assign(pos, terminal)
  const link = { send: () => Promise.reject(new Error('in use')) }
  Object.assign(line, { link, loggedOn: true })
  await terminal.handleMacauPassError({ RETCODE: '305' })
  expect([said(), line.loggedOn]).toEqual([expect.stringContaining('could not be connected'), false])
  // The fake link has no close(), so a later release() would fail on it.
  line.link = undefined
})
