import { stockRecord } from '../catalogue.ts'
import { type Commands, command, refusal, text } from '../command.ts'
import type { Fields, Value } from '../form.ts'
import { linesOf, objection, take, taken } from '../orders.ts'
import { receipts } from '../receipt.ts'
import type { Shop } from '../shop.ts'

const content = ({ cart_list, checkoutprice }: Fields) =>
  [checkoutprice, ...linesOf(cart_list).map(([key, { item_qty }]) => `${key} ${item_qty}`)].join()

/** The cart that an order was made from: as the stock check saw it, with what was ordered from it before. */
function wholeCart(shop: Shop, staff: string, { cart_list, setrand }: Fields): Value | undefined {
  const checked = Object.fromEntries(linesOf(shop.checked.get(staff)))
  const known = linesOf(cart_list).every(([key, { item_subtotal }]) => checked[key]?.item_subtotal === item_subtotal)
  const before = shop.kept.orders.filter(({ fields }) => fields.setrand === setrand)
  const lines = before.flatMap(({ fields }) => linesOf(fields.cart_list))
  return { ...Object.fromEntries(lines), ...(known ? checked : Object.fromEntries(linesOf(cart_list))) }
}

export const checkout: Commands = {
  check_stock: command('txtToken show_cart_data', ({ fields, shop, by }) => {
    shop.checked.set(by.email, fields.show_cart_data)
    const stock_info = [...taken(fields.show_cart_data)].flatMap(([id, wanted]) => {
      const stock = stockRecord(shop, id)
      if (!stock || Number(stock.oversale) === 1 || Number(stock.item_qty) >= wanted || wanted <= 0) return []
      return `${stock.item_name} ${stock.sub_name}: ${stock.item_qty} / ${wanted}`
    })
    return stock_info.length ? { status: 400, stock_info } : { status: 300 }
  }),

  checkout_pos_v4: command(
    'txtToken shop_id setshop checkoutprice discard_floor_val discard_floor pay_array voucher_array use_macaupass_ecr_payment_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id return_order_id order_pt_get order_pt_use other_fee drawer_id cs_id payment_cost',
    ({ fields, shop, by }) => {
      if (!/^[A-Za-z0-9]{6}$/.test(text(fields.setrand))) return refusal('The sale has no code.')
      const { orders } = shop.kept
      const earlier = orders.find(
        ({ fields: { setrand, cs_id } }) => setrand === fields.setrand && cs_id === fields.cs_id,
      )
      if (earlier && shop.knowsRepeats) {
        if (content(earlier.fields) === content(fields)) return { status: 300, ...receipts(shop, earlier) }
        return {
          status: 400,
          msg: `此單已落單 #${earlier.order_no}，內容不同\nThis sale stands already, with other contents`,
        }
      }
      const msg = objection(shop, fields, wholeCart(shop, by.email, fields))
      return msg ? { status: 400, msg } : { status: 300, ...receipts(shop, take(shop, fields)) }
    },
  ),

  pos_cart: command(
    'carthtml txtToken hostname connentcode discount_area_html odiscount_area_html price_option_area',
    ({ fields, shop }) => {
      shop.views.set(text(fields.hostname), fields)
      return { status: 300 }
    },
  ),
}
