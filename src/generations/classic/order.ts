import type { order_requests as currentRequests } from '../../checkout/submit.ts'
import type { Fields } from '../../lib/service/service.ts'
import type { Cart } from '../../sale/types.ts'
import { keepTypedAddress } from './mails.ts'

/**
 * For older services, kind 2 means the discount of a member's level, or no discount at all. If a coupon has replaced the
 * discount, the kind stays empty.
 */
const isOfLevel = ({ discount_type, disval }: Fields): boolean =>
  discount_type === '3' || (discount_type !== '' && !Number(disval))

const asOlder = (discounts: unknown): Fields =>
  Object.fromEntries(
    Object.entries(discounts as Record<string, Fields>).map(([type, discount]) => [
      type,
      isOfLevel(discount) ? { ...discount, discount_type: '2' } : discount,
    ]),
  )

/** One order for the whole cart, even with consignors' goods. */
export const order_requests: typeof currentRequests = (order, cart: Cart) => {
  keepTypedAddress(order)
  const fields = {
    ...order,
    checkoutprice: Number(order.checkoutprice).toFixed(1),
    cart_list: cart,
    discount_info_array: asOlder(order.discount_info_array),
  }
  return [{ todo: 'checkout_pos_v4', fields, lines: cart }]
}
