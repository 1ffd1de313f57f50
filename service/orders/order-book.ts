import { fullDay, fullTime } from '../../src/lib/dates.ts'
import { orderOf } from '../lockers/parcels.ts'
import type { Shop } from '../shop.ts'
import { linesOf, type Order, record } from './orders.ts'
import { samplePast } from './past-orders.ts'

export interface Message {
  send_date: string
  sms_text: string
  sender: 'store' | 'customer'
  staff_name: string
  sms_img: string
}

/** Where an order stands: the letters are those that the sales screen knows. */
export interface Standing {
  order_status: 'A' | 'B' | 'C' | 'D' | 'X'
  payment_status: 'A' | 'B' | 'C' | 'D' | 'E' | 'P'
  ship_status: 'A' | 'B' | 'C' | 'D' | 'E' | 'F' | 'G' | 'H'
  paydate: string
  /** `dona` is to be paid on delivery, `tt` by bank transfer. Once it is paid, it is `pos`. */
  pay_way: string
  /** What is paid so far, where that isn't all. */
  paid?: number
  online: boolean
  /** Whose it is: this shop's, or that of a merchant whose parcels come here. */
  store_id: string
  ship_type: string
  ship_text: string
  ship_name: string
  ship_tel: string
  ship_address: string
  shipping_fee: number
  /** The waybill, `0` without one, and whether the service can make one. */
  kavo_id: string
  kavo_is_api: 0 | 1
  comment: string
  messages: Message[]
  /** Line to the number of its pieces that came back. */
  returned: Record<string, number>
  /** The picture of a bank transfer. */
  slip: string
  /** In the older layout, which the first two generations of sales screens still write. */
  legacy: boolean
}

/** A moment as the service writes it, in the shop's own time. */
export const written = (date: Date): string => `${fullDay(date)} ${fullTime(date)}`

export function standing({ order_date, fields, about }: Order): Standing {
  // Goods of sale types 1 to 3, such as pre-sales, are paid for now and handed over later.
  const later = linesOf(fields.cart_list).some(([, { itemtype }]) => ['1', '2', '3'].includes(itemtype ?? ''))
  return {
    order_status: later ? 'B' : 'D',
    payment_status: 'C',
    ship_status: later ? 'A' : 'D',
    paydate: written(new Date(order_date)).slice(0, 10),
    pay_way: 'pos',
    online: false,
    store_id: '1536',
    ship_type: 'shop',
    ship_text: '門市取貨',
    ship_name: String(fields.mem_name ?? ''),
    ship_tel: String(fields.setshiptel || fields.mem_tel || ''),
    ship_address: '',
    shipping_fee: 0,
    kavo_id: '0',
    kavo_is_api: 0,
    comment: '',
    messages: [],
    returned: {},
    slip: '',
    legacy: false,
    ...about,
  }
}

export function change(order: Order, about: Partial<Standing>): void {
  order.about = { ...order.about, ...about }
}

/** Every order of the shop, the newest first, also of those that came at the same moment. */
export function allOrders(shop: Shop): Order[] {
  shop.kept.past ??= samplePast(shop)
  return [...shop.kept.past, ...shop.kept.orders].reverse().sort((a, b) => b.order_date.localeCompare(a.order_date))
}

export const shownNumber = (order: Order): string => `CO#${standing(order).store_id}${order.order_no}`

/** An order by its number, alone or as this shop's are shown: "CO#1536109001". Parcels for the lockers have orders, too. */
export const findOrder = (shop: Shop, number: unknown): Order | undefined => {
  const wanted = String(number ?? '').replace(/^CO#1536/i, '')
  const parcel = shop.kept.lockers.parcels.find(({ order_id }) => order_id === wanted)
  return allOrders(shop).find(({ order_no }) => order_no === wanted) ?? (parcel && orderOf(parcel))
}

export const sum = (list: unknown, name: string) =>
  linesOf(list as never).reduce((total, [, one]) => total + (Number(one[name]) || 0), 0)

/** What an order comes to, and what of it was taken off. */
export function amounts(order: Order) {
  const { fields } = order
  const off = linesOf(fields.discount_info_array)
  const taken = (level: boolean) =>
    off
      .filter(([, { discount_type }]) => (discount_type === '3') === level)
      .reduce((total, [, { discount_amount }]) => total + (Number(discount_amount) || 0), 0)
  const vip_discount = taken(true)
  const pos_discount = taken(false)
  const coupon_discount = sum(fields.coupon_discount_info_array, 'coupon_discount_amount')
  const other_fee = Number(fields.other_fee) || 0
  const { shipping_fee } = standing(order)
  const discard_floor = Number(fields.discard_floor_val) || 0
  const total =
    sum(fields.cart_list, 'item_subtotal') -
    vip_discount -
    pos_discount -
    coupon_discount +
    other_fee +
    shipping_fee -
    discard_floor
  // The till rounds a sale's total to tenths. If the order is the whole sale, that is its total, too.
  const asked = Number(fields.checkoutprice)
  return {
    vip_discount,
    pos_discount,
    coupon_discount,
    other_fee,
    shipping_fee,
    discard_floor,
    total_price: Math.abs(total - asked) < 0.1 ? asked : Number(total.toFixed(2)),
    voucher_val: Number(record(fields.pay_array).現金購物禮券) || 0,
  }
}

export function amountDue(order: Order): number {
  const { payment_status, paid = 0 } = standing(order)
  return 'ABP'.includes(payment_status) ? Number((amounts(order).total_price - paid).toFixed(2)) : 0
}

const whatItIs = ({ stock_id, super_option_text = '', item_price }: Record<string, string>) =>
  [stock_id, super_option_text, Number(item_price)].join()

/**
 * The line on which returned goods were sold. Orders made without a network have no keys for their lines, so product, options and
 * price are compared. An exchange may return goods and sell the same ones: only sold lines count.
 */
export const soldAs = (order: Order, key: string, line: Record<string, string>) =>
  linesOf(order.fields.cart_list)
    .filter(([, { item_qty }]) => Number(item_qty) > 0)
    .find(([sold, one]) =>
      /^\d+$/.test(key)
        ? whatItIs(one) === whatItIs(line)
        : [sold, one.package_items_chk ?? sold].some((name) => [name.replace('A-', 'B-'), `B-${name}`].includes(key)),
    )

/** Notes what came back of an order, so that nothing comes back twice. */
export function noteReturn(shop: Shop, back: Order): void {
  const order = findOrder(shop, back.fields.return_order_id)
  if (!order) return
  const returned = { ...standing(order).returned }
  for (const [key, line] of linesOf(back.fields.cart_list)) {
    const [sold] = soldAs(order, key, line) ?? []
    const quantity = Number(line.item_qty)
    if (sold && quantity < 0) returned[sold] = (returned[sold] ?? 0) - quantity
  }
  change(order, { returned })
}
