import { changedValues } from '../../sale/cart.ts'
import { order_requests as classic } from '../classic/order.ts'

/** A line tells the points that all its pieces take. Whoever is no member has the level of members without one. */
export const order_requests: typeof classic = (order, cart) => {
  const cart_list = changedValues(cart, (line) => ({ ...line, item_ptu: line.item_ptu_total }))
  const lv_name = order.mem_id ? order.lv_name : '普通會員'
  return classic(order, cart).map((one) => ({ ...one, fields: { ...one.fields, cart_list, lv_name } }))
}
