import { starReceipts, type VoucherCaller } from '../../devices/receipt-ways.ts'
import {
  planOrderReceipts,
  planVoucherReceipts,
  type ReceiptTexts,
  type VoucherTexts,
  type Way,
} from '../../devices/receipts.ts'
import type { Fields, Reply } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'
import { orderWays, voucherWays } from '../one-paper.ts'
import { sendMails } from './mails.ts'

/** The app's Star printer opens the drawer with each paper: customers get their change before the last copy is out. */
const openAtOnce = <Reply>(ways: readonly Way<Reply>[]): Way<Reply>[] =>
  ways.map((way) => (way.drawer === 'at the end' ? { ...way, drawer: 'each paper' } : way))

/** The older services compose one text, for Star's printers. Other printers get it unchanged, with titles of normal size. */
const ways = openAtOnce(orderWays).map(({ look: _, ...way }) =>
  way.road === 'usb' ? { ...way, receipts: starReceipts } : way,
)

export function print_order_receipts(reply: Reply, copies: number, order: Fields = {}): void {
  pos.print_out((settings) => planOrderReceipts(reply as ReceiptTexts, copies, settings, ways))
  sendMails(reply, order)
}

export function print_voucher_receipts(reply: Reply, caller: VoucherCaller): void {
  const ways = { ...voucherWays, [caller]: openAtOnce(voucherWays[caller]) }
  pos.print_out((settings) => planVoucherReceipts(reply as VoucherTexts, caller, settings, ways))
}

/** Gives every printer the same text: a past order's receipt, a report, or the two receipts of a top-up. */
export function readAnswer(answer: { print_mpos?: unknown; print_mpos2?: unknown }): object {
  const { print_mpos: text, print_mpos2: second } = answer
  if (typeof text !== 'string') return answer
  return {
    print_mpos1: text,
    print_xprinter: text,
    print_other: text,
    print_mpos3: text,
    print_mpos4: second,
    ...answer,
  }
}
