import { order_requests as older } from '../classic/line-points.ts'

/** A customer who is no member counts as a member without a level. */
export const order_requests: typeof older = (order, cart) =>
  older({ ...order, lv_name: order.mem_id ? order.lv_name : '普通會員' }, cart)
