import { either } from '../../src/devices/simulated/plugin.ts'
import { type Commands, command, refusal, text } from '../command.ts'
import type { Fields, Value } from '../form.ts'
import { stockRecord } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'
import { type StaffMember, staff } from '../staff/staff.ts'
import { drawers, shops } from '../store.ts'
import { objection } from './objections.ts'
import { linesOf, ordersOfSale, take, taken } from './orders.ts'
import { receipts } from './receipt.ts'

const content = ({ cart_list, checkoutprice }: Fields) =>
  [checkoutprice, ...linesOf(cart_list).map(([, { stock_id, item_qty }]) => `${stock_id} ${item_qty}`)].join()

/** Orders made without a network are uploaded later, without the consignor's number `cs_id`. */
const isUploaded = ({ offline_val }: Fields): boolean => offline_val === '1'

/** Whether two requests of one sale are about the same part of it. */
function isSamePart(one: Fields, other: Fields): boolean {
  if (!isUploaded(one) && !isUploaded(other)) return one.cs_id === other.cs_id
  const goods = taken(other.cart_list)
  // In an exchange, one request may return goods, and another sell the same goods again.
  return [...taken(one.cart_list)].some(
    ([id, quantity]) => goods.has(id) && Math.sign(goods.get(id)!) === Math.sign(quantity),
  )
}

/** The cart of the whole sale: the goods of its earlier orders, and those that the stock check saw last. */
function wholeCart(shop: Shop, { email }: StaffMember, fields: Fields): Value | undefined {
  const seen = shop.checked.get(email)
  const checked = Object.fromEntries(linesOf(seen?.cart))
  const lines = linesOf(fields.cart_list)
  const holds = lines.every(([key, { item_subtotal }]) => checked[key]?.item_subtotal === item_subtotal)
  if (!seen || !holds) return undefined
  // The stock check may have been for an earlier sale.
  seen.setrand ??= fields.setrand
  if (seen.setrand !== fields.setrand) return undefined
  const before = ordersOfSale(shop, fields).flatMap((order) => linesOf(order.fields.cart_list))
  return { ...Object.fromEntries(before), ...checked }
}

/** Whether an order has the right staff member, shop, warehouse and drawer. */
const hasKnownSender = (
  { staffmail, shop_id, warehouse_id, drawer_id, offline_val }: Fields,
  by: StaffMember,
): boolean =>
  // Staff may upload what a colleague has sold without a network.
  (offline_val === '1' ? staff.some(({ email }) => email === staffmail) : staffmail === by.email) &&
  shops.some((shop) => shop.shop_id === shop_id && shop.warehouse_id === warehouse_id) &&
  (!drawer_id || drawers.some(({ id, shop_id: at }) => id === drawer_id && at === shop_id))

export const checkout: Commands = {
  check_stock: command('txtToken show_cart_data', ({ fields, shop, by }) => {
    shop.checked.set(by.email, { cart: fields.show_cart_data })
    const stock_info = [...taken(fields.show_cart_data)].flatMap(([id, wanted]) => {
      const stock = stockRecord(shop, id)
      if (!stock || Number(stock.oversale) === 1 || Number(stock.item_qty) >= wanted || wanted <= 0) return []
      return `${stock.item_name} ${stock.sub_name}: ${stock.item_qty} / ${wanted}`
    })
    return stock_info.length ? { status: 400, stock_info } : { status: either(300, 200) }
  }),

  checkout_pos_v4: command(
    'txtToken shop_id setshop checkoutprice discard_floor_val discard_floor pay_array voucher_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id return_order_id order_pt_get order_pt_use other_fee drawer_id',
    ({ fields, shop, by }) => {
      const more = isUploaded(fields)
        ? ['order_date', 'order_id_offline_key']
        : ['use_macaupass_ecr_payment_array', 'cs_id', 'payment_cost']
      const missing = more.filter((name) => !(name in fields))
      if (missing.length) return refusal(`The order lacks ${missing.join(', ')}.`)
      if (!/^[A-Za-z0-9]{6}$/.test(text(fields.setrand))) return refusal('The sale has no code.')
      if (!hasKnownSender(fields, by))
        return refusal('The staff member, the shop, its warehouse or its drawer is not known.')
      const earlier = ordersOfSale(shop, fields).find((order) => isSamePart(order.fields, fields))
      if (earlier && shop.knowsRepeats) {
        if (content(earlier.fields) === content(fields)) return { status: 300, ...receipts(shop, earlier) }
        return {
          status: 400,
          msg: `此單已落單 #${earlier.order_no}，內容不同\nThis sale stands already, with other contents`,
        }
      }
      const msg = objection({ shop, fields, whole: wholeCart(shop, by, fields) })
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
