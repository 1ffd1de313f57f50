import { plainDay, plainTime } from '../lib/dates.ts'
import { sumAmounts } from '../lib/money.ts'
import { t } from '../lib/page/texts.ts'
import type { Fields } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import type { OrderAmounts } from '../orders/order.ts'
import type { Cart, Numeric } from '../sale/types.ts'
import { shopNames } from '../settings/shops.ts'

/**
 * A sale that waits for its upload: the fields of its order, and its time. All versions of the app read this record.
 */
export interface OfflineOrder {
  todo: 'checkout_pos_v4'
  /** Empty, except in old records: the upload uses the token of the staff member who uploads. */
  txtToken: string
  shop_id: string
  shop_name: string
  checkoutprice: string
  discard_floor_val: Numeric
  pay_array: Record<string, Numeric>
  voucher_array: string
  /** The goods of all consignors. */
  cart_list: Cart
  /** A random code. Together with the time, it identifies the sale. */
  setrand: string
  staffmail: string
  other_fee: Numeric
  /** Local time without leading zeros: 2025-3-7 9:5:3. */
  order_date: string
  /** The day without signs or leading zeros: 202537. All orders of one day have the same. */
  order_id_offline_key: string
  offline_ship_tel: string
  /** 1: uploaded completely. */
  offline_status?: Numeric
  [field: string]: unknown
}

type Coupons = Record<string, Record<string, unknown>>

/** The coupons for the record. A sale type without a coupon has fewer fields there. */
const couponInfo = (coupons: Coupons): Coupons =>
  Object.fromEntries(
    Object.entries(coupons).map(([type, coupon]) => {
      const { coupon_discount_type: _, coupon_disval: __, with_sale: ___, ...none } = coupon
      return [type, coupon.coupon_code ? coupon : none]
    }),
  )

/** The record of an order. It has no place for terminal payments, which are kept beside it. */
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

/** The number on a sale's receipt. Only the code at its end differs between the sales of a day. */
export const receiptNumber = (
  { order_id_offline_key, setrand }: OfflineOrder,
  storeId = store.get('store_id'),
): string => `CO#${storeId}${order_id_offline_key} ${setrand}`

export const totalPaid = ({ pay_array }: OfflineOrder): number => sumAmounts(Object.values(pay_array ?? {}))

/** The discounts and fees of an offline order, in the fields that past orders have. */
export function amountsOf(order: OfflineOrder): OrderAmounts {
  const valuesOf = (list: unknown) => Object.values((list ?? {}) as Record<string, Record<string, Numeric>>)
  const [discounts, coupons] = [valuesOf(order.discount_info_array), valuesOf(order.coupon_discount_info_array)]
  const isLevels = ({ discount_type }: Record<string, unknown>) => ['2', '3'].includes(String(discount_type))
  const off = (list: typeof discounts) => sumAmounts(list.map(({ discount_amount }) => discount_amount))
  return {
    vip_lvname: order.lv_name,
    vip_offer: order.lv_off,
    vip_discount: off(discounts.filter(isLevels)),
    pos_discount: off(discounts.filter((one) => !isLevels(one))),
    coupon_code: coupons.flatMap(({ coupon_code }) => coupon_code || []).join(', '),
    coupon_discount: sumAmounts(coupons.map(({ coupon_discount_amount }) => coupon_discount_amount)),
    other_fee: order.other_fee,
    total_price: totalPaid(order),
    discard_floor: order.discard_floor_val,
  } as OrderAmounts
}
