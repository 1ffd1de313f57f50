/*
 * Checks the planners as plain functions: settings and a reply go in, a list of jobs comes out,
 * and no driver runs. The settings of each case are spread from a few shared objects, and `read`
 * turns every job into a short string, so one comparison covers road, text, order and drawer.
 */
import { describe, expect, it } from 'vitest'
import type { Job } from './printer.ts'
import { starReceipts, type VoucherCaller } from './receipt-ways.ts'
import {
  type PrinterSettings,
  planOrderReceipts,
  planTerminalReceipts,
  planText,
  planVoucherReceipts,
} from './receipts.ts'

/**
 * The base has no printer at all, so a case shows only what it adds. Its three titles are enough
 * for the largest number of copies asked for below.
 */
const browser: PrinterSettings = {
  platform: 'browser',
  eco: false,
  choice: '',
  network: false,
  sunmi: false,
  star: false,
  bluetooth: false,
  titles: ['Receipt', '商戶存根', '內部使用'],
}
/**
 * `network` is true as well, to show that a USB choice wins over a network printer that has an
 * address.
 */
const usb = { ...browser, choice: '1', network: true }
const network = { ...browser, choice: '0', network: true }
const terminal: PrinterSettings = { ...browser, platform: 'Android', sunmi: true }
const star: PrinterSettings = { ...browser, platform: 'iOS', star: true }

/** A plan as a person reads it; `+` stands for the drawer. */
const read = (jobs: Job[]) => jobs.map(({ road, text, drawer }) => `${road} ${text}${drawer ? '+' : ''}`)

/**
 * Key 8 is written before 3 on purpose: whole-number keys are read in ascending order, so the
 * expected jobs begin with 3. The spaces in heads and bodies show where the title is set in.
 */
const ofOrder = {
  print_xprinter: { '8': 'x8', '3': 'x3' },
  print_other: { '8': 'o8', '3': 'o3' },
  print_mpos_head: { '8': 'h8 ', '3': 'h3 ' },
  print_mpos: { '8': ' m8', '3': ' m3' },
}
/**
 * The same strings as in the ways, spelled with hex escapes only. They are repeated here rather
 * than imported, so a change to a command there fails these cases.
 */
const look = { escPos: '\x1d\x21\x01', star: '\x1b\x69\x01\x00\x1b\x1d\x61\x01\x1b\x46\x1b\x35' }

describe('order receipts', () => {
  // Each row has a name, settings, the number of copies and the expected jobs. In eco mode no
  // `none` job is expected, because missing paper is then intended; what remains are the drawers
  // of ways with `instead`.
  it.each<[string, PrinterSettings, number, string[]]>([
    [
      'USB: receipt by receipt',
      usb,
      3,
      ['x3', 'x8'].flatMap((body) => browser.titles.map((title) => `usb ${look.escPos}${title}${body}`)),
    ],
    ['another USB printer', { ...usb, choice: '2' }, 1, ['o3', 'o8'].map((body) => `usb ${look.escPos}Receipt${body}`)],
    [
      'network: copy by copy, the drawer with each copy',
      network,
      3,
      browser.titles.flatMap((title) => [`network h3 ${look.star}${title} m3+`, `network h8 ${look.star}${title} m8`]),
    ],
    [
      "the terminal's own printer: receipt by receipt",
      terminal,
      2,
      ['x3', 'x8'].flatMap((body) => ['Receipt', '商戶存根'].map((title) => `sunmi ${look.escPos}${title}${body}`)),
    ],
    [
      "the app's Star printer: copy by copy, the drawer once at the end",
      star,
      2,
      ['star h3 Receipt m3', 'star h8 Receipt m8', 'star h3 商戶存根 m3', 'star h8 商戶存根 m8+'],
    ],
    ['no printer at all', browser, 1, ['none receipt']],
    ['a USB choice made in a browser means nothing in the app', { ...usb, platform: 'iOS' }, 1, ['none receipt']],
    [
      'a network printer known to an app opens its drawer only',
      { ...network, platform: 'iOS' },
      1,
      ['network +', 'none receipt'],
    ],
    ['eco mode, USB', { ...usb, eco: true }, 1, []],
    ['eco mode, network', { ...network, eco: true }, 3, ['network +']],
    ['eco mode, terminal and Star', { ...terminal, star: true, eco: true }, 1, ['star +']],
  ])('%s', (_, settings, copies, jobs) => {
    expect(read(planOrderReceipts(ofOrder, copies, settings))).toEqual(jobs)
  })

  it('prints what the reply has, and keeps commands in a title away from the printer', () => {
    // Receipt 2 has an empty body and is dropped; receipt 1 has no head and prints without one.
    // The control characters leave the title but the letter between them stays, hence "ApB".
    const reply = { print_mpos: { '1': 'm', '2': '' } }
    const settings = { ...network, titles: ['A\x1bp\x00B'] }
    expect(read(planOrderReceipts(reply, 1, settings))).toEqual([`network ${look.star}ApBm+`])
    // With nothing to print, `instead` still opens the drawer, and as no job has any text, the
    // `none` job follows.
    expect(read(planOrderReceipts({}, 1, settings))).toEqual(['network +', 'none receipt'])
    // The null takes away Sunmi's texts only. Star still prints its two receipts, and because
    // these have text, no `none` job is added.
    const without = { ...ofOrder, print_xprinter: null }
    expect(read(planOrderReceipts(without, 1, { ...terminal, star: true }))).toHaveLength(2)
  })
})

it('prints on the printers of an older sales screen what that screen prints there', () => {
  const titles = ['', ''].map((_, copy) => `收據 ${copy + 1}`)
  // The last argument takes the place of `orderWays`, as a screen with ways of its own would pass
  // it.
  const jobs = planOrderReceipts(ofOrder, 2, { ...star, titles }, [
    { road: 'older_star', takes: () => true, receipts: starReceipts, papers: 'one a copy', drawer: 'at the end' },
  ])
  // Each paper joins both receipts, and the title is repeated within each of them. Only the last
  // paper opens the drawer.
  expect(read(jobs)).toEqual(['older_star h3 收據 1 m3h8 收據 1 m8', 'older_star h3 收據 2 m3h8 收據 2 m8+'])
})

it('prints a text of its own on each printer, and opens no drawer where there is none', () => {
  // Undefined for Star drops its job, while Sunmi prints in spite of eco mode. In the app a
  // network printer doesn't count as attached, so the second case ends with the `none` job.
  const text = planText((road) => (road === 'star' ? undefined : 'report'))
  expect(read(text({ ...terminal, star: true, eco: true }))).toEqual(['sunmi report'])
  expect(read(text({ ...network, platform: 'iOS' }))).toEqual(['none text'])
})

describe('voucher receipts', () => {
  // Texts that begin with "s" are for Star and network printers, those with "e" for USB and Sunmi,
  // so a mix-up shows in the result.
  const reply = { print_mpos: 's1', print_mpos2: 's2', print_mpos3: 'e1', print_mpos4: 'e2' }
  it.each<[string, VoucherCaller, PrinterSettings, string[]]>([
    ['USB', 'package', { ...usb, choice: '2' }, ['usb e1', 'usb e2']],
    ['network', 'credit', network, ['network s1+', 'network s2']],
    [
      'both printers of a terminal',
      'top_up_tel',
      { ...terminal, star: true },
      ['sunmi e1', 'sunmi e2', 'star s1', 'star s2'],
    ],
    ['stored credit leaves the terminal out', 'refund', { ...terminal, star: true }, ['star s1', 'star s2']],
    ['a terminal alone misses nothing then', 'credit', terminal, []],
    ['stored credit without any printer', 'credit', browser, ['none receipt']],
    ['eco mode, network', 'package', { ...network, eco: true }, ['network +']],
    ['eco mode, Star', 'top_up_qrcode', { ...star, eco: true }, []],
    ['eco mode, a top-up by phone', 'top_up_tel', { ...star, eco: true }, ['older_star +']],
  ])('%s', (_, caller, settings, jobs) => {
    expect(read(planVoucherReceipts(reply, caller, settings))).toEqual(jobs)
  })
})

// The third field is `second`. When it is false, the first slip is also the last paper, so the
// drawer opens with "s1" instead of "s2".
it.each<[string, PrinterSettings, boolean, string[]]>([
  ['USB', usb, true, ['usb x1', 'usb x2']],
  ['Star, both', { ...terminal, star: true }, true, ['star s1', 'star s2+']],
  ['Star, of a settlement', star, false, ['star s1+']],
  ["a Sunmi terminal's own printer takes none", terminal, true, []],
])('slips of the payment terminal: %s', (_, settings, second, jobs) => {
  const reply = { print_xprinter1: 'x1', print_xprinter2: 'x2', print_mpos: 's1', print_mpos2: 's2' }
  expect(read(planTerminalReceipts(reply, second, settings))).toEqual(jobs)
})
