import { cartIsPaidInto, countedPayments, openCharges, takenMoney } from '../charges/ledger.ts'
import { onDelivery } from '../checkout/payment.ts'
import { amount, amount_round, cents, sumCents } from '../lib/money.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { dropDiscounts } from '../promotions/sent-discounts.ts'
import { currentCart, hasGoods, isGift, without } from './cart.ts'
import { codeOfSale } from './code.ts'
import { changeSale } from './sale.ts'
import type { Cart, Numeric, UnplacedOrder } from './types.ts'

const isThere = (order: UnplacedOrder, cart: Cart): boolean => {
  const sold = Object.entries(order.cart).filter(([, line]) => !isGift(line))
  return (
    sold.length > 0 && sold.every(([key, { item_qty }]) => Math.abs(cart[key]?.item_qty ?? 0) >= Math.abs(item_qty))
  )
}

/**
 * The order in the cart that is paid for, but perhaps not placed: a part was refused, or no answer came. The next try sends the
 * same lines and amounts again, and goods that were added later belong to the next sale. Gifts don't matter here, as each
 * change of the cart works them out anew.
 */
export function unplacedOrder(): UnplacedOrder | undefined {
  const unplaced = store.get('refused_order') as UnplacedOrder
  return isThere(unplaced, currentCart()) ? unplaced : undefined
}

/**
 * The cart without lines that have to leave with their member or their return. Goods that are paid for stay. And the cart is
 * never emptied while it holds money that was taken: that money would pay for the next customer's goods.
 */
export function withoutUnpaid(cart: Cart, leaves: (line: Cart[string], key: string) => boolean): Cart {
  const paid = unplacedOrder()?.cart ?? {}
  const left = without(cart, (line, key) => leaves(line, key) && (isGift(line) || !(key in paid)))
  return hasGoods(left) || !cartIsPaidInto() ? left : cart
}

/** What was taken off some lines of a sale, in cents. */
const offOf = ({ off = {} }: UnplacedOrder, keys: readonly string[]): number =>
  keys.reduce((sum, key) => sum + (off[key] ?? 0), 0)

/**
 * One order has the discounts of the whole sale. So if the unplaced goods leave, the placed orders may have too much or too
 * little discount. Less than a dollar is only rounding.
 */
function leavesWrongDiscount(unplaced: UnplacedOrder): boolean {
  const hasDiscounts = Object.keys(unplaced.order.discount_info_array ?? {}).length > 0
  const others = Object.keys(unplaced.off ?? {}).filter((key) => !(key in unplaced.cart))
  return offOf(unplaced, hasDiscounts ? others : Object.keys(unplaced.cart)) >= 100
}

/**
 * What staff do about the money if the goods of an unplaced order leave the cart; empty if the customer has paid nothing. What
 * credit and the terminal took is refunded at the checkout.
 */
function refundOf(unplaced: UnplacedOrder): string {
  const { cart, order } = unplaced
  const prices = sumCents(Object.values(cart).map(({ item_subtotal }) => item_subtotal))
  const cost = cents(amount_round(amount(prices - offOf(unplaced, Object.keys(cart)))))
  const promised = cents((order.pay_array as Record<string, Numeric> | undefined)?.[onDelivery])
  const taken = takenMoney()
  const byHand = cost - promised - taken
  const money = (cents: number) => `$${amount(cents).toFixed(2)}`
  if (cost < 0)
    return t(
      `向顧客收回 ${money(-cost)}（如已退款，或已用來支付其他商品）`,
      `take ${money(-cost)} back from the customer if it was refunded or has paid for other goods`,
    )
  const refunds = [
    byHand > 0 && t(`退款 ${money(byHand)} 給顧客`, `refund ${money(byHand)} to the customer`),
    taken > 0 &&
      t(
        `在移除後於結帳畫面退回購物金或終端機的付款 ${money(taken)}`,
        `refund the voucher or terminal payment of ${money(taken)} in the checkout afterwards`,
      ),
  ]
  return refunds.filter(Boolean).join(t('，並', ', and '))
}

/** Goods of an unplaced order leave the cart: asks staff whether the customer has the money back. */
function isPaidBack(unplaced: UnplacedOrder, after: Cart): Promise<boolean> {
  const back = refundOf(unplaced)
  const question = unplaced.notPlaced
    ? t('購物車內有仍未落單的商品。', 'Some goods in the cart are not ordered yet.')
    : t(
        '未能確定購物車內的商品是否已落單。請先查看訂單履歷。如已有此訂單，請勿移除，並在結帳畫面按「已在訂單履歷找到此訂單」。',
        'It is not clear whether goods in the cart are ordered. Check the order history first. If the order is there, keep them, and tap “The order is in the history” in the checkout.',
      )
  const refund = unplaced.notPlaced
    ? t(`如要移除，請${back}。`, `If you remove them, ${back}.`)
    : t(`如沒有此訂單而要移除，請${back}。`, `If it is not there and you remove them, ${back}.`)
  const wrong = t(
    '此單其他商品的訂單已成立，但折扣便不正確：請在訂單履歷取消該訂單，再重新出售那些商品。',
    'The order for the other goods stands, but then has the wrong discount. Cancel it in the order history, and sell its goods again.',
  )
  const rest = t(
    '留在購物車的商品須另行付款，並且沒有該訂單的折扣。',
    'What stays in the cart must be paid for, without the discounts of that order.',
  )
  const parts = [
    question,
    back && refund,
    leavesWrongDiscount(unplaced) && wrong,
    hasGoods(after) && rest,
    t('是否移除？', 'Remove them?'),
  ]
  return agreedAllTheSame(parts.filter(Boolean).join('\n'))
}

/** The unplaced order whose goods would leave the cart if it became `after`. */
function leaving(after: Cart): UnplacedOrder | undefined {
  const unplaced = unplacedOrder()
  return unplaced && !isThere(unplaced, after) ? unplaced : undefined
}

/**
 * Whether the cart may change to `after`. If that removes goods that are paid for, staff are asked whether the customer
 * got the money back. If no paid goods leave, `otherwise` decides.
 */
export async function mayBecome(after: Cart, otherwise = async () => true): Promise<boolean> {
  const unplaced = leaving(after)
  if (!unplaced) return otherwise()
  if (!(await isPaidBack(unplaced, after))) return false
  store.remove('refused_order')
  changeSale({ givenUp: [...countedPayments(), ...openCharges().map(({ id }) => id)] })
  // What stays in the cart is a new sale: late money for the removed order must not pay for it.
  const code = store.get('sale_code')
  store.remove('sale_code')
  pos.recode_held_cart(code, codeOfSale())
  pos.show_open_charges()
  // If the removed order is placed after all, it has the discounts, so the cart loses them.
  if (!unplaced.notPlaced) {
    pos.list_orders_since(unplaced.sentOn)
    dropDiscounts()
    pos.updateAmount()
  }
  pos.reset_payment()
  return true
}

/** Changes a line without delay, as the next tap may follow. But if paid goods would leave the cart, staff are asked first. */
export async function changeTo(after: Cart, change: () => unknown): Promise<void> {
  if (!leaving(after) || (await mayBecome(after))) await change()
}
