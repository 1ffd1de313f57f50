/*
 * Checks that a slip printed after `usePrinter` reaches the native plug-in with the cutting
 * command added. The bridge must be in place before the printer is set up and used.
 */
import { expect, it, vi } from 'vitest'
import { VelaStarprnt } from '../devices/star/printer.ts'
import { usePrinter } from './star.ts'

it('has each slip cut where the plug-in of the app does not cut by itself', async () => {
  const printRawStarprnt = vi.fn(async () => ({}))
  window.nativeBridge = { getPlatform: () => 'ios', plugins: { StarprntPlugin: { printRawStarprnt } as never } }
  usePrinter()
  VelaStarprnt.init()
  VelaStarprnt.setCurrentPort('BT:mPOP')
  await VelaStarprnt.printOnce({ rawText: 'slip' })
  expect(printRawStarprnt).toHaveBeenCalledWith({ portName: 'BT:mPOP', text: 'slip\x1bd\x03' })
})
