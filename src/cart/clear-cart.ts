import { el } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { sure } from '../lib/sure.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { changeCart } from '../sale/cart.ts'
import { refusedOrder } from '../sale/refused.ts'
import { taps } from '../sale/taps.ts'
import type { CartLine } from '../sale/types.ts'

/** Ends a sale, whatever became of it: the cart is empty, and nothing reaches the next customer. 1 reprices as well. */
export function cleancart(type: 0 | 1 = 0): void {
  taps.settleAll()
  store.remove('show_cart_data')
  run([op.show_cart, op.reset_sale, op.show_discount_product_html])
  pos.clean_meminfo(type)
  if (el('sync_stock').value === '1') pos.download_product()
}

export function on_cleancart_click(): void {
  if (pos.holds_credit()) return
  const [zh, en]: [string, string] = refusedOrder()
    ? [
        '購物車內有已付款、但仍未落單的商品，清空前請先退款給顧客。是否要清空？',
        'There are goods in the cart that are paid for and not ordered yet. Refund the customer first. Clear the cart?',
      ]
    : ['是否要清空購物車的內容嗎？', 'Do you want to clear the contents of your shopping cart?']
  if (sure(zh, en)) pos.cleancart()
}

const paidWithPoints = ({ item_ptu, item_ptu_total, pt_use_val }: CartLine) =>
  item_ptu > 0 || item_ptu_total > 0 || Number(pt_use_val) === 1

/** Leaves the return of an order; 1 takes the lines paid with points out too. */
export function remove_return_product(type: 0 | 1 = 0): void {
  changeCart((cart) => {
    for (const [key, line] of Object.entries(cart)) {
      if (key.startsWith('B-') || (type === 1 && paidWithPoints(line))) delete cart[key]
    }
  })
  for (const id of ['other_fee_val', 'return_order_id']) el(id).value = '0'
  run([op.show_cart, op.updateAmount])
}

export const clearCartRows: Row[] = [['click', '#cleancart', op.on_cleancart_click]]
