import { listed } from '../lib/lists.ts'
import { amount, amount_round, cents, dollarRound, sumCents } from '../lib/money.ts'
import { isGift } from '../sale/cart.ts'
import { type CouponSlot, type DiscountSlot, saleTypes } from '../sale/slots.ts'
import type { CartLine, SaleType, SaleTypeAmounts } from '../sale/types.ts'

/** The sums of one sale type without returned lines: of all lines, and of those at the regular price. */
export interface TypeSums {
  total: number
  qty: number
  regular: number
  regularQty: number
}

export interface Figures {
  /** Of all lines, returned ones included. */
  subtotal: unknown
  sums: Record<SaleType, TypeSums>
  lines: readonly CartLine[]
  discounts: Record<SaleType, DiscountSlot>
  coupons: Record<SaleType, CouponSlot>
  otherFee: unknown
  /** Whether the cents of the grand total are cut off. */
  cutsFraction: boolean
}

/**
 * What became of a coupon: it counts with the discount, it replaced the discount, the discount replaced it, or the
 * cart has too few of its goods.
 */
export type Outcome = 'none' | 'both' | 'won' | 'lost' | 'missed'

export interface Totals {
  discount: SaleTypeAmounts
  coupon_discount: SaleTypeAmounts
  /** The sale types that have a discount, even if the cap reduced it to nothing. */
  discounted: Record<SaleType, boolean>
  outcomes: Record<SaleType, Outcome>
  otherFee: number
  /** The cents that were cut off, with two decimals; '0' where the till cuts none off, or nothing is to be paid. */
  dropped: string
  /** With one decimal. */
  grand: string
}

/** All amounts below are whole cents. Percentages are rounded to tenths of a dollar. */
const percent = (base: number, rate: string): number => cents(amount_round((base * Number(rate)) / 10000))

const sum = (numbers: readonly number[]): number => numbers.reduce((all, one) => all + one, 0)

/** Whether a discount leaves special prices out. The level discount that came with a member does. */
export const isForRegular = ({ discount_type, discount_sp }: DiscountSlot): boolean =>
  discount_type === '3' || (['0', '2'].includes(discount_type) && discount_sp === '1')

function discountAmount(slot: DiscountSlot, { total, regular }: TypeSums): number {
  const rate = slot['discount-percent']
  if (!['0', '2', '3'].includes(slot.discount_type)) return cents(rate)
  return percent(isForRegular(slot) ? regular : total, rate)
}

/** The lines with the products that a coupon names. */
export function listedGoods(
  { item_id_json }: CouponSlot,
  lines: readonly CartLine[],
  nameOf = (item_id: unknown, sub_id: unknown) => `${item_id} ${sub_id}`,
): CartLine[] {
  const products = new Set(
    listed<{ item_id: unknown; sub_id: unknown }>(item_id_json).map(({ item_id, sub_id }) => nameOf(item_id, sub_id)),
  )
  return lines.filter((line) => !isGift(line) && products.has(nameOf(line.item_id, line.item_subid)))
}

/** The total and the pieces of the goods that a coupon is for. Undefined if the cart has no product that it names. */
function couponBase(
  coupon: CouponSlot,
  sums: TypeSums,
  lines: readonly CartLine[],
  nameOf?: Parameters<typeof listedGoods>[2],
): [base: number, pieces: number] | undefined {
  if (coupon.with_sale === '0') return [sums.regular, sums.regularQty]
  if (coupon.with_sale !== '2') return [sums.total, sums.qty]
  const counted = listedGoods(coupon, lines, nameOf)
  if (!counted.length) return undefined
  return [sumCents(counted.map((line) => line.item_subtotal)), sum(counted.map((line) => Number(line.item_qty)))]
}

/** Never below 0, whatever goods come back: a coupon doesn't make a sale more expensive. */
function couponAmount(coupon: CouponSlot, base: number, lines: readonly CartLine[]): number {
  const { discount_type: kind, discount_val: value } = coupon
  if (kind === '0') return Math.max(0, percent(base, value))
  if (kind === '1') return Math.max(0, cents(amount_round(value)))
  if (kind !== '2') return 0
  const ofOne = (line: CartLine) => 100 * dollarRound((Number(line.item_price) * Number(value)) / 100)
  return Math.max(0, sum(lines.map((line) => ofOne(line) * Math.trunc(Number(line.item_qty)))))
}

/** Discount and coupon together are never more than the goods cost. The discount counts first. */
function capDiscounts(
  discount: number,
  coupon: number,
  total: number,
  _couponBase: number,
  _slot: CouponSlot,
): [discount: number, coupon: number] {
  const kept = Math.min(discount, total)
  return [kept, Math.min(coupon, total - kept)]
}

/** The rules that older sales screens replace. */
export const rules = { discountAmount, couponBase, couponAmount, capDiscounts }

function evaluate(figures: Figures, type: SaleType, rule: typeof rules) {
  const { total, regular, ...pieces } = figures.sums[type]
  const sums = { total: cents(total), regular: cents(regular), ...pieces }
  const coupon = figures.coupons[type]
  const discount = rule.discountAmount(figures.discounts[type], sums)
  const result = (outcome: Outcome, own: number, off: number, base = sums.total) => {
    const [kept, taken] = rule.capDiscounts(own, off, sums.total, base, coupon)
    return { outcome, discounted: own > 0, discount: kept, coupon: taken }
  }
  if (!coupon.coupon_code) return result('none', discount, 0)

  const goods = rule.couponBase(coupon, sums, figures.lines)
  if (!goods) return result('missed', discount, 0)
  const [base, qty] = goods
  // For a coupon without a threshold, the service may write "null", which is read as 0.
  if (cents(coupon.coupon_buyup) > (coupon.coupon_buyup_type === '1' ? 100 * qty : base))
    return result('missed', discount, 0)
  const off = rule.couponAmount(coupon, base, figures.lines)
  if (coupon.with_vip !== '0') return result('both', discount, off, base)
  const [won, lost] = [result('won', 0, off, base), result('lost', discount, 0)]
  const isLarger = lost.discount ? won.coupon > lost.discount : off > 0
  return isLarger ? won : lost
}

/** An amount as the till asks for it or pays it back: in tenths of a dollar, or in whole dollars where fractions are cut off. */
export const rounded = (whole: number, cutsFraction: boolean): number =>
  cutsFraction ? whole - (whole % 100) : cents(amount_round(amount(whole)))

export function totals(figures: Figures, rule: typeof rules = rules): Totals {
  const results = saleTypes.map((type) => evaluate(figures, type, rule))
  const byType = <T>(pick: (result: (typeof results)[number]) => T) =>
    Object.fromEntries(saleTypes.map((type, i) => [type, pick(results[i]!)])) as Record<SaleType, T>

  const off = sum(results.map(({ discount, coupon }) => discount + coupon))
  const whole = cents(figures.subtotal) - off + cents(figures.otherFee)
  const grand = rounded(whole, figures.cutsFraction)
  return {
    discount: byType(({ discount }) => amount(discount)),
    coupon_discount: byType(({ coupon }) => amount(coupon)),
    discounted: byType(({ discounted }) => discounted),
    outcomes: byType(({ outcome }) => outcome),
    otherFee: amount(cents(figures.otherFee)),
    dropped: figures.cutsFraction && whole ? amount(whole - grand).toFixed(2) : '0',
    grand: amount(grand).toFixed(1),
  }
}
