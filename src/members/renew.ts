import { amountOf, isForOpenSale, openCharges, takenMoney } from '../charges/ledger.ts'
import { cents, sumCents } from '../lib/money.ts'
import { service } from '../lib/service/service.ts'
import { newest } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import { changeSale, memberId, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { Member } from '../sale/types.ts'
import { unplacedOrder } from '../sale/unplaced.ts'
import { renewLevel } from './level.ts'

/** The commands that may change a member's credit, points or level. */
const moving = new Set([
  ...['search_qrcode_v2', 'use_voucher_tel', 'return_checkout_voucher'],
  ...['checkout_voucher_v2', 'search_voucher_tel', 'add_voucher_user_qrcode', 'add_voucher_user_tel'],
  ...['chgpayway', 'chgpayway2', 'refundpayway', 'refund_voucher', 'order_order_status_pos', 'order_order_status_pos2'],
  'pt_auto_save_add',
])

const levelOf = ({ lv_name, lv_off0, lv_off1, lv_off2, lv_off3 }: Member): string =>
  [lv_name, lv_off0, lv_off1, lv_off2, lv_off3].join()

/** Whether payments, even unconfirmed ones, exceed what the sale costs at the new level's prices. */
function isOverpaid(): boolean {
  const maybe = openCharges().filter(isForOpenSale).map(amountOf)
  const [before, soon] = [currentCart(), pos.price_cart(currentCart())]
  const off = Object.keys(before).map((key) => cents(before[key]!.item_subtotal) - cents(soon[key]!.item_subtotal))
  const least = off.reduce((price, one) => price - Math.max(0, one), cents(pos.add_up().grand))
  return takenMoney() + sumCents(maybe) > Math.max(0, least)
}

/**
 * Loads the sale's member anew, without another welcome. Discounts that staff have typed stay. If the customer has already
 * paid more than the sale costs at a new level's prices, that level waits.
 *
 * Without an answer, it is asked again before the payment. Staff may have to check the credit at once, so the page also asks by
 * itself, after `waited` milliseconds. Nobody expects the price to change then, so a new level waits.
 */
async function renew(id: string, waited = 0): Promise<void> {
  if (memberId() !== id) return
  const isNewest = newest('renewal')
  const reply = await service.post<Member>('nqrc_myid', { search: id }, { quiet: true })
  if (!isNewest()) return
  if (reply.lost) {
    renewLater(saleWork.askAgain, id)
    const next = Math.min(waited * 2 || 3000, 12_000)
    setTimeout(() => isNewest() && renew(id, next), next)
  }
  if (memberId() !== id || String(reply.user_id) !== id) return
  const [before, member] = [sale.member!, reply as Member]
  const { total_sum, now_pt } = member
  changeSale({ member })
  if (levelOf(member) !== levelOf(before)) {
    renewLevel()
    if (waited || unplacedOrder() || isOverpaid()) {
      changeSale({ member: { ...before, total_sum, now_pt } })
      renewLevel()
      renewLater(saleWork.askAgain, id)
    } else pos.update_cart()
  }
  store.set('now_pt', now_pt)
  pos.show_buyer()
  pos.updateAmount()
}

const renewLater = (when: typeof saleWork.postpone, id: string): void =>
  when('the member’s credit, points and level', () => saleWork.add(renew(id)))

/** Loads the member again a moment later, and only once if staff change several orders in a row. */
export function renew_member(): void {
  if (memberId()) renewLater(saleWork.postpone, memberId())
}

/** After a command that may have changed the member's credit, points or level, loads the member again for the right prices. */
export function watch_member(): void {
  service.done = (todo) => {
    if (moving.has(todo)) renew_member()
    // Load the member again before payment: the order needs the phone that the member now types on the display.
    if (memberId() && todo === 'chkuserfn') renewLater(saleWork.askAgain, memberId())
  }
}
