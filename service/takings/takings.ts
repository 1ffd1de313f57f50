import { either } from '../../src/devices/simulated/plugin.ts'
import { amount, cents } from '../../src/lib/money.ts'
import { text } from '../command.ts'
import type { Value } from '../form.ts'
import { allOrders, standing } from '../orders/order-book.ts'
import type { Order } from '../orders/orders.ts'
import type { Shop } from '../shop.ts'
import { drawers } from '../store.ts'

/** Money that came into a drawer, or went out of it, by one method of payment. */
export interface Taking {
  id: string
  /** An ISO date. */
  at: string
  drawer_id: string
  staff: string
  pay_name: string
  /** Below zero: money that went out. */
  cents: number
  /** The order that it belongs to; none for money that is moved by hand or paid for a top-up. */
  order_no?: string
  /** What it was moved for. */
  remark?: string
  /** The number of the handover that it was counted in. */
  handover?: number
}

/** The end of a shift, and what it left in the drawer. */
export interface Handover {
  at: string
  drawer_id: string
  staff: string
  left: number
  reason: string
  remark: string
}

/** Each drawer of the main shop begins with some change in it. */
export const sampleHandovers: Handover[] = ['31', '32'].map((drawer_id) => ({
  ...{ at: new Date(0).toISOString(), drawer_id, staff: 'manager@shop.test', left: 50000, reason: '', remark: '' },
}))

export const cash = '現金支付'
export const transfer = '銀行轉賬'
export const onDelivery = '貨到支付'

/** Whether a payment was cash. If the customer got change, its method has a longer name. */
export const isCash = (pay_name: string): boolean => pay_name.startsWith(cash)

/** Cash payments with change have a longer name, which the real service may not keep. */
const method = (name: string): string => (isCash(name) ? either(name, cash) : name)

/** The drawer for a request that names none: the one that the staff member chose, if this shop has it. */
export function drawerOf(shop: Shop, staff: string, shop_id: unknown): string {
  const own = shop.kept.staffStates[staff]?.drawer_id
  const there = drawers.filter((drawer) => drawer.shop_id === shop_id)
  return (there.find(({ id }) => id === own) ?? there[0])?.id ?? ''
}

type Booking = Omit<Taking, 'id' | 'at'> & { at?: string }

const booked = (taking: Booking, before: number): Taking => ({
  at: new Date().toISOString(),
  ...taking,
  pay_name: method(taking.pay_name),
  cents: Math.round(taking.cents),
  id: String(50001 + before),
})

/** What an order was paid with. What is paid on delivery isn't paid yet. */
const paidFor = ({ order_no, fields }: Order): Booking[] =>
  Object.entries((fields.pay_array ?? {}) as Record<string, Value>)
    .filter(([pay_name]) => pay_name !== onDelivery)
    .map(([pay_name, paid]) => ({
      order_no,
      drawer_id: text(fields.drawer_id),
      staff: text(fields.staffmail),
      pay_name,
      cents: cents(paid),
    }))

/** The money of orders from before the shop opened. Earlier days were handed over; today's lies in the second drawer. */
function before(shop: Shop): Taking[] {
  const today = new Date().toDateString()
  return allOrders(shop)
    .filter((order) => shop.kept.past!.includes(order) && ['C', 'P'].includes(standing(order).payment_status))
    .reverse()
    .flatMap((order) => {
      const isToday = new Date(order.order_date).toDateString() === today
      const where = isToday ? { drawer_id: '32' } : { drawer_id: '31', handover: 1 }
      return paidFor(order).map((paid) => ({ ...paid, at: order.order_date, ...where }))
    })
    .map(booked)
}

export function allTakings(shop: Shop): Taking[] {
  shop.kept.takings ??= before(shop)
  return shop.kept.takings
}

/** Books money that came in or went out. Every command that moves money calls this: reports have no other source. */
export function book(shop: Shop, taking: Booking): void {
  const takings = allTakings(shop)
  if (taking.cents) takings.push(booked(taking, takings.length))
}

export const bookOrder = (shop: Shop, order: Order): void => {
  for (const paid of paidFor(order)) book(shop, paid)
}

/** Corrects the payment method of an order. */
export function rename(shop: Shop, order: Order, pay_name: string): void {
  const own = allTakings(shop).filter(({ order_no }) => order_no === order.order_no)
  for (const taking of own) taking.pay_name = method(pay_name)
}

/** What a drawer took since its last handover. */
export const openTakings = (shop: Shop, drawer_id: unknown): Taking[] =>
  allTakings(shop).filter((taking) => taking.drawer_id === drawer_id && !taking.handover)

export const lastHandover = (shop: Shop, drawer_id: unknown): Handover | undefined =>
  shop.kept.handovers.filter((handover) => handover.drawer_id === drawer_id).at(-1)

export const sum = (takings: readonly Taking[]): number => takings.reduce((all, taking) => all + taking.cents, 0)

/** Method to what was taken by it, in the order in which each came first. */
export function byMethod(takings: readonly Taking[]): Map<string, Taking[]> {
  const methods = new Map<string, Taking[]>()
  for (const taking of takings) methods.set(taking.pay_name, [...(methods.get(taking.pay_name) ?? []), taking])
  return methods
}

export const amountText = (cents: number): string => amount(cents).toFixed(2)
