import { type Commands, command, text } from '../command.ts'
import { commands } from '../commands.ts'
import { seventh, unchanged } from './index7.ts'
import { inMarkup, withLinesOfNinth } from './lines.ts'
import { olderCommands, type Rows } from './older.ts'

/** What the ninth generation sends, and reads of the answers, besides what the seventh does. */
const more: Record<string, readonly [takes: string, gives: string]> = {
  upload_tmp: ['discard_floor', ''],
  download_tmp: ['', 'discard_floor'],
  search_product2: ['', 'free_coupon_name'],
  get_wholesale_price: ['super_option_val', ''],
  update_cart: ['user_id', 'store_discount_product_list'],
  nqrc_myid: ['', 'set_pt pt_save_type pt_auto_save'],
  checkout_pos_v4: ['discard_floor_val discard_floor other_fee', ''],
}

/** At the seventh generation's address, fields that only the ninth sends are `optional`. */
const rows = (optional: '' | '?'): Rows => ({
  ...seventh,
  ...Object.fromEntries(
    Object.entries(more).map(([todo, [takes, gives]]) => {
      const [known, read] = seventh[todo]!
      const added = takes.split(' ').map((name) => name && `${name}${optional}`)
      return [todo, [[known, ...added].join(' ').trim(), read && `${read} ${gives}`]]
    }),
  ),
  pt_auto_save_add: ['getToken txtToken clang user_id'],
  // At its own address, the ninth generation gets every field of a coupon.
  ...(!optional && {
    get_coupon: ['coupon_code token txtToken'],
    get_coupon_list: ['getToken clang user_id txtToken'],
  }),
})

/** The ninth generation asks for the gifts of one rule at a time. */
const gifts: Commands = {
  add_store_discount_product: command(
    'getToken get_products now_domain user_id obj_user use_times dp_id store_id',
    (call) => {
      const rule = text(call.fields.dp_id)
      const fields = { ...call.fields, discount_product_list: { [rule]: '1' } }
      const answer = commands.add_store_discount_product!.run({ ...call, fields })
      const stock = answer.store_product_stock_list as Record<string, object[]> | undefined
      return stock ? { status: 300, store_product_stock_list: stock[rule] } : answer
    },
  ),
}

const same = `${unchanged} check_change_product`
const ninth = withLinesOfNinth(olderCommands(rows(''), same))
export const index9: Commands = {
  ...ninth,
  ...gifts,
  getshoporder: inMarkup(ninth.getshoporder!, 'shiptype'),
}

/** `index_v90` sends its commands to the seventh generation's address. */
export const index7 = { ...withLinesOfNinth(olderCommands(rows('?'), same)), ...gifts }
