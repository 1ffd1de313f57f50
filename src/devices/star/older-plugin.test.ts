import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pos } from '../../pos.ts'
import { bindOlderStar } from './older-plugin.ts'
import { starHealth } from './status.ts'

const plugin = {
  discover: vi.fn(async () => []),
  connect: vi.fn(async () => {}),
  disconnect: vi.fn(async () => {}),
  printRawText: vi.fn(async (..._: unknown[]) => {}),
  openCashDrawer: vi.fn(async () => {}),
}
const happen = (dataType: string, data?: string) =>
  window.dispatchEvent(new CustomEvent('starPrntData', { detail: { dataType, data } }))

beforeEach(() => {
  window.nativeBridge = { getPlatform: () => 'ios', plugins: { starprnt: plugin } }
})
afterEach(() => {
  vi.clearAllMocks()
  delete window.nativeBridge
})

it.each([
  ['iOS', 'TCP:192.168.1.50', 'StarLine'],
  ['Android', 'TCP:192.168.1.50', 'StarPRNT'],
  ['iOS', 'BT:mPOP', 'StarPRNT'],
] as const)('on %s, prints on %s over one connection, which is made in %s', async (platform, portName, emulation) => {
  pos.getplatform = () => platform
  const star = bindOlderStar(
    () => {},
    () => {},
  )!
  await Promise.all([star.getStatus({ portName }), star.startBarcodeListener({ portName })])
  await star.printRawStarprnt({ portName, text: 'receipt' })
  await star.openDrawer({ portName })
  expect(plugin.connect.mock.calls).toEqual([[portName, emulation, true]])
  const paper = { text: 'receipt', fontSize: 20, paperWidth: 384, cutReceipt: 'true', openCashDrawer: 'false' }
  expect(plugin.printRawText.mock.calls).toEqual([[null, 'StarPRNT', paper]])
  expect(plugin.openCashDrawer.mock.calls).toEqual([[null, 'StarPRNT']])
})

it('connects again to a printer that did not answer, or was let go', async () => {
  const star = bindOlderStar(
    () => {},
    () => {},
  )!
  const port = { portName: 'BT:mPOP' }
  plugin.connect.mockRejectedValueOnce({ errorMessage: 'Request timed out' })
  await expect(star.getStatus(port)).rejects.toMatchObject({ errorMessage: 'Request timed out' })
  await star.getStatus(port)
  await star.forceClose({})
  await star.getStatus(port)
  expect(plugin.connect).toHaveBeenCalledTimes(3)
})

it('knows how the printer is from what it was told', async () => {
  const changed = vi.fn()
  const star = bindOlderStar(() => {}, changed)!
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
  expect(seen).toEqual([
    'The Star printer is ready',
    'The Star printer is out of paper',
    'The Star printer is open',
    'The Star printer is out of paper',
    'The Star printer is ready',
    'The Star printer is ready',
  ])
  expect(changed).toHaveBeenCalledTimes(4)
})

it('hands on what the reader in the printer reads', () => {
  const read = vi.fn()
  bindOlderStar(
    () => {},
    () => {},
  )!.listen!('barcodeData', read)
  happen('barcodeDataReceive', '4890000101014')
  happen('cashDrawerOpen')
  expect(read.mock.calls).toEqual([[{ text: '4890000101014' }]])
})
