/*
 * Answers requests to ship orders: it looks up a receiver, gives orders a waybill and makes the
 * text of a label. The handlers find orders by the number in the request and read them through
 * `standing`; `makeWaybill` also writes, through `change`. A `kavo_id` of `0` means that there is
 * no waybill: an order needs another value there before `prnt_label_kavo` prints its label, and
 * from then on `makeWaybill` refuses it.
 */
import { type Answer, type Commands, command, text } from '../command.ts'
import type { Fields } from '../form.ts'
import type { Shop } from '../shop.ts'
import { change, findOrder, shownNumber, standing } from './order-book.ts'
import type { Order } from './orders.ts'

/** The courier's own way to refuse. */
const refused = (message: string): Answer => ({ status: 400, result: { error: { message } } })

/** Makes waybills. With `receiver`, the request names who gets the parcel; otherwise each order does. */
function makeWaybill({ fields, shop }: { fields: Fields; shop: Shop }, receiver: boolean): Answer {
  const ids = fields.order_id_array
  const orders = Array.isArray(ids) ? ids.map((id) => findOrder(shop, id)) : []
  // A missing list, an empty one and a single unknown id all end here, so that a batch is not made
  // in part.
  if (!orders.length || orders.includes(undefined)) return refused('沒有此訂單 No such order')
  // This pass only checks. The changes wait until the parcel's own fields have passed too, so that
  // a refusal leaves all the orders as they were.
  for (const order of orders as Order[]) {
    const { kavo_id, kavo_is_api, ship_tel } = standing(order)
    if (kavo_id !== '0') return refused(`${order.order_no} 已有運單 has a waybill already`)
    if (!kavo_is_api) return refused(`${order.order_no} 不是 Kavo 訂單 is no Kavo order`)
    if (!receiver && !ship_tel) return refused(`${order.order_no} 沒有收件人電話 has no phone`)
  }
  if (receiver && !(text(fields.kavo_receiver_name) && text(fields.kavo_receiver_mobile)))
    return refused('請填寫收件人姓名及電話 The receiver needs a name and a phone')
  if (!text(fields.kavo_receiver_item_name)) return refused('請填寫商品名稱 What is in the parcel?')
  // Written as "not above zero" because a missing or wrong weight gives NaN, which a test for `<=
  // 0` would let through.
  if (!(Number(fields.kavo_receiver_weight) > 0)) return refused('重量不正確 The weight is wrong')
  // The number follows from the order's own: 109001 gets `KV109001`. An id that is listed twice
  // just gets the same one again.
  for (const order of orders as Order[]) change(order, { kavo_id: `KV${order.order_no}`, ship_status: 'F' })
  return { status: 300, result: {} }
}

const parcel =
  'txtToken kavo_payment_method kavo_receiver_item_name delivery_id kavo_id order_id_array kavo_receiver_weight kavo_receiver_item_price'

const label = (title: string, needsWaybill: boolean) =>
  command('txtToken order_id', ({ fields, shop }) => {
    const order = findOrder(shop, fields.order_id)
    // The statuses are the other way round from `makeWaybill`: here 300 comes with a message, and
    // 400 with the text to print.
    if (!order) return { status: 300, message: '沒有此訂單 No such order' }
    const { kavo_id, ship_name, ship_tel, ship_text, ship_address } = standing(order)
    if (needsWaybill && kavo_id === '0') return { status: 300, message: '沒有運單 There is no waybill' }
    const rows = [title, shownNumber(order), ship_text, ship_address, ship_name, ship_tel]
    if (needsWaybill) rows.push(`No. ${kavo_id}`)
    return { status: 400, bt_print: `\x1b@${rows.filter(Boolean).join('\n')}\n` }
  })

export const couriers: Commands = {
  get_order: command('txtToken order_id store_id', ({ fields, shop }) => {
    const order = findOrder(shop, fields.order_id)
    if (!order) return { status: 400, message: '沒有此訂單 No such order' }
    const { ship_name, ship_tel } = standing(order)
    return {
      status: 200,
      vela_order_list: { ship_name, ship_phone: ship_tel },
      store_info: { kavo_default_item: '茶葉' },
    }
  }),
  kavo_order: command(`${parcel} kavo_receiver_name kavo_receiver_mobile`, (call) => makeWaybill(call, true)),
  kavo_order_multiple: command(parcel, (call) => makeWaybill(call, false)),
  kavo_order_auto: command(`${parcel} kavo_receiver_name kavo_receiver_mobile kavo_id_array`, (call) =>
    makeWaybill(call, true),
  ),
  print_kavo_label: label('送貨標籤 Shipping', false),
  prnt_label_kavo: label('KAVO', true),
}
