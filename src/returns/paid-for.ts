import { rounded } from '../checkout/totals.ts'
import { isOn } from '../lib/lists.ts'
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
 * How many cents the other orders of the same sale come to. Below 0, they have discounts of this one. That is possible for
 * consignors' goods only: the shop's own were then paid in another way, or aren't paid yet.
 */
function otherOrders(order: Order): number | undefined {
  const others = costOfOtherOrders(order.amounts)
  return isConsignors(order) || others === undefined ? others : Math.max(0, others)
}

/**
 * What the customer paid for each line, in cents. An order has one sum for each kind of discount, and each may have
 * counted for some goods only: for one sale type, for regular prices, or, if it was a coupon, for some products.
 * `isMixed`: the order has several of them, so nobody can tell which ones the discount was for.
 */
function linesPaid(order: Order) {
  const { amounts } = order
  const [sold, rest = 0] = [soldIn(order), otherOrders(order)]
  // The goods of the other orders have a share in the discounts that stand in this one.
  const others = { item_subtotal: amount(Math.max(0, rest)) } as OrderLine
  const whole = [...sold, others]
  const { paid, worth, takeOff } = sharing(whole)
  let isMixed = false

  function discount(cents: number, goods: readonly OrderLine[], kindOf: (line: OrderLine) => unknown): void {
    const kinds = new Set(goods.filter((line) => paid.get(line)).map(kindOf))
    if (cents > 0 && kinds.size > 1) isMixed = true
    takeOff(cents, goods)
  }

  // If no line is marked as regular, all are but those at a special price.
  const isUsual = sold.some(isRegular) ? isRegular : ({ super_price }: OrderLine) => !isOn(super_price)
  const regular = sold.filter(isUsual)
  const [fromStock, ahead] = [regular.filter(isFromStock), regular.filter((line) => !isFromStock(line))]
  const level = off(amounts.vip_discount)
  // The order has the level's percentage for goods from stock. The rest of the discount was for pre-sale goods.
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
 * Whether the discounts of this order may also be for another one, or the other way round. Then nobody can tell how much of them
 * belongs to which goods. Level discounts don't count for consignors' goods.
 */
export const isSharedWithOthers = (order: Order): boolean =>
  otherOrders(order) !== 0 &&
  (isConsignors(order) || off(order.amounts.coupon_discount, order.amounts.pos_discount) > 0)

interface Paid {
  paid: number
  /** The prices of the goods less `paid`. It is -0.01 if $35 are due for $34.99: a till without cents would pay back $34. */
  fee: number
  /** Whether the order has all that is needed. If not, this is only likely, and staff have to check the receipt. */
  isCertain: boolean
}

/**
 * What the customer paid for the ticked pieces: the amount for all pieces returned so far, less that for the earlier
 * returns. So several returns add up to what was paid. `cutsFraction`: the till pays back whole dollars.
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
 * The same pieces at the prices that were really paid, for screens that have no field for the fee. The last price makes up
 * for the rounding of the others, so that together they come to what is paid back. Services refuse one above the sold price.
 */
export function atPaidPrice(order: Order, rows: readonly Returnable[]): Returnable[] {
  const { paid } = linesPaid(order)
  const apiece = ({ line }: Returnable) => paid.get(line)! / Number(line.item_qty)
  // The fewer pieces a line has, the closer their price comes to what is left.
  const ordered = [...rows].sort((one, other) => apiece(one) / one.quantity - apiece(other) / other.quantity)
  const prices = new Map<Returnable, number>()
  let left = cents(paidFor(order, rows).paid)
  for (const row of ordered) {
    const price = row === ordered.at(-1) ? Math.floor(left / row.quantity) : Math.round(apiece(row))
    prices.set(row, Math.min(price, cents(row.line.item_price)))
    left -= prices.get(row)! * row.quantity
  }
  return rows.map((row) => ({
    ...row,
    soldAt: row.line.item_price,
    line: { ...row.line, item_price: amount(prices.get(row)!) },
  }))
}
