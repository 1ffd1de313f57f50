import { printable } from '../lib/texts.ts'
import type { Platform } from '../shell/platform.ts'
import type { Job, Road } from './printer.ts'

/** Receipts by their keys; null where the service composed none. */
type Texts = Record<string, string> | null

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

interface Receipt {
  head?: string
  body: string
}

/** What a kind of print does besides printing. */
interface Manner {
  roads: readonly Road[]
  /** Where the drawer opens with the receipts. */
  drawer: readonly Road[]
  /** Where receipts would go, and whose drawer opens while nothing is printed there. */
  instead: Partial<Record<Road, Road>>
}

const everywhere = ['usb', 'network', 'sunmi', 'star'] as const
const order: Manner = {
  roads: everywhere,
  drawer: ['network', 'star'],
  instead: { network: 'network', star: 'star' },
}
const terminal: Manner = { ...order, roads: ['usb', 'network', 'star'] }
const voucher: Manner = { roads: everywhere, drawer: ['network'], instead: { network: 'network' } }
const credit: Manner = { ...voucher, roads: ['usb', 'network', 'star'] }

const vouchers = {
  package: voucher,
  top_up_qrcode: voucher,
  top_up_tel: { ...voucher, instead: { network: 'network', star: 'older_star' } } satisfies Manner,
  credit,
  refund: credit,
}
export type VoucherCaller = keyof typeof vouchers

/** The commands that set the look of a copy's title, where the road wants any: double height, and on Star's also centred and plain. */
const titleLook: Partial<Record<Road, string>> = {
  usb: '\x1d!\x01',
  sunmi: '\x1d!\x01',
  network: '\x1bi\x01\x00\x1b\x1da\x01\x1bF\x1b5',
}

/** Every copy of one receipt before the next receipt, or one copy of every receipt before the next copy. */
function copies(road: Road, receipts: Receipt[], titles: readonly (string | null)[]): Job[] {
  const text = ({ head = '', body }: Receipt, title: string | null) =>
    title === null ? head + body : head + (titleLook[road] ?? '') + printable(title) + body
  const texts =
    road === 'usb' || road === 'sunmi'
      ? receipts.flatMap((receipt) => titles.map((title) => text(receipt, title)))
      : titles.flatMap((title) => receipts.map((receipt) => text(receipt, title)))
  return texts.map((text) => ({ road, text }))
}

/** Exactly one of USB and network, then whatever is attached besides. */
function roads({ platform, choice, network, sunmi, star }: PrinterSettings): Road[] {
  const usb = choice === '1' || choice === '2'
  return [
    ...(usb && platform === 'browser' ? ['usb' as const] : []),
    ...(!usb && network ? ['network' as const] : []),
    ...(sunmi ? ['sunmi' as const] : []),
    ...(star ? ['star' as const] : []),
  ]
}

function plan(
  manner: Manner,
  receipts: (road: Road) => Receipt[],
  titles: readonly (string | null)[],
  settings: PrinterSettings,
): Job[] {
  const attached = roads(settings)
  const jobs = attached.flatMap((road): Job[] => {
    if (!manner.roads.includes(road)) return []
    const silent = settings.eco || (road === 'network' && settings.platform !== 'browser')
    const wanted = silent ? [] : receipts(road).filter(({ body }) => body)
    const jobs = copies(road, wanted, titles)
    const instead = manner.instead[road]
    if (!jobs.length) return instead ? [{ road: instead, text: '', drawer: true }] : []
    if (!manner.drawer.includes(road)) return jobs
    const opens = (at: number) => (road === 'network' ? at % wanted.length === 0 : at === jobs.length - 1)
    return jobs.map((job, at) => (opens(at) ? { ...job, drawer: true } : job))
  })
  // Where the only printer never takes receipts of this kind, none is missing.
  const expected = !settings.eco && attached.every((road) => manner.roads.includes(road))
  return !expected || jobs.some(({ text }) => text) ? jobs : [...jobs, { road: 'none', text: 'receipt' }]
}

const bodies = (texts: Texts = {}): Receipt[] => Object.values(texts ?? {}).map((body) => ({ body }))

/** The receipts of an order, each in `amount` copies with their titles. */
export function planOrderReceipts(reply: ReceiptTexts, amount: number, settings: PrinterSettings): Job[] {
  const titles = Array.from({ length: amount }, (_, copy) => settings.titles[copy] ?? '')
  const receipts = (road: Road): Receipt[] => {
    if (road === 'sunmi' || (road === 'usb' && settings.choice === '1')) return bodies(reply.print_xprinter)
    if (road === 'usb') return bodies(reply.print_other)
    return Object.entries(reply.print_mpos ?? {}).map(([key, body]) => ({ head: reply.print_mpos_head?.[key], body }))
  }
  return plan(order, receipts, titles, settings)
}

/** The two receipts of a stored-value operation, once and without a title. */
export function planVoucherReceipts(reply: VoucherTexts, caller: VoucherCaller, settings: PrinterSettings): Job[] {
  const { print_mpos, print_mpos2, print_mpos3, print_mpos4 } = reply
  const receipts = (road: Road): Receipt[] =>
    (road === 'usb' || road === 'sunmi' ? [print_mpos3, print_mpos4] : [print_mpos, print_mpos2]).map((body = '') => ({
      body,
    }))
  return plan(vouchers[caller], receipts, [null], settings)
}

/** A text of its own for each road, printed once: on paper in eco mode too, and never with the drawer. */
export const planText =
  (textFor: (road: Road, settings: PrinterSettings) => string | undefined) =>
  (settings: PrinterSettings): Job[] => {
    const attached = roads(settings).filter((road) => road !== 'network' || settings.platform === 'browser')
    const jobs = attached.map((road): Job => ({ road, text: textFor(road, settings) ?? '' }))
    return jobs.length ? jobs : [{ road: 'none', text: 'text' }]
  }

/** The slips of the payment terminal, once and without a title. A settlement has one alone on Star printers. */
export function planTerminalReceipts(reply: TerminalTexts, second: boolean, settings: PrinterSettings): Job[] {
  const { print_xprinter1, print_xprinter2, print_other1, print_other2, print_mpos, print_mpos2 } = reply
  const usb = settings.choice === '1' ? [print_xprinter1, print_xprinter2] : [print_other1, print_other2]
  const receipts = (road: Road): Receipt[] =>
    (road === 'usb' ? usb : [print_mpos, second ? print_mpos2 : '']).map((body = '') => ({ body }))
  return plan(terminal, receipts, [null], settings)
}
