import type { order_requests as currentRequests } from '../../checkout/submit.ts'
import { el } from '../../lib/page/page.ts'
import type { Fields } from '../../lib/service/service.ts'
import { items } from '../../products/items.ts'
import type { Cart, CartLine } from '../../sale/types.ts'
import { keepTypedAddress } from '../classic/mails.ts'
import { levelOf } from '../fourth/order.ts'
import { discountOf } from './one-discount.ts'
import { tileName, withStyle } from './products.ts'

/** A line in the older words. */
function olderLine(line: CartLine): Fields {
  const { itemtype, item_o_price, item_price, item_qty, item_img, item_inStock } = line
  return {
    itemtype,
    item_code: withStyle(line.sub_sku, line.sub_name),
    item_no: line.sub_barcode,
    item_name: withStyle(line.item_name, line.sub_name),
    item_o_price,
    item_price,
    item_ptu: line.item_ptu_total,
    item_qty,
    item_img,
    item_inStock,
    item_subtotal: line.item_subtotal,
    item_subototal: line.item_subototal,
    super_price: line.super_price,
    item_pt: line.item_pt_total,
    ...(line.price_change && {
      item_price_nochg: line.item_price_nochg,
      item_subtotal_nochg: line.item_subtotal_nochg,
    }),
  }
}

/** The fields of an order, in their order. */
const fields =
  'shop_id setshop checkoutprice pay_array voucher_array discount_type disval discount cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel'

/** One order for the whole cart, with its one discount. */
export const order_requests: typeof currentRequests = (order, cart: Cart) => {
  keepTypedAddress(order, el('inputemail').value)
  const { discount_amount, discount_type, disval } = discountOf(order)
  const lines = Object.values(cart).map((line) => [
    tileName(line.stock_id, line.item_id, items.main.keys()),
    olderLine(line),
  ])
  const all: Fields = {
    ...order,
    lv_name: levelOf(order),
    checkoutprice: Number(order.checkoutprice).toFixed(1),
    // A level's is of kind 2, and so is none at all.
    discount_type: Number(disval) && ['0', '1'].includes(String(discount_type)) ? discount_type : '2',
    disval,
    discount: discount_amount,
    cart_list: Object.fromEntries(lines),
  }
  const own = Object.fromEntries(fields.split(' ').map((name) => [name, all[name]]))
  return [{ todo: 'checkout_pos_v2', fields: own, lines: cart }]
}
