import { on_vchg_voucher_btn_click, search_voucher } from '../../credit/top-up.ts'
import { targets } from '../../input/scan-target.ts'
import { modal } from '../../lib/page/modal.ts'
import { el } from '../../lib/page/page.ts'
import { pos } from '../../pos.ts'

/** Whether credit was just sold, and staff still see the credit packages, with no dialog over them. */
function hasJustSold(): boolean {
  const packages = el('voucher')
  return !el('pickuparea_voucher').hidden && !!packages.offsetParent && !packages.closest('[inert]')
}

let last = ''

/** Sells the chosen credit package to the member whose code was scanned, if staff agree. */
async function recharge(code: string): Promise<void> {
  // After a recharge, a member may buy goods, or leave the card on the barcode reader. For a second recharge, staff tap 確認 first.
  if (code === last && hasJustSold()) {
    // This code must not stay for the next member's recharge.
    el('voucher_add_qrcode').value = ''
    if (!modal.isOpen('voucher_buy_Modal')) pos.sell_scanned(code)
    return
  }
  last = code
  on_vchg_voucher_btn_click()
  await search_voucher()
}

/** The same package is often sold again. It stays chosen, so the next member only has to be scanned. */
export const rechargeNext = (): void =>
  void Object.assign(targets.voucher_add_qrcode!, { take: recharge, stays: hasJustSold })
