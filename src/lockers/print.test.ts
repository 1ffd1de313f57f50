/*
 * Tests how slips become print jobs, how the toast counts them and which ones are printed again.
 * The first test calls planSlips alone, the second hands a result to the callback that goprnt
 * gives to pos.print_out, and the third runs the real print_out with a fake Bluetooth printer.
 */
import { expect, it, vi } from 'vitest'
import { print_last, print_out } from '../devices/print.ts'
import { printers } from '../devices/printers.ts'
import type { PrinterSettings } from '../devices/receipts.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { goprnt, planSlips } from './print.ts'

const none = { platform: 'Android', network: false, star: false, bluetooth: false } as PrinterSettings

// In the app case the network printer is skipped, which leaves no road, so planSlips falls back to
// Bluetooth.
it.each<[string, Partial<PrinterSettings>, string[]]>([
  ['a browser', { platform: 'browser', network: true }, ['network a', 'network b']],
  ['the app, which has no way to the network printer', { network: true }, ['bluetooth a', 'bluetooth b']],
  ['two printers', { star: true, bluetooth: true }, ['star a', 'star b', 'bluetooth a', 'bluetooth b']],
])('prints from %s', (_, settings, jobs) => {
  expect(planSlips(['a', 'b'], { ...none, ...settings }).map(({ road, text }) => `${road} ${text}`)).toEqual(jobs)
})

it('tells how many slips came out, also if one of two printers had printed some before', () => {
  pos.print_out = vi.fn()
  goprnt(['a', 'b'], ['標籤', 'label'])
  const [, told] = vi.mocked(pos.print_out).mock.calls[0]!
  // These are three jobs but only two different texts, a and b, so the toast must say 2.
  told!([
    { road: 'star', text: 'b' },
    { road: 'bluetooth', text: 'a' },
    { road: 'bluetooth', text: 'b' },
  ])
  expect(document.querySelector('.toast')!.textContent).toContain(': 2 × label')
})

it('prints only the last slip again, though a sale is open on the sales screen', async () => {
  Object.assign(pos, { getplatform: () => 'Android', print_out })
  store.set('sale_code', 'S1')
  const print = vi.fn(async () => [null])
  printers.bluetooth = { health: () => null, print }
  await goprnt(['a'], ['標籤', 'label'])
  await goprnt(['b'], ['標籤', 'label'])
  // Forget the calls for a and b, so that the expectation sees only what print_last causes.
  print.mockClear()
  print_last()
  await vi.waitFor(() => expect(print.mock.calls).toEqual([[[{ road: 'bluetooth', text: 'b' }]]]))
})
