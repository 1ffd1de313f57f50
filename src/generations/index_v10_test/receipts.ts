import { planOrderReceipts, type ReceiptTexts } from '../../devices/receipts.ts'
import type { Fields, Reply } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'
import { orderWays } from '../one-paper.ts'

/** Receipts printed lately, by sale and text. Until the time beside it, the same receipt isn't printed again. */
const recent = new Map<string, number>()

/** The service may answer for one order twice. Receipts that staff print again don't come through here. */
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
