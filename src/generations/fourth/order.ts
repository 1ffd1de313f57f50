import type { Fields } from '../../lib/service/service.ts'
import type { CartLine } from '../../sale/types.ts'
import { olderLines } from '../classic/lines.ts'
import { order_requests as older } from '../classic/order.ts'

/** A customer who is no member counts as a member without a level. */
export const levelOf = ({ mem_id, lv_name }: Fields): unknown => (mem_id ? lv_name : '普通會員')

export const order_requests: typeof older = (order, cart) => older({ ...order, lv_name: levelOf(order) }, cart)

/** All that is known of a line here. Many servers take no more than a thousand fields at once, so a long cart needs few. */
const known = [
  ...['itemtype', 'item_id', 'stock_id', 'sub_sku', 'sub_barcode', 'item_name', 'sub_name', 'item_o_price'],
  ...['item_price', 'item_ptu', 'item_qty', 'item_img', 'item_inStock', 'item_subtotal', 'item_subototal'],
  ...['super_price', 'item_pt', 'item_price_nochg', 'item_subtotal_nochg'],
] as const

export const shortLines = olderLines((line: CartLine) =>
  Object.fromEntries(known.filter((name) => name in line).map((name) => [name, line[name]])),
)
