import 'fake-indexeddb/auto'
import type { OfflineOrder } from './order.ts'

/** A sale paid in cash, with one product for each number in `boxes`. */
export const order = (setrand: string, ...boxes: number[]): OfflineOrder =>
  ({
    setrand,
    order_date: '2025-3-7 9:5:3',
    order_id_offline_key: '202537',
    checkoutprice: '68.00',
    pay_array: { 現金支付: '68.0' },
    voucher_array: '',
    cart_list: Object.fromEntries(
      boxes.map((box_id) => [`A-${box_id}`, { item_name: `茶 ${box_id}`, item_qty: 1, box_id }]),
    ),
  }) as object as OfflineOrder
