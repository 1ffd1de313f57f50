/*
 * Takes a sale from the stock check to its receipts. `check_stock` remembers the cart under the
 * staff member's e-mail, and `checkout_pos_v4` compares the order with that cart before it is
 * taken, so the check has to come first. One sale may be split into several orders, which share a
 * `setrand` and differ in `cs_id`. `pos_cart` stands apart: it keeps the cart's latest view for a
 * customer display.
 */
import { stockRecord } from '../catalogue.ts'
import { type Commands, command, refusal, text } from '../command.ts'
import type { Fields, Value } from '../form.ts'
import { objection } from '../objections.ts'
import { linesOf, ordersOfSale, take, taken } from '../orders.ts'
import { receipts } from '../receipt.ts'
import type { Shop } from '../shop.ts'
import type { StaffMember } from '../staff.ts'
import { drawers, shops, warehouses } from '../store.ts'

/**
 * What makes two orders the same: the price, and each line's key and quantity in their order, such
 * as `50,12 2,15 1`. Other fields may differ in a repeat.
 */
const content = ({ cart_list, checkoutprice }: Fields) =>
  [checkoutprice, ...linesOf(cart_list).map(([key, { item_qty }]) => `${key} ${item_qty}`)].join()

/** The cart that an order is made from: as the stock check saw it, with what was ordered from it before. */
function wholeCart(shop: Shop, { email }: StaffMember, fields: Fields): Value | undefined {
  const seen = shop.checked.get(email)
  const checked = Object.fromEntries(linesOf(seen?.cart))
  const lines = linesOf(fields.cart_list)
  // A split order may hold fewer lines than were checked, but each has to carry the subtotal that
  // the check saw.
  const holds = lines.every(([key, { item_subtotal }]) => checked[key]?.item_subtotal === item_subtotal)
  if (!seen || !holds) return undefined
  // An earlier sale's cart says nothing about this one.
  seen.setrand ??= fields.setrand
  // The first order claims the checked cart for its sale. A new stock check stores a fresh record,
  // which is unclaimed again.
  if (seen.setrand !== fields.setrand) return undefined
  const before = ordersOfSale(shop, fields).flatMap((order) => linesOf(order.fields.cart_list))
  // Where a line is in both, the checked one wins, as it is spread last.
  return { ...Object.fromEntries(before), ...checked }
}

/** Whether an order says truly who sells, and where. */
const isSincere = ({ staffmail, shop_id, warehouse_id, drawer_id }: Fields, by: StaffMember): boolean =>
  staffmail === by.email &&
  shops.some((shop) => shop.shop_id === shop_id) &&
  warehouses.some(({ id }) => id === warehouse_id) &&
  (!drawer_id || drawers.some(({ id, shop_id: at }) => id === drawer_id && at === shop_id))

export const checkout: Commands = {
  check_stock: command('txtToken show_cart_data', ({ fields, shop, by }) => {
    shop.checked.set(by.email, { cart: fields.show_cart_data })
    const stock_info = [...taken(fields.show_cart_data)].flatMap(([id, wanted]) => {
      const stock = stockRecord(shop, id)
      // Products that may be oversold never hold up a sale, nor do quantities of zero or less.
      // With 2 in stock and 3 wanted, the line ends in `2 / 3`.
      if (!stock || Number(stock.oversale) === 1 || Number(stock.item_qty) >= wanted || wanted <= 0) return []
      return `${stock.item_name} ${stock.sub_name}: ${stock.item_qty} / ${wanted}`
    })
    return stock_info.length ? { status: 400, stock_info } : { status: 300 }
  }),

  checkout_pos_v4: command(
    'txtToken shop_id setshop checkoutprice discard_floor_val discard_floor pay_array voucher_array use_macaupass_ecr_payment_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id return_order_id order_pt_get order_pt_use other_fee drawer_id cs_id payment_cost',
    ({ fields, shop, by }) => {
      if (!/^[A-Za-z0-9]{6}$/.test(text(fields.setrand))) return refusal('The sale has no code.')
      if (!isSincere(fields, by))
        return refusal('The staff member, the shop, its warehouse or its drawer is not known.')
      const earlier = ordersOfSale(shop, fields).find((order) => order.fields.cs_id === fields.cs_id)
      // A till that got no answer may send its order again. The same contents get the first
      // order's receipts and nothing is taken twice; other contents are turned down. If
      // `knowsRepeats` is off, the order goes on as a new one.
      if (earlier && shop.knowsRepeats) {
        if (content(earlier.fields) === content(fields)) return { status: 300, ...receipts(shop, earlier) }
        return {
          status: 400,
          msg: `此單已落單 #${earlier.order_no}，內容不同\nThis sale stands already, with other contents`,
        }
      }
      const msg = objection({ shop, fields, whole: wholeCart(shop, by, fields) })
      // `take` runs only when there is no objection, so a refused order is not recorded here.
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
