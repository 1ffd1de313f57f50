import { expect, it, vi } from 'vitest'
import type { PrinterSettings } from '../devices/receipts.ts'
import { pos } from '../pos.ts'
import { goprnt, planSlips } from './print.ts'

const none = { platform: 'Android', network: false, star: false, bluetooth: false } as PrinterSettings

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
  told!([
    { road: 'star', text: 'b' },
    { road: 'bluetooth', text: 'a' },
    { road: 'bluetooth', text: 'b' },
  ])
  expect(document.querySelector('.toast')!.textContent).toContain(': 2 × label')
})
