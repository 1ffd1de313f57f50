import { parsed, present } from '../lib/lists.ts'
import { amount, amount_round, cents, numeric } from '../lib/money.ts'
import type { Numeric, PointsRedemptionRule, StockRecord } from '../sale/types.ts'

/** '' shop, '1' export, '2' special. */
export type PriceList = '' | '1' | '2'

/**
 * A price in cents; undefined if the service sends none. "N/A", -1 and an empty text must not sell a product for free.
 */
export function readPrice(price: unknown): number | undefined {
  const value = numeric(price)
  return present(price) && Number.isFinite(value) && value >= 0 ? cents(value) : undefined
}

/**
 * A product's price on a price list; undefined if it can't be read. A product without a price there has its web price.
 */
export function listPrice(item: StockRecord, list: PriceList): number | undefined {
  const price = item[`shop_price${list || '0'}`]
  const found = readPrice(Number(price) === -1 ? item.now_price : price)
  return found === undefined ? undefined : amount(found)
}

/** The mark of a special price on a list. Consignors' goods always have one. Older sales screens read other marks. */
export const marking = {
  special: (item: StockRecord, list: PriceList): Numeric =>
    Number(item.cs_id) ? 1 : item[`super_shopprice${list || '0'}`],
}

/** Whether the product has a special price on the list: some discounts don't apply to it. */
export const isSpecial = (item: StockRecord, list: PriceList): Numeric => marking.special(item, list)

/** One unit's price before options, and the points spent on it. */
export interface Offer {
  price: number
  points: number
}

type Redeemable = Partial<
  Pick<StockRecord, 'pt_use_status' | 'pt_use_pay' | 'pt_use_json' | 'pt_use' | 'product_pt_use'>
>

const ruleOf = ({ pt_use_json }: Redeemable): Partial<PointsRedemptionRule> => parsed(pt_use_json) ?? {}

/** The price of a points redemption. If it has steps, each step costs less money and more points. */
export function redemption(item: Redeemable, step: number): Offer {
  const steps = Number(item.pt_use_status) === 2
  const rule = steps ? ruleOf(item) : {}
  const price = cents(item.pt_use_pay) - step * cents(rule.step_amount)
  const points = cents(steps ? rule.pt_use_minpay : (item.product_pt_use ?? item.pt_use)) + step * cents(rule.step_pt)
  return { price: amount_round(amount(price)), points: amount_round(amount(points)) }
}

/** The last step of a redemption, counted from 0; below 0 if its rule allows none. */
export function lastStep(item: Redeemable): number {
  const { step_amount, pt_use_minpay } = ruleOf(item)
  // It is odd to subtract points from money, but all tills of a shop have to allow the same steps.
  const tradable = cents(item.pt_use_pay) - cents(pt_use_minpay)
  return cents(step_amount) > 0 ? Math.floor(tradable / cents(step_amount)) : -1
}
