import { amount, cents } from '../src/lib/money.ts'
import { text } from './command.ts'
import type { Value } from './form.ts'
import type { Order } from './orders.ts'
import type { Shop } from './shop.ts'
import { drawers } from './store.ts'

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
  /** The order that it belongs to; none for money that is moved by hand. */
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

export const cash = '現金支付'

/** Cash is one method, whether or not the customer gets change. */
const method = (name: string): string => (name.startsWith(cash) ? cash : name)

/** The drawer that a request counts for. Those that name none count for the one on the staff member's terminal. */
export function drawerOf(shop: Shop, staff: string, shop_id: unknown): string {
  const own = shop.kept.terminals[staff]?.drawer_id
  const there = drawers.filter((drawer) => drawer.shop_id === shop_id)
  return (there.find(({ id }) => id === own) ?? there[0])?.id ?? ''
}

/** Books money that came in or went out. Whoever moves money says so here: reports and handovers are made of nothing else. */
export function book(shop: Shop, taking: Omit<Taking, 'id' | 'at'> & { at?: string }): void {
  if (!taking.cents) return
  const { takings } = shop.kept
  const pay_name = method(taking.pay_name)
  takings.push({ at: new Date().toISOString(), ...taking, pay_name, id: String(50001 + takings.length) })
}

/** Books what an order was paid with. */
export function bookOrder(shop: Shop, { order_no, fields }: Order): void {
  const [drawer_id, staff] = [text(fields.drawer_id), text(fields.staffmail)]
  for (const [pay_name, paid] of Object.entries((fields.pay_array ?? {}) as Record<string, Value>)) {
    book(shop, { order_no, drawer_id, staff, pay_name, cents: cents(paid) })
  }
}

/** Books an order's money under another method, as if it had been paid that way. */
export function rebook(shop: Shop, order_no: string, pay_name: string): void {
  for (const taking of shop.kept.takings) if (taking.order_no === order_no) taking.pay_name = method(pay_name)
}

/** What a drawer took since its last handover. */
export const openTakings = (shop: Shop, drawer_id: unknown): Taking[] =>
  shop.kept.takings.filter((taking) => taking.drawer_id === drawer_id && !taking.handover)

export const lastHandover = (shop: Shop, drawer_id: unknown): Handover | undefined =>
  shop.kept.handovers.filter((handover) => handover.drawer_id === drawer_id).at(-1)

export const sum = (takings: readonly Taking[]): number => takings.reduce((all, taking) => all + taking.cents, 0)

/** Method to what was taken by it, in the order in which each came first. */
export function byMethod(takings: readonly Taking[]): Map<string, Taking[]> {
  const methods = new Map<string, Taking[]>()
  for (const taking of takings) methods.set(taking.pay_name, [...(methods.get(taking.pay_name) ?? []), taking])
  return methods
}

/** An amount as a reply holds it. */
export const told = (cents: number): string => amount(cents).toFixed(2)
