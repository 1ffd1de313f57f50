import { printable } from '../lib/page/texts.ts'
import type { Platform } from '../shell/platform.ts'
import type { Job, Road } from './printer.ts'
import { orderWays, terminalWays, type VoucherCaller, voucherWays } from './receipt-ways.ts'

/** Receipts by their keys; null where the service composed none. */
export type Texts = Record<string, string> | null

/** The receipts of an order, with the commands of each kind of printer. */
export interface ReceiptTexts {
  print_xprinter?: Texts
  print_other?: Texts
  /** The text before the copy's title. `print_mpos` has the rest, under the same key. */
  print_mpos_head?: Texts
  print_mpos?: Texts
}

/** The two receipts for a member's credit that was sold, spent or refunded: for Star printers, and for all others. */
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
  /** Eco mode: no paper, but a Star printer still opens its drawer. */
  eco: boolean
  /** `select_printer`: "1" USB Xprinter, "2" another USB printer, else the Star printer on the network. */
  choice: string
  /** The Star printer on the network has an address. */
  network: boolean
  /** The built-in printer of a Sunmi terminal is there. */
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

/** How one kind of receipt comes out of one kind of printer. Some screens have ways of their own. */
export interface Way<Reply> {
  road: Road
  /** Whether receipts go to this printer: to only one of USB and network, and to every other one that is connected. */
  takes(settings: PrinterSettings): boolean
  /** The receipts in a reply for this printer. Undefined if it never prints this kind, so that staff aren't warned. */
  receipts?(reply: Reply, settings: PrinterSettings): Receipt[]
  /** The commands that set the look of a copy's title. */
  look?: string
  /**
   * 'copy by copy' prints the first copy of all receipts, then the second copy. 'one a copy' puts all receipts of a copy on
   * one paper. If `papers` is missing, each receipt comes with all its copies.
   */
  papers?: 'copy by copy' | 'one a copy'
  /** When the drawer opens while receipts print. */
  drawer?: 'each paper' | 'each copy' | 'at the end'
  /** The printer whose drawer opens if there is nothing to print, as in eco mode. */
  instead?: Road
}

/** The papers for one printer, one after another. */
function papersOf<Reply>(way: Way<Reply>, receipts: readonly Receipt[], titles: readonly string[]): Job[] {
  const { road, look = '', papers, drawer } = way
  const copies = titles.map((title, copy) => {
    const texts = receipts.map(({ head = '', body }) => head + look + printable(title) + body)
    const sheets = papers === 'one a copy' ? [texts.join('')] : texts
    return sheets.map((text, at): Job => {
      const last = copy === titles.length - 1 && at === sheets.length - 1
      const opens = drawer === 'each paper' || (drawer === 'each copy' ? at === 0 : drawer && last)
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
  // If a connected printer never gets this kind of receipt, staff aren't warned that it is missing.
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

/** The two receipts for a member's credit, once and without a title. */
export const planVoucherReceipts = (
  reply: VoucherTexts,
  caller: VoucherCaller,
  settings: PrinterSettings,
  ways = voucherWays,
): Job[] => plan(ways[caller], reply, [''], settings)

/**
 * The slips of the payment terminal, once and without a title. Star printers print the second one only if `second` is true.
 * Without a printer, staff get no warning, since the terminal prints slips itself.
 */
export const planTerminalReceipts = (
  reply: TerminalTexts,
  second: boolean,
  settings: PrinterSettings,
  ways = terminalWays,
): Job[] =>
  plan(ways, second ? reply : { ...reply, print_mpos2: '' }, [''], settings).filter(({ road }) => road !== 'none')

/** A text that staff ask for. Each printer prints one copy, in eco mode too, and opens no drawer. */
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
