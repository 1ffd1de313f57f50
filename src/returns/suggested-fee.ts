import { amount, amount_round, cents, sumCents } from '../lib/money.ts'
import type { ShownOrder } from '../orders/detail/shown-order.ts'
import type { OrderAmounts, OrderLine } from '../orders/order.ts'
import type { Returnable } from './return-line.ts'

const sum = (numbers: readonly number[]): number => numbers.reduce((all, one) => all + one, 0)

/** What was taken off the goods of an order, whoever gave it. */
const reductions = (order: OrderAmounts): number =>
  sum(
    [
      order.vip_discount,
      order.coupon_discount,
      order.pos_discount,
      order.qc_discount,
      order.payment_fee,
      order.discard_floor,
    ].map((off) => Math.max(0, cents(off))),
  )

/**
 * What the returned goods cost less than their prices say: pay back the prices without it, and nobody gets more than
 * was paid. Each return is the difference between all that came back by then and before, so that several never add up
 * to more than one of everything.
 */
export function suggestedFee({ lines, amounts }: Pick<ShownOrder, 'lines' | 'amounts'>, rows: readonly Returnable[]) {
  const chosen = new Map(rows.filter(({ ticked }) => ticked).map(({ line, quantity }) => [line, quantity]))
  const sold = Object.values(lines).filter(({ item_qty }) => Number(item_qty) > 0)
  // A member's level leaves special prices alone, and what points were spent on, which has neither kind of price.
  const isRegular = ({ super_price }: OrderLine) => String(super_price) === '0'
  const regular = sumCents(sold.filter(isRegular).map(({ item_subtotal }) => item_subtotal))
  const level = regular > 0 ? Math.min(1, Math.max(0, cents(amounts.vip_discount)) / regular) : 0
  const worth = (pieces: (line: OrderLine) => number) =>
    sum(
      sold.map((line) => {
        const share = pieces(line) / Number(line.item_qty)
        return cents(line.item_subtotal) * share * (isRegular(line) ? 1 - level : 1)
      }),
    )
  const goods = sumCents(sold.map(({ item_subtotal }) => item_subtotal))
  const paid = Math.max(0, cents(amount_round(amount(goods - reductions(amounts)))))
  const whole = worth(({ item_qty }) => Number(item_qty))
  // Sales are paid in tenths: a part that isn't whole tenths would be rounded up at the till.
  const paidFor = (part: number) =>
    whole > 0 ? 10 * Math.floor(Number(((paid * part) / whole / 10).toPrecision(12))) : 0
  const before = (line: OrderLine) => Number(line.return_val) || 0
  const back = paidFor(worth((line) => before(line) + (chosen.get(line) ?? 0))) - paidFor(worth(before))
  const prices = sum([...chosen].map(([line, quantity]) => cents(line.item_price) * quantity))
  return amount(Math.max(0, prices - back))
}
