/*
 * Catches the plan that the print functions hand to `pos.print_out` and runs it with fixed printer
 * settings, so that no device is needed. Each case prints once, and its plan is then run twice:
 * with paper and with `eco`.
 */
import { beforeEach, expect, it } from 'vitest'
import type { VoucherCaller } from '../../devices/receipt-ways.ts'
import type { PrinterSettings } from '../../devices/receipts.ts'
import type { Plan } from '../../devices/unprinted.ts'
import { pos } from '../../pos.ts'
import { print_order_receipts, print_voucher_receipts } from './receipts.ts'

const inApp: PrinterSettings = {
  platform: 'iOS',
  eco: false,
  choice: '',
  network: false,
  sunmi: false,
  star: true,
  bluetooth: false,
  titles: ['Receipt', 'Copy'],
}
let planned: Plan

// `planned` holds the latest plan alone, so a case must call `print` before `sent`.
beforeEach(() => {
  Object.assign(pos, { print_out: (plan: Plan) => (planned = plan) })
})

/** What the printer is sent; `+` stands for the drawer. */
const sent = (eco: boolean) => planned({ ...inApp, eco }).map(({ text, drawer }) => text + (drawer ? '+' : ''))

/**
 * The spaces show where the title goes: between the head and the body of each part. 'a ' +
 * 'Receipt' + ' tea ' + 'b ' + 'Receipt' + ' gift' gives the first paper. Without `mail_to`,
 * `sendMails` has no order to go through and sends nothing.
 */
const sale = { print_mpos_head: { 1: 'a ', 2: 'b ' }, print_mpos: { 1: ' tea ', 2: ' gift' } }
const voucher = (caller: VoucherCaller) => () =>
  print_voucher_receipts({ status: 300, print_mpos: 'member', print_mpos2: 'shop' }, caller)

it.each<[string, () => void, string[], string[]]>([
  [
    'a sale',
    () => print_order_receipts({ status: 300, ...sale }, 2),
    ['a Receipt tea b Receipt gift+', 'a Copy tea b Copy gift+'],
    ['+'],
  ],
  ['a recharge', voucher('package'), ['member+', 'shop+'], ['+']],
  ['credit that is used, which is no cash', voucher('credit'), ['member', 'shop'], []],
])('the drawer opens with the first paper and each after it, or without any, for %s', (_, print, papers, eco) => {
  print()
  // With `eco`, a lone '+' is an entry without text that still opens the drawer; an empty list
  // means that nothing is sent at all.
  expect([sent(false), sent(true)]).toEqual([papers, eco])
})
