import { expect, it } from 'vitest'
import type { PrinterSettings } from '../devices/receipts.ts'
import { planSlips } from './print.ts'

const none = { platform: 'Android', network: false, star: false, bluetooth: false } as PrinterSettings

it.each<[string, Partial<PrinterSettings>, string[]]>([
  ['a browser', { platform: 'browser', network: true }, ['network a', 'network b']],
  ['the app, which has no way to the network printer', { network: true }, ['none a', 'none b']],
  ['two printers', { star: true, bluetooth: true }, ['star a', 'star b', 'bluetooth a', 'bluetooth b']],
])('prints from %s', (_, settings, jobs) => {
  expect(planSlips(['a', 'b'], { ...none, ...settings }).map(({ road, text }) => `${road} ${text}`)).toEqual(jobs)
})
