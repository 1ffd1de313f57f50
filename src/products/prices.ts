import { parsed, present } from '../lib/lists.ts'
import { amount, amount_round, cents, numeric } from '../lib/money.ts'
import type { Numeric, PointsRedemptionRule, StockRecord } from '../sale/types.ts'

/** '' shop, '1' export, '2' special. */
export type PriceList = '' | '1' | '2'

/** A price in cents. Nothing where the service tells none: "N/A", -1 and an empty text sell nothing for free. */
export function readPrice(price: unknown): number | undefined {
  return present(price) && numeric(price) >= 0 ? cents(price) : undefined
}

/** A product's price on the list, if it can be read. One that the list doesn't price costs what it costs on the web. */
export function listPrice(item: StockRecord, list: PriceList): number | undefined {
  const price = item[`shop_price${list || '0'}`]
  const found = readPrice(Number(price) === -1 ? item.now_price : price)
  return found === undefined ? undefined : amount(found)
}

/** Whether the list has the product at a special price, which some discounts leave out. A consignor's goods always are. */
export const isSpecial = (item: StockRecord, list: PriceList): Numeric =>
  Number(item.cs_id) ? 1 : item[`super_shopprice${list || '0'}`]

/** One unit's price before options, and the points spent on it. */
export interface Offer {
  price: number
  points: number
}

type Redeemable = Partial<
  Pick<StockRecord, 'pt_use_status' | 'pt_use_pay' | 'pt_use_json' | 'pt_use' | 'product_pt_use'>
>

const ruleOf = ({ pt_use_json }: Redeemable): Partial<PointsRedemptionRule> => parsed(pt_use_json) ?? {}

/** What a points redemption costs. Where it has steps, each takes some money off and some points more. */
export function redemption(item: Redeemable, step: number): Offer {
  const steps = Number(item.pt_use_status) === 2
  const rule = steps ? ruleOf(item) : {}
  const price = cents(item.pt_use_pay) - step * cents(rule.step_amount)
  const points = cents(steps ? rule.pt_use_minpay : (item.product_pt_use ?? item.pt_use)) + step * cents(rule.step_pt)
  return { price: amount_round(amount(price)), points: amount_round(amount(points)) }
}

/** The last step of a redemption, 0 being the first; below 0 where its rule allows none at all. */
export function lastStep(item: Redeemable): number {
  const { step_amount, pt_use_minpay } = ruleOf(item)
  // Kept: the points of the first step also bound the money that can be traded.
  const tradable = cents(item.pt_use_pay) - cents(pt_use_minpay)
  return cents(step_amount) > 0 ? Math.floor(tradable / cents(step_amount)) : -1
}
