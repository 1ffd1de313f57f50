import { holding } from '../../cart/held-cart.ts'
import { amount, cents } from '../../lib/money.ts'
import type { OrderLine } from '../../orders/order.ts'
import { items } from '../../products/items.ts'
import { listPrice } from '../../products/prices.ts'
import { changedValues } from '../../sale/cart.ts'
import { priceList } from '../../sale/price-list.ts'
import type { Cart, CartLine } from '../../sale/types.ts'
import type { written } from './requests.ts'

/** Before the seventh generation, a line had one sum of points for all its pieces, positive even for returned goods. */
const ofAllPieces = (line: CartLine): CartLine => ({
  ...line,
  item_pt: Math.abs(line.item_pt),
  item_ptu: Math.abs(line.item_ptu_total),
})

/** Older services send each line of a past order with the points for all its pieces. */
export function readPoints({ order_product }: { order_product?: Record<string, OrderLine> | null }): void {
  for (const line of Object.values(order_product ?? {})) line.item_ptu = Number(line.item_ptu) / Number(line.item_qty)
}

/** Parks each line with the points of all its pieces: an older till may open the cart. */
export const holdOlderLines = (): void => {
  holding.write = (cart: Cart) => changedValues(cart, ofAllPieces)
}

/** All that the services up to the fifth know of a line. */
export const ofFifth: (keyof CartLine)[] = [
  ...(['itemtype', 'item_id', 'stock_id', 'sub_sku', 'sub_barcode', 'item_name', 'sub_name', 'item_o_price'] as const),
  ...(['item_price', 'item_ptu', 'item_qty', 'item_img', 'item_inStock', 'item_subtotal', 'item_subototal'] as const),
  ...(['super_price', 'item_pt', 'item_price_nochg', 'item_subtotal_nochg'] as const),
]
export const ofSixth: typeof ofFifth = [
  ...ofFifth,
  ...(['nowprice', 'super_option_total', 'super_option_text', 'super_option_json', 'super_option_val'] as const),
]
export const ofSeventh: typeof ofFifth = [
  ...ofSixth,
  ...(['item_ptu_total', 'item_pt_total', 'package_val', 'package_items', 'package_items_chk'] as const),
  ...(['oversale', 'stock_status'] as const),
]
export const ofNinth: typeof ofFifth = [
  ...ofSeventh,
  ...(['price_change', 'package_edit_date'] as const),
  // Gifts have these, and goods of a past order that is sold again have some of them.
  ...(['discount_product', 'dp_id', 'status', 'item_type', 'real_id', 'item_subname', 'item_subname_en'] as const),
]

/** Older tills show the date of a parked cart just as it is stored: 2023年12月5日9時3分7秒. */
export function dateOlderCarts(): void {
  holding.date = (now) => {
    const day = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
    const parts = [...day, now.getHours(), now.getMinutes(), now.getSeconds()]
    return parts.map((part, at) => `${part}${'年月日時分秒'[at]}`).join('')
  }
}

/** A member's cart that was parked without its price list keeps its prices, as if staff had typed them. */
export const keepAgreedPrices = (): void => {
  const agreed = (line: CartLine): CartLine => ({
    ...{ item_price_nochg: line.item_price, item_subtotal_nochg: line.item_subtotal },
    ...line,
    price_change: 1,
    nowprice: amount(cents(line.item_price) - cents(line.super_option_total)),
  })
  holding.forMember = (cart) => changedValues(cart, (line, key) => (key.startsWith('A-') ? agreed(line) : line))
}

/**
 * Up to the seventh generation, an order has the list price as `nowprice`, even if staff have typed another price, and describes
 * options in words alone. Returned goods are sent as they are.
 */
export const asListed = (line: CartLine): CartLine => {
  if (line.item_qty < 0) return line
  const item = line.price_change ? items.main.get(line.stock_id) : undefined
  return { ...line, nowprice: (item && listPrice(item, priceList())) ?? line.nowprice, super_option_json: '' }
}

/**
 * Sends only those fields of each line that a service knows. Many servers take no more than a thousand fields in one request,
 * which a long cart would exceed.
 */
export function shortLines(
  known: typeof ofFifth,
  read: (line: CartLine, key: string) => CartLine = (line) => ofAllPieces(asListed(line)),
): typeof written {
  const short = (line: CartLine) =>
    Object.fromEntries(known.filter((name) => name in line).map((name) => [name, line[name]]))
  const all = (cart: unknown) =>
    changedValues(cart as Record<string, object>, (line, key) => short(read(line as CartLine, key)))
  return {
    check_stock: ({ show_cart_data }) => ({ show_cart_data: all(show_cart_data) }),
    checkout_pos_v4: ({ cart_list }) => ({ cart_list: all(cart_list) }),
  }
}
