/*
 * Drives the Star printer through a fake of the app's earlier plug-in, and checks when the
 * connection is given up and taken back. The fake reports its state by `starPrntData` events on
 * timers, so the clock has to be moved on before each check.
 */
import { expect, it, vi } from 'vitest'
import type { Plugins } from '../devices/bridge.ts'
import * as devices from '../devices/index.ts'
import { VelaStarprnt } from '../devices/star/printer.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { useOlderStar } from './star-link.ts'

it('lets go of the printer while the app is in the background, but not in the middle of a receipt', async () => {
  vi.useFakeTimers()
  // Holds the callback that the plug-in gets with a receipt, so the test decides when printing
  // ends.
  let printed = () => {}
  const tell = (dataType: string) => window.dispatchEvent(Object.assign(new Event('starPrntData'), { dataType }))
  const plugin = {
    portDiscovery: vi.fn(),
    connect: vi.fn(() => void setTimeout(tell, 5, 'printerOnline')),
    disconnect: vi.fn(() => void setTimeout(tell, 0, 'printerOffline')),
    openCashDrawer: vi.fn(),
    printRawText: vi.fn((...given: unknown[]) => (printed = given[3] as () => void)),
  }
  const plugins: Partial<Plugins> = {}
  window.nativeBridge = { getPlatform: () => 'ios', plugins }
  Object.assign(pos, devices, { getplatform: () => 'iOS' })
  store.set('btport', 'BT:mPOP')
  useOlderStar()
  pos.index_v10_dom_ready_star()
  // The plug-in comes only after the page is ready.
  plugins.starprnt = plugin
  document.dispatchEvent(new Event('deviceready'))
  await vi.advanceTimersByTimeAsync(100)
  expect(plugin.connect).toHaveBeenCalledTimes(1)

  const happen = async (event: string) => {
    plugin.disconnect.mockClear()
    document.dispatchEvent(new Event(event))
    await vi.advanceTimersByTimeAsync(100)
  }
  // Not awaited yet: it stays unfinished until `printed` is called, and the first pause falls in
  // between.
  const receipt = VelaStarprnt.printOnce({ rawText: 'receipt' })
  await happen('pause')
  expect(plugin.disconnect).not.toHaveBeenCalled()
  printed()
  await receipt

  await happen('pause')
  expect(plugin.disconnect).toHaveBeenCalledOnce()
  await happen('resume')
  expect(plugin.connect).toHaveBeenLastCalledWith('BT:mPOP', 'StarPRNT', true, expect.any(Function))
  // Only `disconnect` is cleared before each event. The two calls are the first connection and the
  // one after `resume`.
  expect(plugin.connect).toHaveBeenCalledTimes(2)
})
