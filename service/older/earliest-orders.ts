import type { StockRecord } from '../../src/sale/types.ts'
import { type Answer, type Call, text } from '../command.ts'
import { commands } from '../commands.ts'
import type { Fields, Value } from '../form.ts'
import { change } from '../orders/order-book.ts'
import { ordersOfSale } from '../orders/orders.ts'
import { shops } from '../store.ts'
import { mails } from './mails.ts'
import { missingFields, pick } from './older.ts'

/** The fields of a product in the current sales screen's orders. */
export const productOf = (stock: StockRecord): object => ({
  ...pick('item_id item_name item_name_en sub_name sub_name_en sub_sku sub_barcode', stock),
  stock_id: stock.id,
  item_img: stock.main_photo,
})

/** Takes an order from the first two generations of sales screens. `lines` and `discount` are converted already. */
export function takeOrder(call: Call, lines: [key: string, line: object][], discount: Fields): Answer {
  const { shop_id, mem_email, mem_tel } = call.fields
  const fields: Fields = {
    ...call.fields,
    cart_list: Object.fromEntries(lines) as Value,
    discount_info_array: { 0: discount as Value },
    other_fee: '0',
    // The oldest screens send a member's login name in brackets behind the phone number.
    mem_tel: text(mem_tel).replace(/ \(.*/, ''),
    warehouse_id: shops.find((one) => one.shop_id === shop_id)?.warehouse_id ?? '',
  }
  const sale = { ...missingFields.checkout_pos_v4!({ ...call, fields }), ...fields }
  const answer = commands.checkout_pos_v4!.run({ ...call, fields: sale })
  if (answer.status !== 300) return answer
  for (const order of ordersOfSale(call.shop, sale)) change(order, { legacy: true })
  const [heads, bodies] = [answer.print_mpos_head, answer.print_mpos] as Record<string, string>[]
  const print_mpos = Object.fromEntries(Object.entries(bodies!).map(([no, body]) => [no, heads![no] + body]))
  return { status: 300, print_mpos, ...mails(answer, text(mem_email)) }
}
