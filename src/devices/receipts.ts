import { printable } from '../lib/page/texts.ts'
import type { Platform } from '../shell/platform.ts'
import type { Job, Road } from './printer.ts'
import { orderWays, terminalWays, type VoucherCaller, voucherWays } from './receipt-ways.ts'

/** Receipts by their keys; null where the service composed none. */
export type Texts = Record<string, string> | null

/** The printer texts of a reply: each receipt in the language of each kind of printer. An order has one entry for each receipt. */
export interface ReceiptTexts {
  print_xprinter?: Texts
  print_other?: Texts
  /** Stands before the copy's title, `print_mpos` of the same key after it. */
  print_mpos_head?: Texts
  print_mpos?: Texts
}

/** The two receipts of a stored-value operation, for Star printers and for all others. */
export interface VoucherTexts {
  print_mpos?: string
  print_mpos2?: string
  print_mpos3?: string
  print_mpos4?: string
}

/** The slips of what the payment terminal did: the customer's and the shop's, for each kind of printer. */
export interface TerminalTexts {
  print_xprinter1?: string
  print_xprinter2?: string
  print_other1?: string
  print_other2?: string
  print_mpos?: string
  print_mpos2?: string
}

/** Where receipts can go, and what the staff have set for them. */
export interface PrinterSettings {
  platform: Platform
  /** Eco mode: no paper, but the drawer still opens. */
  eco: boolean
  /** `select_printer`: "1" USB Xprinter, "2" another USB printer, else the Star printer on the network. */
  choice: string
  /** The Star printer on the network has an address. */
  network: boolean
  /** The terminal's own printer is there. */
  sunmi: boolean
  /** A Star printer is connected to the app's plug-in. */
  star: boolean
  /** The app can reach Bluetooth printers, and one was connected. */
  bluetooth: boolean
  /** The title of each copy. */
  titles: readonly string[]
}

export interface Receipt {
  /** Stands before the copy's title. */
  head?: string | undefined
  body: string
}

/** How receipts of one kind come out on one road. A screen that prints otherwise has another table of them. */
export interface Way<Reply> {
  road: Road
  /** Exactly one of USB and network, then whatever is attached besides. */
  takes(settings: PrinterSettings): boolean
  /** What is printed there of a reply. Without it, receipts of this kind never go there, and none is missing. */
  receipts?(reply: Reply, settings: PrinterSettings): Receipt[]
  /** The commands that set the look of a copy's title. */
  look?: string
  /** One copy of every receipt before the next copy, or all of a copy on one paper. Else all copies of a receipt come together. */
  papers?: 'copy by copy' | 'one a copy'
  /** Where the drawer opens with the receipts. */
  drawer?: 'each copy' | 'at the end'
  /** Whose drawer opens while nothing is printed there. */
  instead?: Road
}

/** The papers of one road, one after another. */
function papersOf<Reply>(way: Way<Reply>, receipts: readonly Receipt[], titles: readonly string[]): Job[] {
  const { road, look = '', papers, drawer } = way
  const copies = titles.map((title, copy) => {
    const texts = receipts.map(({ head = '', body }) => head + look + printable(title) + body)
    const sheets = papers === 'one a copy' ? [texts.join('')] : texts
    return sheets.map((text, at): Job => {
      const last = copy === titles.length - 1 && at === sheets.length - 1
      const opens = drawer === 'each copy' ? at === 0 : drawer && last
      return opens ? { road, text, drawer: true } : { road, text }
    })
  })
  return papers ? copies.flat() : receipts.flatMap((_, at) => copies.map((copy) => copy[at]!))
}

function plan<Reply>(ways: readonly Way<Reply>[], reply: Reply, titles: readonly string[], settings: PrinterSettings) {
  const open = ways.filter(({ takes }) => takes(settings))
  const jobs = open.flatMap((way): Job[] => {
    const receipts = settings.eco ? [] : (way.receipts?.(reply, settings) ?? []).filter(({ body }) => body)
    if (receipts.length) return papersOf(way, receipts, titles)
    return way.instead ? [{ road: way.instead, text: '', drawer: true }] : []
  })
  // Where the only printer never takes receipts of this kind, none is missing.
  const expected = !settings.eco && open.every(({ receipts }) => receipts)
  return !expected || jobs.some(({ text }) => text)
    ? jobs
    : [...jobs, { road: 'none', text: 'receipt', unasked: true } as const]
}

/** The receipts of an order, each in `amount` copies with their titles. */
export function planOrderReceipts(reply: ReceiptTexts, amount: number, settings: PrinterSettings, ways = orderWays) {
  const titles = Array.from({ length: amount }, (_, copy) => settings.titles[copy] ?? '')
  return plan(ways, reply, titles, settings)
}

/** The two receipts of a stored-value operation, once and without a title. */
export const planVoucherReceipts = (
  reply: VoucherTexts,
  caller: VoucherCaller,
  settings: PrinterSettings,
  ways = voucherWays,
): Job[] => plan(ways[caller], reply, [''], settings)

/**
 * The slips of the payment terminal, once and without a title. A settlement has one alone on Star printers. Where there
 * is no printer none is missing: the terminal has its own.
 */
export const planTerminalReceipts = (
  reply: TerminalTexts,
  second: boolean,
  settings: PrinterSettings,
  ways = terminalWays,
): Job[] =>
  plan(ways, second ? reply : { ...reply, print_mpos2: '' }, [''], settings).filter(({ road }) => road !== 'none')

/** A text of its own for each road, printed once: on paper in eco mode too, and never with the drawer. */
export const planText =
  (
    textFor: (road: Road, settings: PrinterSettings) => string | undefined,
    ways: readonly Pick<Way<never>, 'road' | 'takes'>[] = orderWays,
  ) =>
  (settings: PrinterSettings): Job[] => {
    const attached = ways
      .filter(({ road, takes }) => takes(settings) && (road !== 'network' || settings.platform === 'browser'))
      .map(({ road }): Job => ({ road, text: textFor(road, settings) ?? '' }))
    return attached.length ? attached.filter(({ text }) => text) : [{ road: 'none', text: 'text' }]
  }

/** Opens the drawer of the Star printer on the network, unless a USB Xprinter is in use. */
export const planDrawer = ({ platform, choice, network }: PrinterSettings): Job[] =>
  platform === 'browser' && choice !== '1' && network ? [{ road: 'network', text: '', drawer: true }] : []
