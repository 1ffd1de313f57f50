import { lastOf } from '../lib/lists.ts'
import { inTurn } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import type { Fields, Reply } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import type { Job, Outcome, Road } from './printer.ts'
import { printers } from './printers.ts'
import type { VoucherCaller } from './receipt-ways.ts'
import {
  type PrinterSettings,
  planDrawer,
  planOrderReceipts,
  planTerminalReceipts,
  planVoucherReceipts,
  type ReceiptTexts,
  type TerminalTexts,
  type VoucherTexts,
} from './receipts.ts'
import { keepUnprinted, leftUnprinted, type Plan } from './unprinted.ts'

/** Tells staff that everything has printed. */
type Told = (printed: readonly Job[]) => void

const ofStar: Told = (printed) => {
  if (printed.some(({ road, text }) => road === 'star' && text)) dialog.toast(t('已成功打印', 'Successfully printed'))
}

function printerSettings(): PrinterSettings {
  return {
    platform: pos.getplatform(),
    eco: el('sel_eco').value === '1',
    choice: store.get('select_printer'),
    network: store.has('staripadd'),
    sunmi: !!printers.sunmi.health(),
    star: !!printers.star.health(),
    bluetooth: !!printers.bluetooth.health(),
    titles: [0, 1, 2].map((copy) => el(`receipt_title${copy}`).value),
  }
}

/** Has one printer do its jobs. If its driver throws, all of them count as failed. */
async function carryOut(road: Road, jobs: readonly Job[]): Promise<Outcome[]> {
  try {
    const outcomes = await printers[road].print(jobs)
    return jobs.map((_, at) => outcomes[at] ?? null)
  } catch (error) {
    console.error(`The driver of ${road} failed`, error)
    return jobs.map(() => t('打印機出錯', 'The printer failed'))
  }
}

interface Receipts {
  plan: Plan
  told?: Told | undefined
  /** The jobs of this try, and those that printed in an earlier one. */
  jobs: readonly Job[]
}

/** Receipts that didn't print. They are kept until they do, or until staff dismiss them or sign out. */
interface Unprinted extends Receipts {
  /** The jobs that have printed, or are still printing elsewhere. The next try leaves them out. */
  printed: readonly Job[]
  reason: string
}
let unprinted: Unprinted[] = []

/** The jobs without those that have printed already. */
function without(printed: readonly Job[], jobs: readonly Job[]): Job[] {
  const left = [...jobs]
  for (const { road, text } of printed) {
    const at = left.findIndex((job) => job.road === road && job.text === text)
    if (at >= 0) left.splice(at, 1)
  }
  return left
}

/** If two printers fail with the same receipts, staff see them as one entry. */
function keep(receipts: Receipts, failed: readonly Job[], reason: string): void {
  const before = unprinted.find(({ jobs }) => jobs === receipts.jobs)
  const printed = (before?.printed ?? receipts.jobs).filter((job) => !failed.includes(job))
  unprinted = [...unprinted.filter((one) => one !== before), { ...receipts, printed, reason }]
  showUnprinted()
}

function showUnprinted(): void {
  keepUnprinted(unprinted, printerSettings)
  const last = lastOf(unprinted)
  show('#unprinted', !!last)
  setText('#unprinted_reason', last?.reason ?? '')
  setText('#unprinted_count', unprinted.length > 1 ? `× ${unprinted.length}` : '')
}

/** The jobs for another try. They open no drawer: it opened at the first try, or staff have used its key. */
const again = (printed: readonly Job[], jobs: readonly Job[]): Job[] =>
  without(printed, jobs).flatMap(({ road, text }) => (text ? { road, text } : []))

/** Brings back the receipts that didn't print: staff load the page anew when a device misbehaves. */
export function restore_unprinted(): void {
  unprinted = leftUnprinted().map((left) => ({ ...left, jobs: [] }))
  showUnprinted()
}

/** The last sale: its codes, and functions that print its receipts again. A printer may lose a receipt without an error. */
let last: { codes: unknown[]; receipts: (() => unknown)[] } = { codes: [], receipts: [] }
let printsSale = false

/**
 * Prints receipts, and remembers how to print them again. A sale may print several times: payment slips, then its orders.
 * If none of the codes belongs to the last sale, a new sale begins.
 */
export function printSale<Printed>(print: () => Printed, ...ofSale: unknown[]): Printed {
  const codes = ofSale.length ? ofSale : [store.get('sale_code') || {}]
  if (!codes.some((code) => last.codes.includes(code))) last = { codes: [], receipts: [] }
  last.codes.push(...codes)
  printsSale = true
  try {
    return print()
  } finally {
    printsSale = false
  }
}

/** Remembers how to print a receipt of the last sale again. */
export const noteReceipt = (print: () => unknown): unknown => last.receipts.push(print)

/** Prints on one printer, and gives false if something went wrong. */
async function printOn(road: Road, jobs: readonly Job[], receipts: Receipts): Promise<boolean> {
  const outcomes = await carryOut(road, jobs)
  const failed = jobs.filter((_, at) => outcomes[at] !== null)
  const paper = failed.find(({ text }) => text)
  if (paper) {
    keep(receipts, failed, outcomes[jobs.indexOf(paper)]!)
    // The customer waits for the change: the drawer opens without the receipt, unless an earlier copy has opened it.
    if (failed.includes(jobs.find(({ drawer }) => drawer)!)) await carryOut(road, [{ road, text: '', drawer: true }])
  } else if (failed.length) {
    toast.error(t('開櫃失敗，請檢查打印機連線', 'The drawer did not open. Please check the printer'), 5000)
  }
  return !failed.length
}

/**
 * Plans receipts for the printers as they are now, and prints them while the sale goes on. Staff are told at once of those
 * that don't print, and can print them again, on another printer if they choose one.
 */
export async function print_out(plan: Plan, told: Told = ofStar, printed?: readonly Job[]): Promise<void> {
  // Even in eco mode, staff can print a receipt again.
  const settings = { ...printerSettings(), ...(printed && { eco: false }) }
  const planned = printed ? again(printed, plan(settings)) : plan(settings)
  if (printsSale) noteReceipt(() => printOnceMore(plan, told))
  if (planned.some(({ road, text }) => text && road !== 'none')) store.set('had_printer', '1')
  // In a browser that never had a printer, staff get no warning about missing receipts. In the app they do: its printer may
  // just not be connected yet.
  const isMissed = settings.platform !== 'browser' || store.has('had_printer')
  const jobs = planned.filter(({ unasked }) => isMissed || !unasked)
  const receipts = { plan, told, jobs: [...(printed ?? []), ...jobs] }
  const done = await Promise.all(
    [...new Set(jobs.map(({ road }) => road))].map((road) => {
      const own = jobs.filter((job) => job.road === road)
      printers[road].queued?.(own)
      // One queue for each printer: receipts of two customers never mix. Signing out waits for all queues.
      return inTurn(() => printOn(road, own, receipts), road)
    }),
  )
  if (!done.includes(false)) told(jobs)
}

export async function print_again(): Promise<void> {
  const missing = unprinted
  unprinted = []
  showUnprinted()
  await Promise.all(Object.values(printers).map((printer) => printer.health() ?? printer.find?.()))
  for (const { plan, told, printed } of missing) pos.print_out(plan, told, printed)
}

/** Prints all copies of a receipt again. That includes any missing ones, so the message about them goes. */
function printOnceMore(plan: Plan, told: Told): void {
  unprinted = unprinted.filter((one) => one.plan !== plan)
  showUnprinted()
  pos.print_out(plan, told, [])
}

/** For a receipt that never reached this device. */
export const tellWhereToReprint = (): void =>
  toast.info(
    t(
      '此裝置欠缺收據。有網絡時，銷售收據可從收銀機的訂單履歷補印。',
      'A receipt is missing on this device. With a network, a sale’s receipt can be printed from the till’s order history.',
    ),
    5000,
  )

export function print_last(): void {
  for (const print of last.receipts) print()
  if (!last.receipts.length) tellWhereToReprint()
}

export function forget_unprinted(): void {
  unprinted = []
  showUnprinted()
}

/** The receipts of a new order, in as many copies as staff have chosen. */
export function print_order_receipts(reply: Reply, copies: number, _order: Fields = {}): void {
  pos.print_out((settings) => planOrderReceipts(reply as ReceiptTexts, copies, settings))
}

/** The two receipts for a member's credit that was sold, spent or refunded. */
export function print_voucher_receipts(reply: Reply, caller: VoucherCaller): void {
  pos.print_out((settings) => planVoucherReceipts(reply as VoucherTexts, caller, settings))
}

/** The slips of what the payment terminal did. */
export function print_mpecr_receipts(reply: Reply, second: boolean): void {
  pos.print_out((settings) => planTerminalReceipts(reply as TerminalTexts, second, settings))
}

/** For a customer's payment that prints no receipt. */
export const open_drawer = (): Promise<void> => pos.print_out(planDrawer)

export const printRows: Row[] = [
  ['click', '#print_again', print_again],
  ['click', '#print_last', print_last],
  ['click', '#forget_unprinted', forget_unprinted],
]
