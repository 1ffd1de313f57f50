/*
 * Runs the network driver against a mocked `fetch` with fake timers, and reads back the XML it
 * sends. The driver remembers the printer's last answer from one test to the next, so the setup
 * first makes a successful check. From there a receipt goes out without a question before it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import type { Job } from '../printer.ts'
import { checkNetworkPrinter, networkDriver, sendMessage } from './driver.ts'

/**
 * The inner XML is escaped because `readAnswer` takes the text of `Response` and searches that for
 * its fields.
 */
const answer = (success: boolean, code = 0) =>
  new Response(
    `<StarWebPrint><Response>&lt;root&gt;&lt;success&gt;${success}&lt;/success&gt;&lt;code&gt;${code}&lt;/code&gt;&lt;/root&gt;</Response></StarWebPrint>`,
  )
const send = vi.fn<typeof fetch>()
/**
 * Settles only when the driver aborts, so the driver's own patience decides when a request ends.
 */
const never = (_: unknown, given?: RequestInit) =>
  new Promise<Response>((_, reject) =>
    given!.signal!.addEventListener('abort', () => reject(new DOMException('', 'AbortError'))),
  )

/** What the printer reads in each request. */
const sent = () =>
  send.mock.calls.map(
    ([, given]) => new DOMParser().parseFromString(String(given!.body), 'text/xml').documentElement.textContent!,
  )

/**
 * Has signs that XML escapes, a backslash and control characters, which must arrive spelled as
 * `\x5c`, `\x1b` and `\x0a`, and a Chinese character that goes unchanged.
 */
const receipt: Job = { road: 'network', text: 'A & <B> \\ \x1bF茶\n', drawer: true }

beforeEach(async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', send)
  send.mockReset().mockImplementation(async () => answer(true))
  Object.assign(pos, { show_printers: () => {}, sendMessage })
  store.set('staripadd', '192.168.1.5')
  await checkNetworkPrinter()
})
afterEach(() => vi.useRealTimers())

it('prints every copy with one request: the drawer with each copy, a cut after each receipt', async () => {
  const copy: Job[] = [receipt, { road: 'network', text: 'second' }]
  expect(await networkDriver.print([...copy, ...copy])).toEqual([null, null, null, null])
  expect(send.mock.lastCall![0]).toBe('https://192.168.1.5/StarWebPRNT/SendMessage')
  const each =
    '<initialization></initialization><text codepage="utf8"></text><text characterspace="0" international="japan"></text>' +
    '<peripheral channel="1" on="200" off="200"></peripheral>' +
    '<text>A &amp; &lt;B&gt; \\x5c \\x1bF茶\\x0a</text><cutpaper feed="true"></cutpaper>' +
    '<text>second</text><cutpaper feed="true"></cutpaper>'
  // The last request is taken because the check in the setup was the first.
  expect(sent().at(-1)).toBe(`<root>${each}${each}</root>`)
})

it('opens the drawer of a printer without paper', async () => {
  // Code 1100 leaves the printer known as offline, so a receipt would now be preceded by a
  // question.
  send.mockResolvedValueOnce(answer(false, 1100))
  await networkDriver.print([receipt])
  send.mockClear()
  expect(await networkDriver.print([{ ...receipt, text: '' }])).toEqual([null])
  expect(sent()).toEqual([expect.stringContaining('<peripheral')])
})

it('waits for another till, and tells what else is wrong', async () => {
  send.mockResolvedValueOnce(answer(false, 2001)).mockResolvedValueOnce(answer(false, 1100))
  const printed = networkDriver.print([receipt])
  // One pause of 2000 ms follows the busy answer 2001; the second try then gets 1100, which isn't
  // repeated.
  await vi.advanceTimersByTimeAsync(2000)
  expect(await printed).toEqual([expect.stringContaining('offline')])
  expect(networkDriver.health()).toMatchObject({ ready: false })
})

it('takes back a receipt that gets no answer, and then asks before it sends the next', async () => {
  send.mockImplementation(never)
  const first = networkDriver.print([receipt])
  // 20 seconds is the default patience of `post`, after which it aborts.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await first).toEqual([expect.stringContaining('check whether it printed')])

  const second = networkDriver.print([receipt])
  // The printer is no longer known to work, so the 4-second check goes first, and its failure
  // keeps the receipt from being sent.
  await vi.advanceTimersByTimeAsync(4000)
  expect(await second).toEqual([expect.stringContaining('cannot be reached')])
  expect(networkDriver.health()!.text[1]).toContain('open https://192.168.1.5 in the browser')

  send.mockReset().mockImplementation(async () => answer(true))
  expect(await networkDriver.print([receipt])).toEqual([null])
  expect(sent()).toEqual(['<root><initialization></initialization></root>', expect.stringContaining('茶')])
})
