import * as current from '../../devices/receipt-ways.ts'
import type { ReceiptTexts, VoucherTexts, Way } from '../../devices/receipts.ts'
import { planDrawer, planOrderReceipts, planVoucherReceipts } from '../../devices/receipts.ts'
import type { Fields, Reply } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'

/** On the app's Star printer all receipts of an order come on one paper. */
const orderWays = current.orderWays.map(
  (way): Way<ReceiptTexts> => (way.road === 'star' ? { ...way, papers: 'one a copy' } : way),
)

/** Whoever tops up pays at the till: the app's Star printer opens the drawer, also when it prints nothing. */
const withDrawer = (ways: readonly Way<VoucherTexts>[]) =>
  ways.map((way): Way<VoucherTexts> => (way.road === 'star' ? { ...way, drawer: 'at the end', instead: 'star' } : way))

const { package: ofPackage, top_up_qrcode, top_up_tel } = current.voucherWays
const voucherWays = {
  ...current.voucherWays,
  package: withDrawer(ofPackage),
  top_up_qrcode: withDrawer(top_up_qrcode),
  top_up_tel: withDrawer(top_up_tel),
}

/** What was printed of late, by its sale and its whole text, until when it counts as the same. */
const recent = new Map<string, number>()

/** The service may answer for one order twice. What its staff ask for again takes another road. */
function seenRecently({ print_mpos_head, print_mpos }: ReceiptTexts, { setrand }: Fields): boolean {
  const now = Date.now()
  for (const [text, until] of recent) if (until < now) recent.delete(text)
  const text = JSON.stringify([setrand, print_mpos_head, print_mpos])
  const seen = recent.has(text)
  if (!seen && print_mpos) recent.set(text, now + 10_000)
  return seen
}

export function print_order_receipts(reply: Reply, copies: number, sale: Fields = {}): void {
  if (seenRecently(reply as ReceiptTexts, sale)) return
  pos.print_out((settings) => planOrderReceipts(reply as ReceiptTexts, copies, settings, orderWays))
}

export function print_voucher_receipts(reply: Reply, caller: current.VoucherCaller): void {
  pos.print_out((settings) => planVoucherReceipts(reply as VoucherTexts, caller, settings, voucherWays))
}

export const open_drawer = (): Promise<void> =>
  pos.print_out((settings) => {
    const drawers = planDrawer(settings)
    return settings.star ? [...drawers, { road: 'star', text: '', drawer: true }] : drawers
  })
