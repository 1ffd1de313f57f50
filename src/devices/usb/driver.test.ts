/*
 * Tests the USB driver against a fake print manager, whose link status and installed printers each
 * test sets through connect(). The driver keeps its manager and printer list in module variables,
 * so they outlast a test, and the setup before each one wires and connects anew. Outcomes are
 * checked together with what reached the manager's print.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { listen, pos } from '../../pos.ts'
import { desktopPrinterRows } from '../desktop-printers.ts'
import {
  installedPrinters,
  jspm_print,
  jspm_wiring,
  jspmWSStatus,
  on_jspm_status_changed,
  usbDriver,
} from './driver.ts'
import { loadManager, type PrintManager } from './manager.ts'

vi.mock('./manager.ts')

let installed: string[]
const print = vi.fn<PrintManager['print']>()
const manager: PrintManager = {
  auto_reconnect: false,
  websocket_status: 0,
  // Starting reports no status here: connect() calls the handler itself, as the manager would on a
  // change.
  start: () => {},
  getPrinters: async () => installed,
  print,
}
async function connect(status = 0, found = ['Kitchen', 'Counter', 'Labels']) {
  manager.websocket_status = status
  installed = found
  await on_jspm_status_changed()
}

beforeEach(async () => {
  // The driver calls these through pos, so they must be there before the wiring. This also takes
  // back the platform that a test has changed to iOS.
  Object.assign(pos, {
    getplatform: () => 'browser',
    show_printers: () => {},
    on_jspm_status_changed,
    jspmWSStatus,
    jspm_print,
  })
  print.mockReset().mockResolvedValue(undefined)
  vi.mocked(loadManager).mockResolvedValue(manager)
  store.set('installedPrinterName', 'Counter')
  store.set('installedPrinterName1', 'Labels')
  // Wiring comes first, since the status handler asks the loaded manager for its printers.
  await jspm_wiring()
  await connect()
})

it('sends receipts and labels each to its printer, also after the link was gone', async () => {
  await connect(1)
  // The order of the printers changes with the new link, which shows that they are found by their
  // stored names and not by position.
  await connect(0, ['Labels', 'Kitchen', 'Counter'])
  expect(await usbDriver.print([{ road: 'usb', text: '收據' }])).toEqual([null])
  expect(await jspm_print('標籤', 1)).toBeNull()
  expect(print.mock.calls.map(([job]) => job)).toEqual([
    { printer: 'Counter', text: '收據\x1bd\x03', codePage: 950 },
    { printer: 'Labels', text: '標籤\x1bd\x03', codePage: 936 },
  ])
})

it('finds a printer that was installed since, once staff look at the printers', async () => {
  put(document.body, html`<button id="starprnt"></button>`)
  listen(desktopPrinterRows)
  installed = ['Counter', 'New']
  el('starprnt').click()
  // The click hands back nothing to await, so the test polls until the new list has arrived.
  await vi.waitFor(() => expect(installedPrinters()).toContain('New'))
})

it.each([
  ['the program is closed', () => connect(1), 'not connected'],
  ['the program refuses the page', () => connect(2), 'JSPM has blocked this website!'],
  ['its user has not allowed the page yet', () => connect(3), 'allow this website'],
  ['the chosen printer was removed', () => connect(0, ['Kitchen']), 'Counter is not there'],
  ['the app has no such printers', () => (pos.getplatform = () => 'iOS'), 'on a computer'],
  ['the printer fails', () => print.mockRejectedValue(new Error('Out of paper')), 'Out of paper'],
])('tells when %s, and prints on no other printer', async (_, happens, told) => {
  await happens()
  const outcomes = await usbDriver.print([
    { road: 'usb', text: 'a' },
    { road: 'usb', text: 'b' },
  ])
  expect(outcomes).toEqual([expect.stringContaining(told), expect.stringContaining(told)])
  // Only in the last case does a job get as far as the manager. In the others the driver finds the
  // trouble first, so there are no calls, and every() holds for an empty list.
  expect(print.mock.calls.every(([{ printer }]) => printer === 'Counter')).toBe(true)
})
