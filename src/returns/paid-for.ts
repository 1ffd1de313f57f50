import { parsed } from '../lib/lists.ts'
import { amount, amount_round, cents, sumCents } from '../lib/money.ts'
import type { ShownOrder } from '../orders/detail/shown-order.ts'
import type { OrderAmounts, OrderLine } from '../orders/order.ts'
import type { Returnable } from './return-line.ts'

type Order = Pick<ShownOrder, 'lines' | 'amounts'>

const sum = (numbers: readonly number[]): number => numbers.reduce((all, one) => all + one, 0)

/** What was taken off, all together. What was charged on top isn't paid back. */
const off = (...amounts: unknown[]): number => sum(amounts.map((one) => Math.max(0, cents(one))))

/** A member's level leaves special prices alone, and what points were spent on, which has neither kind of price. */
const isRegular = ({ super_price }: OrderLine): boolean => String(super_price) === '0'
const isOnSale = ({ item_type }: OrderLine): boolean => Number(item_type) === 0
const isConsigned = ({ cs_id }: OrderLine): boolean => Number(cs_id) > 0

/**
 * A consignor's goods have an order of their own, and one order names the discounts of all that was sold together. Then
 * nobody knows how much was taken off the goods of this one. A level takes nothing off a consignor's.
 */
function isSharedWithOthers(sold: readonly OrderLine[], amounts: OrderAmounts): boolean {
  const isConsignors = sold.every(isConsigned)
  const payments = sumCents(Object.values(parsed<object>(amounts.pay_array) ?? {}))
  // Each order names the payments of the whole sale.
  const isPart = payments ? payments > cents(amount_round(amounts.total_price)) : isConsignors
  return isPart && (isConsignors || off(amounts.coupon_discount, amounts.pos_discount) > 0)
}

/**
 * What the customer paid for each line, in cents. An order names one sum for each kind of discount, which is about the
 * goods of one sale type. `isMixed`: there are several, and nobody knows which.
 */
function linesPaid({ lines, amounts }: Order) {
  const sold = Object.values(lines).filter(({ item_qty }) => Number(item_qty) > 0)
  const paid = new Map(sold.map((line) => [line, cents(line.item_subtotal)]))
  const worth = (goods: readonly OrderLine[]) => sum(goods.map((line) => paid.get(line)!))
  let isMixed = false

  /** Each of the goods bears its share. */
  function takeOff(cents: number, goods: readonly OrderLine[]): void {
    const whole = worth(goods)
    for (const line of goods) paid.set(line, paid.get(line)! * (whole > 0 ? Math.max(0, 1 - cents / whole) : 0))
  }
  function discount(cents: number, goods: readonly OrderLine[]): void {
    const types = new Set(goods.filter((line) => paid.get(line)).map(({ item_type }) => Number(item_type)))
    if (cents > 0 && types.size > 1) isMixed = true
    takeOff(cents, goods)
  }

  const regular = sold.filter(isRegular)
  const [onSale, ahead] = [regular.filter(isOnSale), regular.filter((line) => !isOnSale(line))]
  const level = off(amounts.vip_discount)
  // The percentage that the order names is the one for goods on sale. The rest was taken off those sold ahead.
  const percent = cents(amount_round((worth(onSale) * Number(amounts.vip_offer)) / 10000))
  const own = ahead.length ? Math.min(level, percent) : 0
  discount(own, onSale)
  discount(level - own, own ? ahead : regular)
  discount(off(amounts.coupon_discount, amounts.pos_discount), sold)
  takeOff(off(amounts.qc_discount, amounts.payment_fee, amounts.discard_floor), sold)
  // A sale is paid in tenths.
  takeOff(worth(sold) - cents(amount_round(amount(worth(sold)))), sold)
  return { paid, isMixed, isShared: isSharedWithOthers(sold, amounts) }
}

interface Paid {
  paid: number
  /** How much less that is than the goods' prices. */
  fee: number
  /** The order tells it. Otherwise it is only likely, and the receipt says more. */
  isCertain: boolean
}

/**
 * What the customer paid for the ticked pieces. Each return is the difference between all that came back by then and
 * before, so that several never add up to more than was paid for everything.
 */
export function paidFor(order: Order, rows: readonly Returnable[]): Paid {
  const { paid, isMixed, isShared } = linesPaid(order)
  const chosen = new Map(rows.filter(({ ticked }) => ticked).map(({ line, quantity }) => [line, quantity]))
  const before = (line: OrderLine) => Number(line.return_val) || 0
  const paidOf = (pieces: (line: OrderLine) => number) => {
    const all = sum([...paid].map(([line, cents]) => (cents * pieces(line)) / Number(line.item_qty)))
    // A part that isn't whole tenths would be rounded up at the till.
    return 10 * Math.floor(Number((all / 10).toPrecision(12)))
  }
  const back = paidOf((line) => before(line) + (chosen.get(line) ?? 0)) - paidOf(before)
  const prices = sum([...chosen].map(([line, quantity]) => cents(line.item_price) * quantity))
  const isWhole = [...paid.keys()].every((line) => chosen.get(line) === Number(line.item_qty))
  return { paid: amount(back), fee: amount(Math.max(0, prices - back)), isCertain: !isShared && (!isMixed || isWhole) }
}

/** The same pieces at the price that was paid for each, for a screen without a fee that sets the difference off. */
export function atPaidPrice(order: Order, rows: readonly Returnable[]): Returnable[] {
  const { paid } = linesPaid(order)
  return rows.map((row) => {
    const item_price = amount(paid.get(row.line)! / Number(row.line.item_qty))
    return { ...row, line: { ...row.line, item_price } }
  })
}
