import { order_requests as older } from '../classic/line-points.ts'

/** Whoever is no member has the level of members without one. */
export const order_requests: typeof older = (order, cart) =>
  older({ ...order, lv_name: order.mem_id ? order.lv_name : '普通會員' }, cart)
