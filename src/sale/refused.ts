import { cartIsPaidInto, countedPayments } from '../charges/ledger.ts'
import { sure } from '../lib/page/sure.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart, hasGoods, isGift, without } from './cart.ts'
import { cartSums } from './cart-sums.ts'
import { changeSale } from './sale.ts'
import type { Cart, RefusedOrder } from './types.ts'

const isThere = ({ cart: refused }: RefusedOrder, cart: Cart): boolean => {
  const sold = Object.entries(refused).filter(([, line]) => !isGift(line))
  return (
    sold.length > 0 && sold.every(([key, { item_qty }]) => Math.abs(cart[key]?.item_qty ?? 0) >= Math.abs(item_qty))
  )
}

/**
 * The part of a sale that was refused, or got no answer, while its goods are still in the cart. It is paid already, so
 * the next try sends the same lines and amounts again. Goods that were added since belong to the next sale. Gifts don't
 * count here: they are worked out anew with each change of the cart.
 */
export function refusedOrder(): RefusedOrder | undefined {
  const refused = store.get('refused_order') as RefusedOrder
  return isThere(refused, currentCart()) ? refused : undefined
}

/**
 * The cart without the lines that end with their member or their return. Goods that are paid for stay. And the cart is
 * never emptied while it holds money that was taken: that money would pay for the next customer's goods.
 */
export function withoutUnpaid(cart: Cart, leaves: (line: Cart[string], key: string) => boolean): Cart {
  const paid = refusedOrder()?.cart ?? {}
  const left = without(cart, (line, key) => leaves(line, key) && (isGift(line) || !(key in paid)))
  return hasGoods(left) || !cartIsPaidInto() ? left : cart
}

const paidGoods = [
  '購物車內有已付款、但仍未落單的商品，清空前請先退款給顧客。是否要清空？',
  'The cart has goods that are paid for but not ordered yet. Refund the customer first. Clear the cart?',
] as const
const refundedGoods = [
  '購物車內的退貨已退款、但仍未落單，清空前請先向顧客收回退款。是否要清空？',
  'The returned goods are refunded, but the order is not placed yet. Take the refund back from the customer first. Clear the cart?',
] as const

/**
 * Whether the cart may change to `after`. If that removes goods that are paid for, staff are asked whether the customer
 * got the money back. If not, `otherwise` decides.
 */
export function mayBecome(after: Cart, otherwise = () => true): boolean {
  const refused = refusedOrder()
  if (!refused || isThere(refused, after)) return otherwise()
  const [zh, en] = cartSums(Object.values(refused.cart)).net.subtotal < 0 ? refundedGoods : paidGoods
  if (!sure(zh, en)) return false
  store.remove('refused_order')
  changeSale({ givenUp: countedPayments() })
  pos.reset_payment()
  return true
}
