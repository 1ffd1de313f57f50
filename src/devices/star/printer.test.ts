import { beforeEach, describe, expect, it, vi } from 'vitest'
import { productLines } from './display.ts'
import { type StarCallbacks, StarPrinter } from './printer.ts'

/** What the plug-in was asked, and how it answers: at once and well unless a test says otherwise. */
const asked = vi.fn(async (_method: string, _options: Record<string, unknown>): Promise<unknown> => ({}))
const listeners = new Map<string, (event: Record<string, unknown>) => void>()
const sent = (method: string) => asked.mock.calls.filter(([name]) => name === method).map(([, options]) => options.text)

function connected(callbacks: StarCallbacks = {}): StarPrinter {
  const printer = new StarPrinter()
  printer.init(callbacks)
  printer.setCurrentPort('BT:1')
  return printer
}

beforeEach(() => {
  asked.mockReset().mockResolvedValue({})
  vi.spyOn(console, 'info').mockImplementation(() => {})
  window.nativeBridge = {
    getPlatform: () => 'ios',
    plugins: {},
    call: (_, method, options) => asked(method, options as Record<string, unknown>) as never,
    listen: (_, event, callback) => void listeners.set(event, callback),
  }
})

it.each([
  [['TCP:1', 'BT:1', 'BT:2'], 'BT:1'],
  [['USB:1', 'TCP:1'], 'TCP:1'],
  [['USB:2', 'USB:1'], 'USB:2'],
  [[], 'BT:1'],
])('of the printers %j it takes %s', async (names, port) => {
  const printer = connected()
  asked.mockResolvedValueOnce({ ports: names.map((portName) => ({ portName, modelName: 'mPOP' })) })
  await printer.discoverAndSelect()
  expect(printer.getCurrentPort()).toBe(port)
})

it.each([
  ['again for its reader that has refused', () => Promise.reject({ errorMessage: 'Printer is in use' }), 2],
  ['once for one that may listen, though it never answered', () => new Promise(() => {}), 1],
])('asks the printer %s', async (_, answer, times) => {
  vi.useFakeTimers()
  const printer = connected()
  asked.mockImplementationOnce(answer)
  const refused = expect(printer.enableBarcode()).rejects.toBeDefined()
  await vi.advanceTimersByTimeAsync(11_000)
  await refused
  await printer.enableBarcode()
  expect(asked).toHaveBeenCalledTimes(times)
  vi.useRealTimers()
})

describe('printing', () => {
  it('tells each caller of its own job', async () => {
    const printer = connected()
    asked.mockRejectedValueOnce({ errorMessage: 'Paper jam' })
    const [first, second] = [printer.printOnce({ rawText: 'a' }), printer.printOnce({ rawText: 'b' })]
    await expect(first).rejects.toEqual({ errorMessage: 'Paper jam' })
    await expect(second).resolves.toBeUndefined()
    expect(sent('printRawStarprnt')).toEqual(['a', 'b'])
  })

  it('takes a receipt without text for nothing to print, not for a test page', async () => {
    await connected().printOnce({ rawText: ' \n' })
    expect(asked).not.toHaveBeenCalled()
  })

  it('counts a receipt as printed though the drawer stays shut', async () => {
    const printer = connected()
    asked.mockResolvedValueOnce({}).mockRejectedValueOnce({ message: 'No drawer' })
    await printer.printOnce({ rawText: 'a', openDrawer: true })
    expect(asked.mock.calls.map(([method]) => method)).toEqual(['printRawStarprnt', 'openDrawer'])
  })

  it('waits for another till, and then prints and opens the drawer', async () => {
    vi.useFakeTimers()
    asked
      .mockRejectedValueOnce({ errorMessage: 'Printer is in use' })
      .mockResolvedValueOnce({})
      .mockRejectedValueOnce({ message: 'The printer is busy' })
    const printed = connected().printOnce({ rawText: 'a', openDrawer: true })
    await vi.advanceTimersByTimeAsync(4000)
    await printed
    const methods = ['printRawStarprnt', 'printRawStarprnt', 'openDrawer', 'openDrawer']
    expect(asked.mock.calls.map(([method]) => method)).toEqual(methods)
    vi.useRealTimers()
  })

  it('prints nothing more on a printer that staff have let go while another till used it', async () => {
    vi.useFakeTimers()
    asked.mockRejectedValueOnce({ errorMessage: 'Printer is in use' })
    const printer = connected()
    const printed = expect(printer.printOnce({ rawText: 'a' })).rejects.toHaveProperty(
      'errorMessage',
      'Printer is in use',
    )
    await vi.advanceTimersByTimeAsync(1000)
    await printer.forceClose()
    await vi.advanceTimersByTimeAsync(2000)
    await printed
    expect(sent('printRawStarprnt')).toEqual(['a'])
    vi.useRealTimers()
  })

  it('goes on after a printer that never answered', async () => {
    vi.useFakeTimers()
    const printer = connected()
    asked.mockReturnValueOnce(new Promise(() => {}))
    const first = expect(printer.printOnce({ rawText: 'a' })).rejects.toThrow('does not answer')
    const second = printer.printOnce({ rawText: 'b' })
    await vi.advanceTimersByTimeAsync(30_000)
    await first
    await second
    vi.useRealTimers()
  })

  it('drops what waits when the printer is let go, and says so', async () => {
    const printer = connected()
    let finish = (_?: unknown) => {}
    asked.mockReturnValueOnce(new Promise((done) => (finish = done)))
    const [first, second] = [printer.printOnce({ rawText: 'a' }), printer.printOnce({ rawText: 'b' })]
    await vi.waitFor(() => expect(asked).toHaveBeenCalled())
    await printer.forceClose()
    finish()
    await first
    await expect(second).rejects.toThrow('disconnected')
    await expect(printer.printOnce({ rawText: 'c' })).rejects.toThrow('No printer selected')
    expect(sent('printRawStarprnt')).toEqual(['a'])
  })

  it('keeps receipts and scanned codes out of the log', async () => {
    const onLog = vi.fn()
    const printer = connected({ onLog })
    await printer.printOnce({ rawText: 'RECEIPT 4111' })
    listeners.get('barcodeData')!({ text: 'MEMBER 4111' })
    expect(onLog.mock.calls.join()).toContain('條碼掃描')
    expect(onLog.mock.calls.join()).not.toContain('4111')
  })
})

it('forgets what a printer says about itself once another one is chosen', async () => {
  const onStatus = vi.fn()
  const printer = connected({ onStatus })
  const late = printer.getStatus()
  printer.setCurrentPort('BT:2')
  await expect(late).rejects.not.toThrow('Not opened')
  expect(onStatus).not.toHaveBeenCalled()
  await printer.getStatus()
  expect(onStatus).toHaveBeenCalledOnce()
})

it('hears the reader from the plug-in where the bridge passes on no events', () => {
  const onBarcode = vi.fn()
  const listen = (event: string, told: (event: object) => void) => event === 'barcodeData' && told({ text: '489' })
  const { listen: _, ...bridge } = window.nativeBridge!
  window.nativeBridge = { ...bridge, plugins: { StarprntPlugin: { listen } as never } }
  connected({ onBarcode })
  expect(onBarcode.mock.calls).toEqual([[{ text: '489' }]])
})

it('survives callbacks that fail', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const onStatus = () => {
    throw new Error('no such element')
  }
  await expect(connected({ onStatus }).getStatus()).resolves.toMatchObject({ extra: {} })
})

it.each([
  ['一二三四五六七八九十', 12.5, 'MOP', '一二三四五六七八九', 'MOP 12.50'],
  ['ABCDEFGHIJKLMNOPQRSTUVWXYZ', '7.125 each', undefined, 'ABCDEFGHIJKLMNOPQR', 'HKD 7.13'],
  ['ABCDEFGHIJKLMNOPQ茶X', 'free', '', 'ABCDEFGHIJKLMNOPQ', 'HKD 0.00'],
  ['Tea\x1b\x07 cup', undefined, 'MOP', 'Tea cup', 'MOP 0.00'],
])('shows the product %j', (name, price, currency, line1, line2) => {
  expect(productLines(name, price, currency)).toEqual([line1, line2])
})
