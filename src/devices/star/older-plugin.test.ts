/*
 * Runs the earlier plug-in's adapter against a fake `starprnt`, which reports back through
 * `starPrntData` events on the window. Some tests call the link from `bindOlderStar` directly,
 * others go through a `StarPrinter` that is bound to it. The fake answers a connection with an
 * event, since that is what the adapter waits for before it prints or gives a status.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { both } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { bindOlderStar } from './older-plugin.ts'
import { StarPrinter, VelaStarprnt } from './printer.ts'
import { starHealth, statusLines } from './status.ts'

/**
 * The adapter reads `dataType` and `data` from the event itself, so they are set on it directly.
 */
const happen = (dataType: string, data?: string) =>
  window.dispatchEvent(Object.assign(new Event('starPrntData'), { dataType, data }))
/**
 * `connect` answers from a timer, as an event would, and `printRawText` calls its fourth argument,
 * the callback for success. Tests replace either for a single call.
 */
const plugin = {
  portDiscovery: vi.fn(),
  connect: vi.fn((..._: unknown[]) => void setTimeout(happen, 0, 'barcodeReaderConnect')),
  disconnect: vi.fn(),
  printRawText: vi.fn((...given: unknown[]) => (given[3] as () => void)()),
  openCashDrawer: vi.fn(),
}
const bind = () => bindOlderStar(() => {})!

beforeEach(() => {
  window.nativeBridge = { getPlatform: () => 'ios', plugins: { starprnt: plugin } }
})
afterEach(() => {
  // This clears the recorded calls but keeps the fakes' behaviour, which the next test needs.
  vi.clearAllMocks()
  delete window.nativeBridge
})

// Only a network printer on iOS is greeted in StarLine. Receipts go out in StarPRNT in all three
// cases.
it.each([
  ['iOS', 'TCP:192.168.1.50', 'StarLine'],
  ['Android', 'TCP:192.168.1.50', 'StarPRNT'],
  ['iOS', 'BT:mPOP', 'StarPRNT'],
] as const)('on %s, prints on %s over one connection, which is made in %s', async (platform, portName, emulation) => {
  pos.getplatform = () => platform
  const star = bind()
  // The second call finds the link that the first has just made and waits for the same answer, so
  // `connect` runs once.
  await Promise.all([star.getStatus({ portName }), star.startBarcodeListener({ portName })])
  await star.printRawStarprnt({ portName, text: 'receipt' })
  await star.openDrawer({ portName })
  expect(plugin.connect.mock.calls).toEqual([[portName, emulation, true, expect.any(Function)]])
  const paper = { text: 'receipt', fontSize: 20, paperWidth: 384, cutReceipt: 'true', openCashDrawer: false }
  expect(plugin.printRawText.mock.calls.map((given) => given.slice(0, 3))).toEqual([[null, 'StarPRNT', paper]])
  expect(plugin.openCashDrawer.mock.calls).toEqual([[null, 'StarPRNT']])
})

it('opens the drawer in the same call as it prints a receipt', async () => {
  const printer = new StarPrinter()
  // The binding has to be in place before `init`.
  printer.bind = bindOlderStar
  printer.init()
  printer.setCurrentPort('BT:mPOP')
  await printer.printOnce({ rawText: 'copy' })
  await printer.printOnce({ rawText: 'receipt', openDrawer: true })
  // The wish to open the drawer travels with the paper, as the text 'true'. Without it the value
  // is the boolean false.
  expect(plugin.printRawText.mock.calls.map((given) => given[2])).toMatchObject([
    { text: 'copy', openCashDrawer: false },
    { text: 'receipt', openCashDrawer: 'true' },
  ])
  expect(plugin.openCashDrawer).not.toHaveBeenCalled()
})

it('connects again to a printer that did not answer, refused a receipt, or was let go', async () => {
  // Both the fake's answer and the adapter's ten-second limit run on `setTimeout`, so the test
  // moves them by hand.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const star = bind()
  const port = { portName: 'BT:mPOP' }
  // This one connection gets no event, so the limit ends it and the adapter drops the link.
  plugin.connect.mockImplementationOnce(() => {})
  // The expectation is attached before time moves, so the rejection is already handled when it
  // comes.
  const unanswered = expect(star.getStatus(port)).rejects.toThrow('does not answer')
  await vi.advanceTimersByTimeAsync(10_000)
  await unanswered
  const ask = async () => {
    const answer = star.getStatus(port)
    // Lets the fake's zero-delay answer arrive. Without this the query would wait forever.
    await vi.advanceTimersByTimeAsync(0)
    await answer
  }
  await ask()
  // The fifth argument is the callback for failure, which also drops the link.
  plugin.printRawText.mockImplementationOnce((...given) => (given[4] as (error: string) => void)('No link'))
  await expect(star.printRawStarprnt({ ...port, text: 'receipt' })).rejects.toBe('No link')
  await ask()
  await star.forceClose({})
  await ask()
  await ask()
  // The four are the unanswered one, the first `ask`, the one after the refusal and the one after
  // closing. The last `ask` uses the link that is there.
  expect(plugin.connect).toHaveBeenCalledTimes(4)
  vi.useRealTimers()
})

it('knows how the printer is from its events', async () => {
  const star = bind()
  const state = async () => starHealth((await star.getStatus({ portName: 'BT:mPOP' }))!).text[1]
  const seen = [await state()]
  for (const event of [
    'printerPaperEmpty',
    'printerCoverOpen',
    'printerCoverClose',
    'printerPaperReady',
    'unheard of',
  ]) {
    happen(event)
    seen.push(await state())
  }
  // Events add up in one status. Closing the cover therefore brings back the missing paper, and an
  // unknown event changes nothing.
  expect(seen).toEqual([
    'The Star printer is ready',
    'The Star printer is out of paper',
    'The Star printer is open',
    'The Star printer is out of paper',
    'The Star printer is ready',
    'The Star printer is ready',
  ])
})

it('tells at once that the reader is gone, and that there is no paper for what is being printed', async () => {
  const onStatus = vi.fn()
  // On an event the adapter passes its status on only if a port is stored, and it does so through
  // the shared `VelaStarprnt`, not a new printer.
  store.set('btport', 'BT:mPOP')
  VelaStarprnt.bind = bindOlderStar
  VelaStarprnt.init({ onStatus })
  VelaStarprnt.setCurrentPort('BT:mPOP')
  await VelaStarprnt.getStatus()
  happen('barcodeReaderDisconnect')
  await vi.waitFor(() => expect(onStatus.mock.lastCall![1]).toEqual({ barcodeConnected: false }))
  // The paper runs out during the job, which then fails without an error value, hence the
  // undefined below.
  plugin.printRawText.mockImplementationOnce((...given) => {
    happen('printerPaperEmpty')
    ;(given[4] as () => void)()
  })
  await expect(VelaStarprnt.printOnce({ text: 'test page' })).rejects.toBeUndefined()
  // The status gets through although a job was running, because the adapter hands out what it has
  // stored and doesn't ask the printer.
  await vi.waitFor(() => expect(onStatus.mock.lastCall![0]).toMatchObject({ paperEmpty: true }))
})

it('tells how the printer is in the words that staff know, and leaves shops’ names alone', async () => {
  const status = (await bind().getStatus({ portName: 'BT:mPOP' }))!
  const broken = { ...status, coverOpen: true, paperEmpty: true, drawerOpen: true }
  // Two statuses with four lines each give the first eight texts. Binding has put the adapter's
  // own words in place for these.
  const lines = [statusLines(status, true), statusLines(broken, false)].flatMap(Object.values)
  // 'No wrapping' isn't among those words, so its Chinese text stays as given.
  const shown = [...lines.map(([, zh, en]) => both(zh, en)), both('沒紙', 'No wrapping'), both('沒紙', '沒紙')]
  expect(shown.map(({ markup }) => />(.*)</.exec(markup)![1])).toEqual([
    '打印機機蓋正常',
    '熱敏紙正常',
    '現金抽屜關閉',
    'Barcode 掃描已連接',
    '打印機機蓋打開',
    '沒有熱敏紙',
    '現金抽屜打開',
    'Barcode 掃描已斷開',
    '沒紙',
    '沒紙',
  ])
})

it('hands on what the reader in the printer reads', () => {
  const read = vi.fn()
  bind().hear('barcodeData', read)
  happen('barcodeDataReceive', '4890000101014')
  // A drawer event reaches the same listener but isn't a barcode, so `read` gets one call.
  happen('cashDrawerOpen')
  expect(read.mock.calls).toEqual([[{ text: '4890000101014' }]])
})
