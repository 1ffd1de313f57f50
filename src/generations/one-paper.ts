import * as current from '../devices/receipt-ways.ts'
import type { ReceiptTexts, VoucherTexts, Way } from '../devices/receipts.ts'
import { planDrawer, planVoucherReceipts } from '../devices/receipts.ts'
import type { Reply } from '../lib/service/service.ts'
import { pos } from '../pos.ts'

/** How the older sales screens print: on the app's Star printer, one paper has a copy of each receipt of an order. */
export const orderWays = current.orderWays.map(
  (way): Way<ReceiptTexts> => (way.road === 'star' ? { ...way, papers: 'one a copy' } : way),
)

/** A top-up is paid at the till: the app's Star printer opens the drawer, even when it prints nothing. */
const withDrawer = (ways: readonly Way<VoucherTexts>[]) =>
  ways.map((way): Way<VoucherTexts> => (way.road === 'star' ? { ...way, drawer: 'at the end', instead: 'star' } : way))

const { package: ofPackage, top_up_qrcode, top_up_tel } = current.voucherWays
export const voucherWays = {
  ...current.voucherWays,
  package: withDrawer(ofPackage),
  top_up_qrcode: withDrawer(top_up_qrcode),
  top_up_tel: withDrawer(top_up_tel),
}

export function print_voucher_receipts(reply: Reply, caller: current.VoucherCaller): void {
  pos.print_out((settings) => planVoucherReceipts(reply as VoucherTexts, caller, settings, voucherWays))
}

export const open_drawer = (): Promise<void> =>
  pos.print_out((settings) => {
    const drawers = planDrawer(settings)
    return settings.star ? [...drawers, { road: 'star', text: '', drawer: true }] : drawers
  })
