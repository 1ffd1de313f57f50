import { items } from '../../products/items.ts'
import type { Cart, CartLine } from '../../sale/types.ts'
import { codeWithStyle, olderKey, withStyle } from './products.ts'

/** A line with the field names of the earliest services. */
const olderLine = (line: CartLine) => ({
  itemtype: line.itemtype,
  item_code: codeWithStyle(line.stock_id, line.sub_sku, line.sub_name),
  item_no: line.sub_barcode,
  item_name: withStyle(line.item_name, line.sub_name),
  item_o_price: line.item_o_price,
  item_price: line.item_price,
  item_ptu: line.item_ptu_total,
  item_qty: line.item_qty,
  item_img: line.item_img,
  item_inStock: line.item_inStock,
  item_subtotal: line.item_subtotal,
  item_subototal: line.item_subototal,
  super_price: line.super_price,
  item_pt: line.item_pt_total,
  ...(line.price_change && {
    item_price_nochg: line.item_price_nochg,
    item_subtotal_nochg: line.item_subtotal_nochg,
  }),
})

export type OlderLine = ReturnType<typeof olderLine>

/** The cart as the earliest services know it: its lines have keys like `i7s0`. */
export const olderCart = (cart: Cart): Record<string, OlderLine> =>
  Object.fromEntries(
    Object.values(cart).map((line) => [olderKey(line.stock_id, line.item_id, items.main.keys()), olderLine(line)]),
  )
