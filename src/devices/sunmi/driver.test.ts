import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import type { Job } from '../printer.ts'

const receipt: Job = { road: 'sunmi', text: '收據' }
/** The printer takes whatever it is sent. Only its state tells whether that came out. */
const printer = {
  bindService: vi.fn(async () => ({})),
  getPrinterModel: vi.fn(async () => ({ model: 'T2' })),
  updatePrinterState: vi.fn(async () => ({ code: 1, status: 'Normal' })),
  sendRAWData: vi.fn(async () => ({})),
}
const empty = { code: 4, status: 'Out of paper' }
let driver: typeof import('./driver.ts').sunmiDriver

beforeEach(async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  for (const method of Object.values(printer)) method.mockReset()
  put(document.body, html`<p id="sunmi_print_hint"></p>`)
  window.nativeBridge = { getPlatform: () => 'android', plugins: { SunmiPrinter: printer } }
  // The module remembers the printer until the page ends: each test needs a new one.
  vi.resetModules()
  const { pos } = await import('../../pos.ts')
  Object.assign(pos, { show_printers: () => {}, onSunmiPrintQueueDone: () => {}, handlePosBarcode: () => {} })
  driver = (await import('./driver.ts')).sunmiDriver
})
afterEach(() => void vi.useRealTimers())

async function print(): Promise<unknown> {
  const outcomes = driver.print([receipt])
  await vi.runAllTimersAsync()
  return outcomes
}

it('sends nothing to a printer without paper', async () => {
  printer.updatePrinterState.mockResolvedValueOnce(empty)
  expect(await print()).toEqual(['Out of paper'])
  expect(printer.sendRAWData).not.toHaveBeenCalled()
  expect(await print()).toEqual([null])
})

it.each([
  { code: '1', status: '正常' },
  { code: 2, status: 'Preparing' },
  { code: 7, status: '' },
])('prints once in a state of which nothing bad is known: %j', async (state) => {
  printer.updatePrinterState.mockResolvedValue(state as never)
  expect(await print()).toEqual([null])
  expect(printer.sendRAWData).toHaveBeenCalledOnce()
})

it('tells that the paper ran out while a receipt was printed', async () => {
  printer.sendRAWData.mockImplementationOnce(async () => printer.updatePrinterState.mockResolvedValueOnce(empty))
  expect(await print()).toEqual(['Out of paper'])
})

it('finds a printer that was still asleep when the page started', async () => {
  const { sunmi_dom_ready } = await import('./start-up.ts')
  printer.getPrinterModel.mockRejectedValueOnce({ message: 'not available' }).mockResolvedValueOnce({ model: '' })
  await sunmi_dom_ready()
  await vi.advanceTimersByTimeAsync(1000)
  expect(driver.health()).toBeNull()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(driver.health()).toMatchObject({ ready: true })
})

it('prints a test page although the printer says nothing about itself', async () => {
  const { sunmiTestPrint } = await import('./printer.ts')
  printer.getPrinterModel.mockImplementation(() => new Promise(() => {}))
  const printed = sunmiTestPrint()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(printer.sendRAWData).toHaveBeenCalledOnce()
  await printed
})
