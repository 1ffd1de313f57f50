import { withoutSold } from '../checkout/order.ts'
import { goods, mayOrder, readSale, spendPayments, submitOnce } from '../checkout/submit.ts'
import { noteReceipt, printSale } from '../devices/print.ts'
import { parsed } from '../lib/lists.ts'
import { warn } from '../lib/page/sure.ts'
import { StoreFull } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import { codeOfSale } from '../sale/code.ts'
import { saleWork } from '../sale/sale-work.ts'
import { offlineOrder } from './order.ts'
import { append, boxesOf, offlineOrders, type Sent } from './queue.ts'
import { print_offline_order } from './receipt.ts'

async function queue(): Promise<void> {
  if (!(await mayOrder(async () => ({ status: 300, ok: true })))) return

  const [sale, code] = [readSale(), codeOfSale()]
  const order = offlineOrder(sale.order, goods(), new Date())
  // If this order was sent before the network failed, the service may have it, though no answer came.
  const sent = sale.notPlaced ? [] : boxesOf(order).map(([box]): [string, Sent] => [box, 'unanswered'])
  const terminals = parsed<Record<string, Record<string, string>>>(sale.order.use_macaupass_ecr_payment_array)
  try {
    await append(order, { sent: Object.fromEntries(sent), sentOn: sale.sentOn, terminals })
  } catch (error) {
    console.error('The order could not be kept', error)
    const [zh, en] =
      error instanceof StoreFull
        ? [
            '請上傳離線訂單或刪除暫存清單以騰出空間，然後再次落單。',
            'Make room by uploading offline orders or deleting held orders, then check out again.',
          ]
        : ['請再次落單；若仍未成功，請改用其他裝置。', 'Check out again. If that fails too, use another device.']
    warn(
      `此裝置未能保存訂單，尚未落單，商品仍在購物車內。${zh}`,
      `This device could not keep the order, so it was not placed. The goods are still in the cart. ${en}`,
    )
    return
  }
  // During the checkout, staff may have scanned goods for the next customer. Those stay in the cart.
  await saleWork.answered()
  spendPayments(sale.order)
  pos.order_accepted(sale, withoutSold(currentCart(), order.cart_list))
  const place = offlineOrders().length - 1
  printSale(() => noteReceipt(() => print_offline_order(place)), code)
  pos.show_offline_state()
}

/** Ends a sale without a network. It stays on this device until staff upload it. */
export const on_gogocheckoutbtn_offline_click = (): Promise<void> => submitOnce(queue)

export const offlineCheckoutRows: Row[] = [['click', '#gogocheckoutbtn_offline', op.on_gogocheckoutbtn_offline_click]]
