/*
 * Checks which receipts reach the printer, how they are grouped on paper, and when the drawer
 * opens. `pos.print_out` is replaced by a fake that runs the plan it is given and collects the
 * jobs in `printed`. The clock is faked, because a repeated receipt is held back only for a time.
 * What was printed lately is remembered inside the tested module and outlives a test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Job } from '../../devices/printer.ts'
import type { PrinterSettings } from '../../devices/receipts.ts'
import { pos } from '../../pos.ts'
import { print_voucher_receipts } from '../one-paper.ts'
import { print_order_receipts } from './receipts.ts'

const settings: PrinterSettings = {
  platform: 'iOS',
  eco: false,
  choice: '',
  network: false,
  sunmi: false,
  star: true,
  bluetooth: false,
  titles: ['Receipt', 'Copy'],
}
let printed: string[]
/**
 * A job becomes its text, with "+" at the end if it opens the drawer, so one string shows both.
 */
const print =
  (eco = false) =>
  async (plan: (settings: PrinterSettings) => Job[]) => {
    printed.push(...plan({ ...settings, eco }).map(({ text, drawer }) => text + (drawer ? '+' : '')))
  }

beforeEach(() => {
  printed = []
  vi.useFakeTimers()
  Object.assign(pos, { print_out: print() })
})

const sale = { setrand: 'abc123' }
const order = (number: string, text: string) => ({
  status: 300,
  print_mpos_head: { [number]: 'Shop ', [`${number}b`]: 'Shop ' },
  print_mpos: { [number]: ` ${text} `, [`${number}b`]: ' gift ' },
})

it('prints a copy of all receipts on one paper, and an order that is answered twice once', () => {
  const long = 'the same goods '.repeat(20)
  print_order_receipts(order('10001', `${long}1`), 2, sale)
  // Two copies make two papers, each with both receipts of the order, and only the last opens the
  // drawer. `splice(0)` also empties `printed`, so the next check sees only newer jobs.
  expect(printed.splice(0)).toEqual([`Shop Receipt ${long}1 Shop Receipt gift `, `Shop Copy ${long}1 Shop Copy gift +`])
  print_order_receipts(order('10001', `${long}1`), 2, sale)
  expect(printed).toEqual([])
  // The next consignor's receipt begins alike, or differs only in its number. The next customer's may be the very same.
  print_order_receipts(order('10001', `${long}2`), 1, sale)
  print_order_receipts(order('10002', `${long}2`), 1, sale)
  print_order_receipts(order('10002', `${long}2`), 1, { setrand: 'next' })
  expect(printed.splice(0)).toHaveLength(3)
  // A receipt is forgotten only when its time is less than now. At exactly 10,000 ms it would
  // still be held back, hence the extra millisecond.
  vi.advanceTimersByTime(10_001)
  print_order_receipts(order('10001', `${long}1`), 1, sale)
  expect(printed).toHaveLength(1)
})

it('opens the drawer once for a top-up, in eco mode too', () => {
  const reply = { status: 300, print_mpos: 'member', print_mpos2: 'shop' }
  print_voucher_receipts(reply, 'top_up_qrcode')
  expect(printed.splice(0)).toEqual(['member', 'shop+'])
  Object.assign(pos, { print_out: print(true) })
  print_voucher_receipts(reply, 'package')
  // In eco mode no text is left, yet one job remains to open the drawer.
  expect(printed).toEqual(['+'])
})
