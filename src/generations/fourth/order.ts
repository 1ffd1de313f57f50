import type { Fields } from '../../lib/service/service.ts'
import { order_requests as older } from '../classic/order.ts'

/** A customer who is no member counts as a member without a level. */
export const levelOf = ({ mem_id, lv_name }: Fields): unknown => (mem_id ? lv_name : '普通會員')

export const order_requests: typeof older = (order, cart) => older({ ...order, lv_name: levelOf(order) }, cart)
