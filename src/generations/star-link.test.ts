import { expect, it, vi } from 'vitest'
import * as devices from '../devices/index.ts'
import { VelaStarprnt } from '../devices/star/printer.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { useOlderStar } from './star-link.ts'

it('lets go of the printer while the app is put aside, but not in the middle of a receipt', async () => {
  vi.useFakeTimers()
  let printed = () => {}
  const plugin = {
    connect: vi.fn(async () => {}),
    disconnect: vi.fn(async () => {}),
    discover: async () => [],
    openCashDrawer: async () => {},
    printRawText: () => new Promise<void>((done) => (printed = done)),
  }
  window.nativeBridge = { getPlatform: () => 'ios', plugins: { starprnt: plugin } }
  Object.assign(pos, devices, { getplatform: () => 'iOS' })
  store.set('btport', 'BT:mPOP')
  useOlderStar()
  await pos.index_v10_dom_ready_star()
  expect(plugin.connect).toHaveBeenCalledTimes(1)

  const happen = async (event: string) => {
    plugin.disconnect.mockClear()
    document.dispatchEvent(new Event(event))
    await vi.advanceTimersByTimeAsync(100)
  }
  const receipt = VelaStarprnt.printOnce({ rawText: 'receipt' })
  await happen('pause')
  expect(plugin.disconnect).not.toHaveBeenCalled()
  printed()
  await receipt

  await happen('pause')
  expect(plugin.disconnect).toHaveBeenCalledOnce()
  await happen('resume')
  expect(plugin.connect).toHaveBeenLastCalledWith('BT:mPOP', 'StarPRNT', true)
  expect(plugin.connect).toHaveBeenCalledTimes(2)
})
