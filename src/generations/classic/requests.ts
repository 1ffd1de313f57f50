import { wholesale_item_qty } from '../../cart/stock.ts'
import { type Fields, request } from '../../lib/service/service.ts'

/** What the seventh generation's service doesn't read of a request, by its command. */
export const unread: Record<string, string> = {
  upload_tmp: 'discard_floor drawer_id tmp_cart_auto_clean pos_lang',
  get_wholesale_price: 'super_option_val',
  update_cart: 'user_id',
  get_coupon: 'coupon_code_value',
  checkout_pos_v4:
    'discard_floor_val discard_floor use_macaupass_ecr_payment_array other_fee drawer_id cs_id payment_cost',
  refundpayway: 'drawer_id staffmail shop_id my_id',
  order_order_status_pos: 'updatepayway',
  payout_record: 'payin_amount payin_remark payin_way pay_out_cash_val pay_in_cash_val drawer_id type',
  getreport2: 'drawer_id',
  getreport2_print: 'drawer_id',
}

export const unreadByNinth: typeof unread = {
  ...unread,
  upload_tmp: 'drawer_id tmp_cart_auto_clean pos_lang',
  get_wholesale_price: '',
  update_cart: '',
  pt_auto_save_add: 'type',
  checkout_pos_v4: 'use_macaupass_ecr_payment_array drawer_id cs_id payment_cost',
}

export const unreadBeforeSeventh: Record<string, string> = {
  ...unread,
  get_wholesale_price: 'chk_package_item warehouse_id item_package_val super_option_val store_id',
  update_cart: 'stock_id_qty package_val store_id user_id',
  checkout_pos_v4: `${unread.checkout_pos_v4} order_pt_get order_pt_use`,
  pos_cart: 'price_option_area',
  getshoporderlist: 'store_id',
  getshoporder: 'store_id',
}

export const unreadBeforeSixth: Record<string, string> = {
  ...unreadBeforeSeventh,
  getshoporderlist: 'order_status start_date end_date store_id',
  refundpayway: 'shop_name drawer_id staffmail shop_id my_id',
  chgpayway: 'my_id',
  chgpayway2: 'my_id',
}

/** The fields that a service takes in another form, by command. */
type Written = Record<string, (own: Fields) => Fields>

/** The fields that most older services take in another form. */
export const written: Written = {
  /** The pieces that the cart will hold, not those that are added. */
  get_wholesale_price: ({ item_id, qty }) => ({ qty: (wholesale_item_qty()[String(item_id)] ?? 0) + Number(qty) }),
  /** These services answer in Chinese alone. */
  get_coupon_list: () => ({ clang: '' }),
}

/** Leaves out the fields that a service doesn't read, and writes others in the form that it takes. */
export const requestWithout =
  (unread: Record<string, string>, words = written) =>
  (todo: string, own: Fields = {}): Fields => {
    const fields = request(todo, { ...own, ...words[todo]?.(own) })
    for (const name of unread[todo]?.split(' ') ?? []) delete fields[name]
    return fields
  }
