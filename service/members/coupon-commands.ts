/*
 * Looks up coupons in `shop.kept.coupons` for the sales screen and the coupon editor, and changes
 * the sale type of one. The counts and owners in a coupon are strings, so they are converted where
 * they are compared as numbers.
 */
import { type Commands, command, refuse, text } from '../command.ts'
import type { Shop } from '../shop.ts'
import { saleTypes } from '../store.ts'
import { findMember } from './members.ts'

const find = (shop: Shop, id: unknown) => shop.kept.coupons.find(({ coupon_id }) => coupon_id === id)

export const coupons: Commands = {
  get_coupon: command('coupon_code coupon_code_value token txtToken', ({ fields, shop }) => {
    const coupon = shop.kept.coupons.find(({ coupon_code }) => coupon_code === fields.coupon_code)
    if (!coupon) return refuse('沒有此優惠券', 'No such coupon')
    // Both are strings, and as text '3' would rank above '1000'. A coupon with 1 use of 1 is
    // refused, one with 3 of 1000 passes.
    if (Number(coupon.total_coupon_time) >= Number(coupon.coupon_time))
      return refuse('優惠券已使用', 'The coupon is used up')
    // Owner '0' means that anybody may use the coupon. For owner '128', the token must lead to
    // member 128, and an unknown token is refused too.
    if (Number(coupon.user_id) && findMember(shop, fields.token)?.id !== coupon.user_id) {
      return refuse('優惠券屬於另一位會員', 'The coupon belongs to another member')
    }
    return { status: 300, coupon_detail: coupon }
  }),

  get_coupon_list: command('getToken clang user_id txtToken', ({ fields, shop }) => {
    const shop_coupon_list = shop.kept.coupons.filter(({ user_id }) => user_id === '0' || user_id === fields.user_id)
    return { status: 300, shop_coupon_list }
  }),

  get_coupon_info: command('now_domain getToken clang coupon_id txtToken', ({ fields, shop }) => {
    const coupon = find(shop, fields.coupon_id)
    if (!coupon) return refuse('沒有此優惠券', 'No such coupon')
    // Makes two entries for each sale type, numbered by position: `saletype0_text`,
    // `saletype0_text_en`, `saletype1_text` and so on.
    const names = saleTypes.flatMap(([zh, en], i) => [
      [`saletype${i}_text`, zh],
      [`saletype${i}_text_en`, en],
    ])
    return { status: 300, shop_coupon_list: coupon, store_info: Object.fromEntries(names) }
  }),

  save_coupon_info: command('now_domain getToken clang coupon_id order_type txtToken', ({ fields, shop }) => {
    const coupon = find(shop, fields.coupon_id)
    const order_type = text(fields.order_type) as '0'
    // `over_type` is a JSON list in a string: '["0","1"]' lets the coupon switch between 0 and 1,
    // while '["0"]' allows 0 alone.
    if (!coupon || !JSON.parse(coupon.over_type).includes(order_type)) return refuse('不能更改', 'Cannot be changed')
    coupon.order_type = order_type
    return { status: 300 }
  }),
}
