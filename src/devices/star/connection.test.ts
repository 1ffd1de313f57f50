/*
 * Runs the Star connection, its driver and its lending against a scripted plug-in. A test puts
 * replies into `answers`, starts or polls the printer through `pos`, and then checks the page, the
 * store and the port that `VelaStarprnt` holds. The printer object and its last status outlive a
 * test, so the setup closes and clears them before it stores a port for the next start.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { el } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { showFragments } from '../../page-fixture.ts'
import { pos } from '../../pos.ts'
import * as connection from './connection.ts'
import { on_btn_printer_disconnect_click, velastarclose } from './connection.ts'
import { starDriver } from './driver.ts'
import { lendStarPrinter } from './lend.ts'
import { VelaStarprnt } from './printer.ts'

/** How the plug-in answers each call; what isn't named here succeeds. */
let answers: Record<string, () => Promise<unknown>>
const well = { coverOpen: false, paperEmpty: false }
const fails = (errorMessage: string) => () => Promise.reject({ errorMessage })
const text = () => el('mpopstatus').textContent ?? ''

beforeEach(async () => {
  showFragments('devices/star/connection')
  vi.spyOn(console, 'info').mockImplementation(() => {})
  answers = { getStatus: async () => well }
  window.nativeBridge = {
    getPlatform: () => 'android',
    plugins: {},
    // The reply is looked up at the time of the call, so a test can change `answers` while it
    // runs.
    call: (_, method) => (answers[method]?.() ?? Promise.resolve({})) as never,
  }
  // The connection code calls its own functions through `pos`, so they must be there. With
  // 'browser' as the platform, the start would stop at once.
  Object.assign(pos, connection, { getplatform: () => 'Android', show_printers: vi.fn() })
  // Closing drops the port left by the previous test, and `velastarclose` drops its status. The
  // port is stored last, for `start` to find.
  await VelaStarprnt.forceClose()
  velastarclose()
  store.set('vela_star_last_port', 'BT:1')
})

/**
 * The start copies BT:1 to `btport` and polls once, so `status` answers that first query.
 */
const start = async (status: () => Promise<unknown>) => {
  answers.getStatus = status
  await pos.index_v10_dom_ready_star()
}

it('counts a remembered printer as connected once it answers, not before', async () => {
  let answer = (_: unknown) => {}
  // This isn't awaited, as the query stays open until `answer` is called.
  const started = start(() => new Promise((done) => (answer = done)))
  expect(el('usempop').value).toBe('0')
  answer({ ...well, drawerSignal: true, offline: true })
  await started
  expect(el('usempop').value).toBe('1')
  expect(text()).toMatch(/機蓋正常（打印機暫停列印.*抽屜打開/s)
})

it('hears the reader once the printer answers, however late that is, and asks until it does', async () => {
  // Refuses the first request to listen and accepts later ones.
  const heard = vi.fn(async () => ({})).mockRejectedValueOnce({ errorMessage: 'Printer is in use' })
  answers.startBarcodeListener = heard
  await start(fails('Printer is in use'))
  expect(heard).not.toHaveBeenCalled()
  answers.getStatus = async () => well
  // The first poll asks for the reader and is refused, the second asks again and succeeds, and the
  // third has nothing left to ask. The failed start kept the port, because its error doesn't mean
  // that the printer is gone.
  for (const times of [1, 2, 2]) {
    await pos.poll_star_printer()
    expect(heard).toHaveBeenCalledTimes(times)
  }
})

it('does not call a printer ready that no longer answers', async () => {
  await start(async () => well)
  expect(starDriver.health()?.ready).toBe(true)
  vi.useFakeTimers()
  // This query never settles, so it takes the time limit to end it.
  answers.getStatus = () => new Promise(() => {})
  const asked = pos.poll_star_printer()
  await vi.advanceTimersByTimeAsync(10_000)
  await asked
  vi.useRealTimers()
  // The old status is kept and only marked as silent. Had the printer been forgotten, `health`
  // would give null and this would be undefined, not false.
  expect(starDriver.health()?.ready).toBe(false)
  answers.getStatus = async () => well
  await pos.poll_star_printer()
  expect(starDriver.health()?.ready).toBe(true)
})

it('does not disturb the printer with questions while it prints', async () => {
  await start(async () => well)
  const asked = vi.fn(async () => well)
  let printed = (_: unknown) => {}
  Object.assign(answers, { getStatus: asked, printRawStarprnt: () => new Promise((done) => (printed = done)) })
  // The job stays open until `printed` is called. Until then `printing` is set, and a poll returns
  // without a query.
  const outcomes = starDriver.print([{ road: 'star', text: 'receipt' }])
  await pos.poll_star_printer()
  expect(asked).not.toHaveBeenCalled()
  printed({})
  await outcomes
  await pos.poll_star_printer()
  expect(asked).toHaveBeenCalledOnce()
})

it('says what the printer lacks, not how its job failed', async () => {
  await start(async () => well)
  // After a failed job the driver polls once more. The new status reports no paper, and that text
  // takes the place of E-17.
  Object.assign(answers, { printRawStarprnt: fails('E-17'), getStatus: async () => ({ ...well, paperEmpty: true }) })
  expect(await starDriver.print([{ road: 'star', text: 'receipt' }])).toEqual([expect.stringContaining('out of paper')])
})

// Each row gives the error, the expected `usempop` and the port that stays. The first two errors
// match the pattern in `handleStarTimeout`, which forgets the printer. The third doesn't, so BT:1
// stays.
it.each([
  ['Request timed out', '0', ''],
  ['Printer: Not opened (1)', '0', ''],
  ['Paper is being changed', '1', 'BT:1'],
])('when a query fails with "%s"', async (message, connected, remembered) => {
  // The printer connects first, so a '0' below can only come from the failed query.
  await start(async () => well)
  answers.getStatus = fails(message)
  await pos.poll_star_printer()
  expect([el('usempop').value, store.get('vela_star_last_port')]).toEqual([connected, remembered])
  expect(VelaStarprnt.getCurrentPort()).toBe(remembered)
})

it('stays connected when it cannot be disconnected', async () => {
  await start(async () => well)
  // The handler asks for the reader again after this failure, and puts the port back if closing
  // has dropped it.
  answers.forceClose = fails('busy')
  await on_btn_printer_disconnect_click()
  expect([el('usempop').value, VelaStarprnt.getCurrentPort(), store.get('btport')]).toEqual(['1', 'BT:1', 'BT:1'])

  // With no replies named, closing succeeds, and both the printer object and the store lose the
  // port.
  answers = {}
  await on_btn_printer_disconnect_click()
  expect([el('usempop').value, VelaStarprnt.getCurrentPort(), store.get('btport')]).toEqual(['0', '', ''])
})

it('lists the printers that it finds, their names as text, and connects the one that is picked', async () => {
  // Without a stored port the start asks nothing, and the click goes straight to the search.
  store.remove('vela_star_last_port')
  const ports = ['<b>A', 'B'].map((modelName) => ({ modelName, portName: `BT:${modelName}` }))
  await start(async () => well)
  answers.discover = async () => ({ ports })
  await pos.on_mpop_click()
  // Were the name read as markup, its tag would be missing from `textContent`.
  expect([...document.querySelectorAll('.btprint')].map((entry) => entry.textContent)).toEqual([
    '<b>A [BT:<b>A]',
    'B [BT:B]',
  ])
  expect(el('usempop').value).toBe('0')
  // Picking stores the port and then runs the click handler again, whose poll makes the printer
  // count as connected.
  await connection.pickStarPrinter(document.querySelectorAll<HTMLElement>('.btprint')[1]!)
  expect([el('usempop').value, store.get('btport')]).toEqual(['1', 'BT:B'])
})

it('offers other printers in place of one that was replaced', async () => {
  answers.discover = async () => ({ ports: [{ modelName: 'TSP', portName: 'TCP:2' }] })
  // E-17 leaves the printer known but without a status, so the click searches with `discover` and
  // keeps BT:1 until another is picked.
  await start(fails('E-17'))
  await pos.on_mpop_click()
  expect([text(), store.get('btport')]).toEqual([expect.stringMatching(/未能回答.*TSP \[TCP:2\]/s), 'BT:1'])
  answers.getStatus = async () => well
  await connection.pickStarPrinter(document.querySelector<HTMLElement>('.btprint')!)
  expect([el('usempop').value, VelaStarprnt.getCurrentPort(), store.get('btport')]).toEqual(['1', 'TCP:2', 'TCP:2'])
})

it('asks for the printer every ten seconds, while one is remembered and the app is in use', () => {
  vi.useFakeTimers()
  const poll = vi.fn(async () => true)
  // The watcher looks this function up on `pos` at each turn, so the replacement is the one that
  // gets called.
  Object.assign(pos, { poll_star_printer: poll })
  connection.watch_printer()
  // The counts add up over the rows: no port gives 0, `btport` alone makes it 1, and the last used
  // port alone makes it 2.
  for (const [last, port, asked] of [
    ['', '', 0],
    ['', 'BT:mPOP', 1],
    ['TCP:10.0.0.7', '', 2],
  ] as const) {
    store.set('vela_star_last_port', last)
    store.set('btport', port)
    vi.advanceTimersByTime(10_000)
    expect(poll).toHaveBeenCalledTimes(asked)
  }
  // Asking for its status would take the printer back from another till.
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  // Two more intervals pass while the page is hidden, and the count stays at 2.
  vi.advanceTimersByTime(20_000)
  expect(poll).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

it('lends the printer to other tills while the app is in the background, and takes it back with its reader', async () => {
  lendStarPrinter()
  const [close, listen] = [vi.fn(async () => ({})), vi.fn(async () => ({}))]
  Object.assign(answers, { forceClose: close, startBarcodeListener: listen })
  await start(async () => well)
  document.dispatchEvent(new Event('pause'))
  // Lending closes the printer within the event itself, so there is nothing to wait for. The one
  // request to listen came from the start.
  expect([close.mock.calls.length, listen.mock.calls.length]).toEqual([1, 1])
  document.dispatchEvent(new Event('resume'))
  // Taking it back begins 100 ms after `resume`, and the reader is asked for once the status has
  // arrived.
  await vi.waitFor(() => expect(listen).toHaveBeenCalledTimes(2))
  expect(VelaStarprnt.getCurrentPort()).toBe('BT:1')
})
