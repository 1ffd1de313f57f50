import { type Answer, type Call, type Command, type Commands, command, refusal, text } from '../command.ts'
import { commands } from '../commands.ts'
import type { Fields, Value } from '../form.ts'
import { linesOf } from '../orders/orders.ts'
import { warehouseOf } from '../products/catalogue.ts'
import { shops } from '../store.ts'
import { drawerOf } from '../takings/takings.ts'
import { mails } from './mails.ts'

/** Older sales screens don't choose a cash drawer, so the service does. */
export const drawer = ({ fields, shop, by }: Call) => drawerOf(shop, by.email, fields.shop_id ?? shops[0]!.shop_id)

/** What the lines of an order come to in one of their fields. */
const sumOf = (cart: Value | undefined, name: string): string =>
  String(linesOf(cart).reduce((all, [, line]) => all + Math.sign(Number(line.item_qty)) * Number(line[name]), 0))

/** The fields that the current commands need, and older sales screens don't send. */
export const missingFields: Record<string, (call: Call) => Fields> = {
  upload_tmp: ({ shop, by }) => {
    const { lang = '', ...kept } = shop.kept.staffStates[by.email] ?? {}
    return { ...kept, pos_lang: lang }
  },
  get_wholesale_price: ({ fields }) => ({ warehouse_id: warehouseOf(text(fields.stock_id)) }),
  checkout_pos_v4: (call) => ({
    discard_floor: '0',
    discard_floor_val: '0',
    use_macaupass_ecr_payment_array: '',
    cs_id: '0',
    payment_cost: '',
    drawer_id: drawer(call),
    return_order_id: '0',
    order_pt_get: sumOf(call.fields.cart_list, 'item_pt'),
    order_pt_use: sumOf(call.fields.cart_list, 'item_ptu'),
  }),
  order_order_status_pos: () => ({ sale_shop: '' }),
  pt_auto_save_add: () => ({ type: '1' }),
  payout_record: (call) => ({ type: '0', drawer_id: drawer(call) }),
  refundpayway: (call) => ({ drawer_id: drawer(call) }),
  getreport2: (call) => ({ drawer_id: drawer(call) }),
  getreport2_print: (call) => ({ drawer_id: drawer(call) }),
}

/** Gives fields of older sales screens the form that the current commands need. */
export const conversions: Record<string, (fields: Fields) => Fields> = {
  /** The discount of a member's level was type 2, and is type 3 now. */
  checkout_pos_v4: ({ discount_info_array }) => {
    const kinds = Object.entries(discount_info_array as Record<string, Record<string, string>>)
    const now = kinds.map(([type, one]) => [type, one.discount_type === '2' ? { ...one, discount_type: '3' } : one])
    return { discount_info_array: Object.fromEntries(now) }
  },
  /**
   * The seventh generation doesn't name the parts of a package, so it is checked like a single product. Only the ninth sends
   * `super_option_val`.
   */
  get_wholesale_price: ({ item_package_val, ...fields }): Fields =>
    item_package_val === '2' && !('super_option_val' in fields) ? { item_package_val: '0' } : {},
  /** Older sales screens send a member's code as `ctoken128`, the current one as `c_token128`. */
  checkout_voucher_v2: ({ qrcode }) => ({ qrcode: text(qrcode).replace('token', '_token') }),
}

export const pick = (names: string, record: object): Record<string, unknown> =>
  Object.fromEntries(Object.entries(record).filter(([name]) => names.split(' ').includes(name)))

/** What older sales screens know of a product. */
const product =
  'id item_id sub_id item_name item_name_en sub_name sub_name_en sub_sku sub_barcode item_category item_o_price now_price shop_price0 shop_price1 shop_price2 super_shopprice0 super_shopprice1 super_shopprice2 pt_get pt_use item_qty oversale item_type main_photo super_option_val package_val issetcost ppc arr_date'
/** What older sales screens know of an order in the list. */
export const ofSummary =
  'order_id order_status payment_status ship_status order_date ship_type ship_name ship_tel ship_address user_email total_price checkout_price order_type pay_way pay_way_text pay_array ver'

/** What sales screens before the ninth generation know of a coupon. */
const ofCoupon = 'coupon_id coupon_type coupon_val with_vip with_sale with_type order_type coupon_buyup'

const lists = (product: string, names: string): Record<string, string> => ({
  vela_order_list: ofSummary,
  coupon_detail: ofCoupon,
  shop_coupon_list: `${ofCoupon} coupon_code coupon_name user_id onetime`,
  product_list: product,
  store_product_stock_list: product,
  store_product_stock_package_list: product,
  vela_product_list: 'package_val package_items package_edit_date super_option_json',
  // Before the ninth generation, packages of stored credit had no coupons or points.
  ...(!names.includes('free_coupon_name') && { store_voucher_list: 'id voucher_val voucher_price voucher_img' }),
})

/** Of an answer, what older sales screens read. */
export function only(names: string, answer: Answer, ofProduct = product): Answer {
  const told = Object.entries(pick(`message msg ${names}`, answer)).map(([name, value]) => {
    const list = lists(ofProduct, names)[name]
    if (!list || !value || typeof value !== 'object') return [name, value]
    return [name, Array.isArray(value) ? value.map((record) => pick(list, record)) : pick(list, value)]
  })
  return { ...Object.fromEntries(told), status: answer.status }
}

/**
 * A command that takes exactly the fields that older sales screens send. One with a `?` may be missing, such as an
 * empty list.
 */
export function exactly(takes: string, run: Command['run']): Command {
  const names = takes.split(' ')
  const known = ['todo', ...names.map((name) => name.replace('?', ''))]
  return command(names.filter((name) => !name.endsWith('?')).join(' '), (call) => {
    const unknown = Object.keys(call.fields).filter((name) => !known.includes(name))
    return unknown.length
      ? refusal(`No older screen sends ${unknown.join(', ')} with "${call.fields.todo}".`)
      : run(call)
  })
}

/**
 * Runs a current command for an older sales screen. `takes` names the fields that it sends, `gives` those that it reads (all, if
 * missing), and `ofProduct` those that it knows of a product.
 */
const older = (convert: typeof conversions, todo: string, [takes, gives, ofProduct]: Rows[string]): Command =>
  exactly(takes, (call) => {
    const fields = { ...missingFields[todo]?.(call), ...call.fields, ...convert[todo]?.(call.fields) }
    const answer = commands[todo]!.run({ ...call, fields })
    if (todo !== 'checkout_pos_v4' || answer.status !== 300) return gives ? only(gives, answer, ofProduct) : answer
    return { ...only(gives!, answer), ...mails(answer, text(fields.mem_email)) }
  })

export type Rows = Record<string, readonly [takes: string, gives?: string, ofProduct?: string]>

/** The commands of an older address: `same` names those that haven't changed since, `rows` has all others. */
export const olderCommands = (rows: Rows, same: string, convert = conversions): Commands => ({
  ...Object.fromEntries(
    same
      .split(' ')
      .filter(Boolean)
      .map((todo) => [todo, older(convert, todo, [commands[todo]!.needs])]),
  ),
  ...Object.fromEntries(Object.entries(rows).map(([todo, row]) => [todo, older(convert, todo, row)])),
})
