/*
 * Derives the sixth generation's commands from the seventh's rows, mostly by taking fields away,
 * then checks cart lines and converts points both ways.
 */
import type { Commands } from '../command.ts'
import { seventh, unchanged } from './index7.ts'
import { beforeSeventh, tellPoints, withLinesOfSixth } from './lines.ts'
import { olderCommands, type Rows } from './older.ts'

/**
 * The edits below cut exact pieces of text, leading space included, and would silently do nothing
 * if the names in these rows were reordered.
 */
const [order, receipts] = seventh.checkout_pos_v4!
const [orders, listed] = seventh.getshoporderlist!
const { get_coupon_list: _, ...known } = seventh

/** What the sixth generation sends otherwise than the seventh, and reads of the answers. */
const sixth: Rows = {
  ...known,
  get_wholesale_price: ['txtToken item_id qty stock_id', 'store_product_stock_list vela_product_list'],
  update_cart: ['txtToken item_id_qty?', 'shop_item_wholesale_price_list'],
  pos_cart: ['txtToken carthtml hostname connentcode discount_area_html odiscount_area_html'],
  checkout_pos_v4: [order.replace(' order_pt_get order_pt_use', ''), receipts],
  getshoporderlist: [orders.replace(' store_id', ''), listed],
  getshoporder: ['txtToken order_id'],
}

const same = unchanged.replace(' show_packack_item', '')
const commands = withLinesOfSixth(olderCommands(sixth, same, beforeSeventh))
const { needs, run } = commands.getshoporder!

/**
 * An `item_ptu` of 5 on a line of 2 pieces is told as 10.
 */
export const index6: Commands = { ...commands, getshoporder: { needs, run: (call) => tellPoints(run(call)) } }
