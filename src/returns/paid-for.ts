import { rounded } from '../checkout/totals.ts'
import { isOn, lastOf } from '../lib/lists.ts'
import { amount, amount_round, cents } from '../lib/money.ts'
import type { ShownOrder } from '../orders/detail/shown-order.ts'
import { type OrderLine, returned } from '../orders/order.ts'
import { costOfOtherOrders } from '../orders/paid.ts'
import { isRegular } from '../sale/cart-sums.ts'
import { sharing } from '../sale/shares.ts'
import type { Returnable } from './return-line.ts'

type Order = Pick<ShownOrder, 'lines' | 'amounts'>

const sum = (numbers: readonly number[]): number => numbers.reduce((all, one) => all + one, 0)

/** The sum of some discounts. Negative ones are surcharges, which aren't refunded. */
const off = (...amounts: unknown[]): number => sum(amounts.map((one) => Math.max(0, cents(one))))

const typeOf = ({ item_type }: OrderLine): number => Number(item_type)
const isFromStock = (line: OrderLine): boolean => typeOf(line) === 0
const soldIn = ({ lines }: Order): OrderLine[] => Object.values(lines).filter(({ item_qty }) => Number(item_qty) > 0)
const isConsignors = (order: Order): boolean => soldIn(order).every(({ cs_id }) => Number(cs_id) > 0)

/**
 * What the sale's other orders cost, in cents. The first order has the discounts of all, so for a consignor's order, this may be
 * below 0.
 */
function otherOrders(order: Order): number | undefined {
  const others = costOfOtherOrders(order.amounts)
  return isConsignors(order) || others === undefined ? others : Math.max(0, others)
}

/**
 * What the customer paid for each line, in cents. An order names each discount as one sum, though it may have been for
 * some of the goods only: for one sale type, for goods at regular prices, or for a coupon's products. `isMixed`: the order has
 * several such groups of goods, so the sum can't be assigned for sure.
 */
function linesPaid(order: Order) {
  const { amounts } = order
  const [sold, rest = 0] = [soldIn(order), otherOrders(order)]
  // This order's discounts were also for the goods of the sale's other orders.
  const others = { item_subtotal: amount(Math.max(0, rest)) } as OrderLine
  const whole = [...sold, others]
  const { paid, worth, takeOff } = sharing(whole)
  let isMixed = false

  function discount(cents: number, goods: readonly OrderLine[], kindOf: (line: OrderLine) => unknown): void {
    const kinds = new Set(goods.filter((line) => paid.get(line)).map(kindOf))
    if (cents > 0 && kinds.size > 1) isMixed = true
    takeOff(cents, goods)
  }

  // If the order marks no line as regular, all lines without a special price are regular.
  const isUsual = sold.some(isRegular) ? isRegular : ({ super_price }: OrderLine) => !isOn(super_price)
  const regular = sold.filter(isUsual)
  const [fromStock, ahead] = [regular.filter(isFromStock), regular.filter((line) => !isFromStock(line))]
  const level = off(amounts.vip_discount)
  // The order names the level's percentage for goods from stock only. The rest of the level's discount was for pre-sale goods.
  const percent = cents(amount_round((worth(fromStock) * Number(amounts.vip_offer)) / 10000))
  const own = ahead.length ? Math.min(level, percent) : 0
  discount(own, fromStock, typeOf)
  discount(level - own, own ? ahead : regular, typeOf)
  discount(off(amounts.pos_discount), whole, (line) => `${typeOf(line)} ${isUsual(line)}`)
  discount(off(amounts.coupon_discount), whole, (line) => `${typeOf(line)} ${line.stock_id}`)
  takeOff(off(amounts.qc_discount, amounts.payment_fee, amounts.discard_floor) + Math.max(0, -rest), sold)
  // Sales are rounded to tenths of a dollar.
  takeOff(worth(sold) - cents(amount_round(amount(worth(sold)))), sold)
  paid.delete(others)
  return { paid, isMixed }
}

/**
 * One sale may have become several orders, and the first has the discounts of all. Then nobody can tell which goods they were for.
 * Only level discounts are never given on consignors' goods.
 */
export const isSharedWithOthers = (order: Order): boolean =>
  otherOrders(order) !== 0 &&
  (isConsignors(order) || off(order.amounts.coupon_discount, order.amounts.pos_discount) > 0)

interface Paid {
  paid: number
  /** The goods' prices less `paid`. If $35 was paid for goods of $34.99, this is -0.01, or the till would pay back only $34. */
  fee: number
  /** Whether the order tells which goods its discounts were for. If not, `paid` is only likely, and staff check the receipt. */
  isCertain: boolean
}

/**
 * What the customer paid for the ticked pieces. It is worked out for all returned pieces, less what earlier returns paid back, so
 * that several returns add up to what was paid. `cutsFraction`: the till pays back whole dollars.
 */
export function paidFor(order: Order, rows: readonly Returnable[], cutsFraction = false): Paid {
  const { paid, isMixed } = linesPaid(order)
  const chosen = new Map(rows.filter(({ ticked }) => ticked).map(({ line, quantity }) => [line, quantity]))
  const [unit, whole] = [cutsFraction ? 100 : 10, Math.round(sum([...paid.values()]))]
  const paidOf = (pieces: (line: OrderLine) => number) => {
    const all = sum([...paid].map(([line, cents]) => (cents * pieces(line)) / Number(line.item_qty)))
    return Math.min(unit * Math.round(Number((all / unit).toPrecision(12))), rounded(whole, cutsFraction))
  }
  const back = paidOf((line) => returned(line) + (chosen.get(line) ?? 0)) - paidOf(returned)
  const prices = sum([...chosen].map(([line, quantity]) => cents(line.item_price) * quantity))
  const isWhole = [...paid.keys()].every((line) => chosen.get(line) === Number(line.item_qty))
  return {
    paid: amount(back),
    fee: rounded(prices, cutsFraction) === back ? 0 : amount(prices - back),
    isCertain: !isSharedWithOthers(order) && (!isMixed || isWhole),
  }
}

/**
 * Some older sales screens have no field for the fee, so the returned goods get the prices that were really paid. The last line's
 * price makes up for the rounding of the others. Services refuse a price above the one at which a piece was sold.
 */
export function atPaidPrice(order: Order, rows: readonly Returnable[]): Returnable[] {
  const { paid } = linesPaid(order)
  const apiece = ({ line }: Returnable) => paid.get(line)! / Number(line.item_qty)
  // What is left can be split best among few pieces, so such a line comes last.
  const ordered = [...rows].sort((one, other) => apiece(one) / one.quantity - apiece(other) / other.quantity)
  const prices = new Map<Returnable, number>()
  let left = cents(paidFor(order, rows).paid)
  for (const row of ordered) {
    const price = row === lastOf(ordered) ? Math.floor(left / row.quantity) : Math.round(apiece(row))
    prices.set(row, Math.min(price, cents(row.line.item_price)))
    left -= prices.get(row)! * row.quantity
  }
  return rows.map((row) => ({
    ...row,
    soldAt: row.line.item_price,
    line: { ...row.line, item_price: amount(prices.get(row)!) },
  }))
}
