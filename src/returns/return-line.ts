import { isOn, present } from '../lib/lists.ts'
import { amount, cents, numeric } from '../lib/money.ts'
import { type OrderLine, returned } from '../orders/order.ts'
import { giving } from '../sale/points.ts'
import type { Cart, CartLine, Numeric } from '../sale/types.ts'

/** A line of an order in the returns dialog, with the staff's choice. */
export interface Returnable {
  /** The key that it gets in the cart. */
  key: string
  line: OrderLine
  /** How many pieces can still be returned. */
  left: number
  quantity: number
  ticked: boolean
  /** The price at which a piece was sold, if less is paid back. */
  soldAt?: Numeric
}

/** The cart key under which a line was sold. Orders that were uploaded have numbers in place of their keys. */
export const soldKey = (key: string, { package_val, package_items_chk }: OrderLine): string =>
  isOn(package_val) && present(package_items_chk) ? package_items_chk : key

/** The cart key of a returned line: the one under which it was sold, with `B-` in place of `A-`, or in front. */
export function returnKey(key: string, line: OrderLine): string {
  const returned = soldKey(key, line).replace('A-', 'B-')
  return returned.includes('B-') ? returned : `B-${returned}`
}

/** A number of pieces, limited to those that are left. */
export const withinLeft = (pieces: unknown, left: number): number => Math.min(left, Math.trunc(Number(pieces)))

/** The lines of an order that can still be returned. Those that are in the cart already are ticked. */
export const returnables = (lines: Record<string, OrderLine>, cart: Cart): Returnable[] =>
  Object.entries(lines).flatMap(([sold, line]) => {
    const left = Math.trunc(Number(line.item_qty) - returned(line))
    if (Number(line.item_qty) <= 0 || left <= 0) return []
    const key = returnKey(sold, line)
    const back = cart[key]
    return [{ key, line, left, quantity: back ? withinLeft(-back.item_qty, left) : left, ticked: !!back }]
  })

/** The points to take back for some pieces. If the line's points can't be split evenly, the last piece takes the rest. */
function pointsOf({ line, quantity }: Returnable): number {
  const [all, before] = [Number(line.item_pt_total ?? line.item_pt) || 0, returned(line)]
  const whole = giving.exact ? Number : Math.trunc
  const earned = (pieces: number) => whole((all * pieces) / Number(line.item_qty))
  return amount(100 * (earned(before + quantity) - earned(before)))
}

/**
 * The cart line of returned goods, with their price in money and points, and the points that the member got for them.
 */
export function returnLine(row: Returnable, member: string): CartLine {
  const { line, quantity } = row
  const item_qty = -quantity
  // A walk-in customer got no points for the goods, so a member who now buys others must not lose any.
  const points = (member && -pointsOf(row)) || 0
  return {
    itemtype: line.item_type,
    item_id: line.item_id,
    stock_id: line.stock_id,
    sub_sku: line.sub_sku,
    sub_barcode: line.sub_barcode,
    item_subid: line.sub_id,
    item_name: line.item_name,
    sub_name: line.item_subname,
    item_img: line.item_thumb,
    item_inStock: Number(line.stock_qty) || 0,
    item_o_price: numeric(line.item_o_price),
    item_price: numeric(line.item_price),
    price_change: 0,
    ...(row.soldAt !== undefined && { sold_subtotal: amount(cents(row.soldAt) * item_qty) }),
    item_qty,
    item_subtotal: amount(cents(line.item_price) * item_qty),
    item_subototal: numeric(line.item_subototal),
    item_pt: points,
    item_pt_total: points,
    item_ptu: -(Number(line.item_ptu) || 0),
    item_ptu_total: amount(cents(line.item_ptu) * item_qty),
    super_price: line.super_price,
    super_option_total: Number(line.super_option_total) || 0,
    super_option_text: present(line.super_option_text) ? line.super_option_text : '',
    package_val: line.package_val,
    package_items: (present(line.package_items) ? line.package_items : {}) as unknown,
    package_items_chk: line.package_items_chk,
    cs_id: 0,
    box_id: 0,
  } as CartLine
}
