import type { order_requests as currentRequests } from '../../checkout/submit.ts'
import type { Fields } from '../../lib/service/service.ts'
import type { Cart } from '../../sale/types.ts'
import { keepTypedAddress } from '../classic/mails.ts'
import { levelOf } from '../fourth/order.ts'
import { olderCart } from './lines.ts'
import { discountOf } from './one-discount.ts'

/** The fields of an order, in the sequence in which they are sent. */
const fields =
  'shop_id setshop checkoutprice pay_array voucher_array discount_type disval discount cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel'

/** One order for the whole cart, with its one discount. */
export const order_requests: typeof currentRequests = (order, cart: Cart) => {
  keepTypedAddress(order)
  const { discount_amount, discount_type, disval } = discountOf(order)
  const all: Fields = {
    ...order,
    lv_name: levelOf(order),
    checkoutprice: Number(order.checkoutprice).toFixed(1),
    // Kind 2 means a level's discount, or no discount at all.
    discount_type: Number(disval) && ['0', '1'].includes(String(discount_type)) ? discount_type : '2',
    disval,
    discount: discount_amount,
    cart_list: olderCart(cart),
  }
  const own = Object.fromEntries(fields.split(' ').map((name) => [name, all[name]]))
  return [{ todo: 'checkout_pos_v2', fields: own, lines: cart }]
}
