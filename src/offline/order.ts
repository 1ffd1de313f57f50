import { plainDay, plainTime } from '../lib/dates.ts'
import { sumAmounts } from '../lib/money.ts'
import { t } from '../lib/page/texts.ts'
import type { Fields } from '../lib/service/service.ts'
import type { Cart, Numeric } from '../sale/types.ts'
import { shopNames } from '../settings/shops.ts'

/** A sale that waits on the device: the fields of its order, and when it was made. Every version of the app reads it. */
export interface OfflineOrder {
  todo: 'checkout_pos_v4'
  /** Empty: whoever uploads the order is signed in by then. Older records hold a token that has expired. */
  txtToken: string
  shop_id: string
  shop_name: string
  checkoutprice: string
  discard_floor_val: Numeric
  pay_array: Record<string, Numeric>
  voucher_array: string
  /** The whole cart. */
  cart_list: Cart
  /** The sale's code. With its time it tells the sale from all others. */
  setrand: string
  staffmail: string
  other_fee: Numeric
  /** Local time without leading zeros: 2025-3-7 9:5:3. */
  order_date: string
  /** The day, without signs in between: 202537. All orders of a day share it. */
  order_id_offline_key: string
  offline_ship_tel: string
  /** 1: the service has all of it. */
  offline_status?: Numeric
  [field: string]: unknown
}

type Coupons = Record<string, Record<string, unknown>>

/** Of a sale type without a coupon the record doesn't say what kind it is. */
const couponInfo = (coupons: Coupons): Coupons =>
  Object.fromEntries(
    Object.entries(coupons).map(([type, coupon]) => {
      const { coupon_discount_type: _, coupon_disval: __, with_sale: ___, ...none } = coupon
      return [type, coupon.coupon_code ? coupon : none]
    }),
  )

/** An order as it waits. What a terminal was paid for it isn't part of the record. */
export function offlineOrder(order: Fields, cart_list: Cart, now: Date): OfflineOrder {
  const names = shopNames()
  const { shop_id, use_macaupass_ecr_payment_array: _, cs_id: __, payment_cost: ___, ...fields } = order
  return {
    todo: 'checkout_pos_v4',
    txtToken: '',
    shop_id,
    shop_name: names ? t(...names) : '',
    ...fields,
    cart_list,
    coupon_discount_info_array: couponInfo(fields.coupon_discount_info_array as Coupons),
    order_date: `${plainDay(now)} ${plainTime(now)}`,
    order_id_offline_key: plainDay(now, ''),
    offline_ship_tel: fields.setshiptel,
  } as Partial<OfflineOrder> as OfflineOrder
}

/** What a sale was paid with, all methods together. */
export const paidFor = ({ pay_array }: OfflineOrder): number => sumAmounts(Object.values(pay_array ?? {}))
