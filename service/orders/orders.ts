import { amount, cents, sumCents } from '../../src/lib/money.ts'
import { text } from '../command.ts'
import type { Fields, Value } from '../form.ts'
import { givePoints, memberOfId } from '../members/members.ts'
import { changeStock, stockRecord } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'
import { bookOrder, onDelivery } from '../takings/takings.ts'
import { amounts, noteReturn, type Standing } from './order-book.ts'

export interface Order {
  order_no: string
  order_date: string
  /** The request without its token. `pay_array` changes as the order is paid. */
  fields: Fields
  /** Its state, where that differs from goods that were paid for and taken along. */
  about?: Partial<Standing>
}

export const record = (value: Value | undefined) =>
  (value && typeof value === 'object' ? value : {}) as Record<string, Value>
export const parsed = (value: Value | undefined): Record<string, string> => JSON.parse(text(value) || '{}')

export const linesOf = (cart: Value | undefined): [key: string, line: Record<string, string>][] =>
  Object.entries(record(cart)) as never

/** What a cart takes from each stock: its lines, and the parts of its packages. */
export function taken(cart: Value | undefined): Map<string, number> {
  const stocks = new Map<string, number>()
  const take = (id = '', quantity = 0) => stocks.set(id, (stocks.get(id) ?? 0) + quantity)
  for (const [, line] of linesOf(cart)) {
    take(line.stock_id, Number(line.item_qty))
    for (const [id, part] of linesOf(line.package_items)) take(id, Number(part.item_qty) * Number(line.item_qty))
  }
  return stocks
}

/** Takes a cart's goods out of the stock, or puts them back. A stock above 10000 never runs out. */
export function moveStock(shop: Shop, cart: Value | undefined, by: 1 | -1): void {
  for (const [id, quantity] of taken(cart)) {
    const now = Number(stockRecord(shop, id)?.item_qty)
    if (now <= 10000) changeStock(shop, id, { item_qty: String(now + by * quantity) })
  }
}

export const appliedCoupons = ({ coupon_discount_info_array }: Fields) =>
  linesOf(coupon_discount_info_array).filter(([, { coupon_code }]) => coupon_code)

/** What was ordered before from the same cart. */
export const ordersOfSale = (shop: Shop, { setrand }: Fields): Order[] =>
  shop.kept.orders.filter(({ fields }) => fields.setrand === setrand)

/** An earlier order of the sale has used the coupon. It counts once. */
export const isUsedBySale = (shop: Shop, fields: Fields, id: unknown): boolean =>
  ordersOfSale(shop, fields).some((order) => appliedCoupons(order.fields).some(([, { coupon_id }]) => coupon_id === id))

/** The state of an order that is paid on delivery. What was already paid of the sale covers its first orders. */
function unpaid(order: Order, earlier: readonly Order[]): Partial<Standing> | undefined {
  const { checkoutprice, pay_array } = order.fields
  const later = cents(record(pay_array)[onDelivery])
  const [total, before] = [[order], earlier].map((all) => sumCents(all.map((one) => amounts(one).total_price)))
  const paid = amount(Math.max(0, cents(checkoutprice) - later - before!))
  if (!later || cents(paid) >= total!) return undefined
  const sent = { order_status: 'B', ship_status: 'A', pay_way: 'dona', paydate: '' } as const
  return paid ? { ...sent, payment_status: 'P', paid } : { ...sent, payment_status: 'A' }
}

/** Takes an order: the goods leave the stock, and what the whole sale earns and spends counts once. */
export function take(shop: Shop, fields: Fields): Order {
  const { orders, coupons, credits } = shop.kept
  const earlier = ordersOfSale(shop, fields)
  const isFirst = !earlier.length
  moveStock(shop, fields.cart_list, -1)
  for (const [, { coupon_id }] of appliedCoupons(fields)) {
    if (isUsedBySale(shop, fields, coupon_id)) continue
    const coupon = coupons.find((one) => one.coupon_id === coupon_id)!
    coupon.total_coupon_time = String(Number(coupon.total_coupon_time) + 1)
  }
  if (isFirst) {
    const member = memberOfId(shop, fields.mem_id)
    if (member) givePoints(member, Number(fields.order_pt_get) - Number(fields.order_pt_use))
    for (const number in parsed(fields.voucher_array)) credits[number]!.spent = text(fields.setrand)
  }
  const { txtToken: _, ...sent } = fields
  const order: Order = { order_no: String(110001 + orders.length), order_date: new Date().toISOString(), fields: sent }
  order.about = unpaid(order, earlier)
  orders.push(order)
  // A sale's orders share one payment.
  if (isFirst) bookOrder(shop, order)
  noteReturn(shop, order)
  return order
}
