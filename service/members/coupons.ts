/*
 * Supplies the sample coupons and the text for their QR codes. `coupon` fills in the usual terms,
 * and each entry of `sampleCoupons` states just what differs. Selling a credit package also copies
 * entries from this list by `coupon_id`, so an id that a package names has to stay here.
 * `couponQr` adds the code of the sample member who owns the coupon, or an empty token if there is
 * no such member.
 */
import type { Coupon } from '../../src/promotions/coupons.ts'
import type { SaleType } from '../../src/sale/types.ts'
import { sampleMembers } from './members.ts'

/**
 * `item_id_json` is a string, so the pairs are serialised here: `listed(['201', '1'])` gives
 * `[{"item_id":"201","sub_id":"1"}]`.
 */
const listed = (...items: [item_id: string, sub_id: string][]) =>
  JSON.stringify(items.map(([item_id, sub_id]) => ({ item_id, sub_id })))

/**
 * The terms are spread last, so they override the defaults. With empty terms, as for TEA10, the
 * result is 10 % off for anybody, up to 1000 uses and with none used yet.
 */
const coupon = (coupon_id: string, coupon_code: string, zh: string, en: string, terms: Partial<Coupon>): Coupon => ({
  coupon_id,
  coupon_code,
  coupon_name: zh,
  coupon_name_en: en,
  coupon_type: '0',
  coupon_val: '10',
  with_vip: '1',
  with_sale: '1',
  item_id_json: '[]',
  order_type: '0',
  coupon_buyup: '0',
  coupon_buyup_type: '0',
  coupon_time: '1000',
  total_coupon_time: '0',
  user_id: '0',
  onetime: '0',
  over_type: '["0"]',
  store_id: '1536',
  ...terms,
})

/** One coupon of each kind. */
export const sampleCoupons: readonly Coupon[] = [
  coupon('801', 'TEA10', '九折優惠券', '10 % off', {}),
  coupon('802', 'CASH20', '滿 $200 減 $20', '$20 off from $200', {
    coupon_type: '1',
    coupon_val: '20',
    coupon_buyup: '200',
    total_coupon_time: '3',
  }),
  coupon('803', 'EACH15', '每件八五折', '15 % off each piece', {
    coupon_type: '2',
    coupon_val: '15',
    coupon_buyup: '3',
    coupon_buyup_type: '1',
  }),
  coupon('804', 'ONLY25', '七五折 (不與其他優惠同用)', '25 % off, not with other discounts', {
    coupon_val: '25',
    with_vip: '0',
    with_sale: '0',
  }),
  coupon('805', 'POT30', '茶壺減 $30', '$30 off a teapot', {
    coupon_type: '1',
    coupon_val: '30',
    with_sale: '2',
    item_id_json: listed(['201', '1'], ['203', '1']),
  }),
  coupon('806', 'GOLD50', '陳大文的生日禮券', 'A birthday present', {
    coupon_type: '1',
    coupon_val: '50',
    user_id: '128',
    onetime: '1',
    coupon_time: '1',
    over_type: '["0","1"]',
  }),
  coupon('807', 'PRE5', '預售九五折', '5 % off pre-sales', { coupon_val: '5', order_type: '1' }),
  coupon('809', 'SPOON5', '換購減 $5', '$5 off a reward', {
    coupon_type: '1',
    coupon_val: '5',
    order_type: '100' as SaleType,
  }),
  coupon('808', 'GONE', '已用完的優惠券', 'Used up', { coupon_time: '1', total_coupon_time: '1' }),
]

/** What the QR code on a printed coupon holds. */
export const couponQr = ({ coupon_code, user_id }: Coupon): string =>
  JSON.stringify({ code: coupon_code, token: sampleMembers.find(({ id }) => id === user_id)?.code ?? '' })
