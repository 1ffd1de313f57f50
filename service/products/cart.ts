/*
 * Answers two requests of the cart: the quantity prices of one line, and the goods and offers of a
 * whole cart. Both turn form maps into pairs with `units`, look up stock by id as it stands now,
 * and filter the shared `tiers` by product. The first ties its ids to the warehouse that the form
 * names. The second takes the warehouse from the stock id itself. Neither of them writes to the
 * shop's stock.
 */
import type { StockRecord } from '../../src/sale/types.ts'
import { type Commands, command, refusal, text } from '../command.ts'
import type { Value } from '../form.ts'
import { stockRecord, warehouseOf } from './catalogue.ts'
import { giftRules, tiers } from './offers.ts'

/** A map of ids to numbers of units, as a form holds it. */
const units = (value: Value | undefined): [id: string, quantity: number][] =>
  Object.entries((value ?? {}) as Record<string, Value>).map(([id, quantity]) => [id, Number(quantity)])

/** Goods on pre-sale come with the next harvest. */
const arrival = ({ item_type }: StockRecord) => (item_type === '1' ? '2027-04-12' : '')

export const cart: Commands = {
  get_wholesale_price: command(
    'txtToken item_id qty stock_id warehouse_id item_package_val super_option_val store_id',
    ({ fields, shop }) => {
      // The first digit of a stock id tells its warehouse, so an id from elsewhere yields
      // undefined even if such a record exists.
      const lying = (id: string) => (warehouseOf(id) === fields.warehouse_id ? stockRecord(shop, id) : undefined)
      // The line of a package is named by its own stock and that of its parts.
      const [id = '', ...partIds] = text(fields.stock_id).split('_')
      // For `13011_12011_12022`, `id` is 13011, a package in the first warehouse, and `partIds`
      // holds 12011 and 12022.
      const record = lying(id)
      if (record?.item_id !== fields.item_id) return { status: 400, message: '沒有此商品 No such product' }
      // Parts must be there exactly when the form says '2', so a plain line with parts fails as
      // does a package line without them. `every` holds for an empty list, which lets plain lines
      // through.
      if (partIds.length > 0 !== (fields.item_package_val === '2') || !partIds.every(lying)) {
        return refusal(`The line ${fields.stock_id} is no package as the shop knows it.`)
      }
      const { package_val, package_items, super_option_json } = record!
      const product = {
        arr_date: arrival(record!),
        package_edit_date: '0',
        package_val,
        package_items,
        super_option_json,
      }
      // The keys alone count here; the quantities are dropped. An id that lies in another
      // warehouse or is unknown becomes an empty list, which `flatMap` leaves out.
      const parts = units(fields.chk_package_item).flatMap(([id]) => lying(id) ?? [])
      // The filter keeps the order of `tiers`, which matters because the first tier that fits
      // holds: product 101 gets 10 pieces before 5.
      const wholesale_price_list = tiers.filter(({ item_id }) => item_id === fields.item_id)
      return {
        status: 200,
        store_product_stock_list: [record],
        vela_product_list: [product],
        store_product_stock_package_list: parts.map((part) => ({ ...part, arr_date: arrival(part) })),
        wholesale_price_list,
        total_wholesale_price: wholesale_price_list.length,
      }
    },
  ),

  update_cart: command('txtToken package_val store_id user_id', ({ fields, shop }) => {
    const items = units(fields.item_id_qty)
    if (!items.length) return refusal('The cart sells nothing.')
    // Written as a negation so that NaN is caught too: a quantity of "x" becomes NaN, and `NaN <=
    // 0` would be false and let it pass.
    const odd = items.find(([, quantity]) => !(quantity > 0))
    if (odd) return refusal(`The cart holds ${odd[1]} of product ${odd[0]}.`)
    // Ids without a record are left out of the reply below, so the list may be shorter than the
    // map that was sent.
    const wanted = units(fields.stock_id_qty).map(([id]) => id)
    return {
      status: 200,
      shop_item_wholesale_price_list: tiers.filter(({ item_id }) => items.some(([id]) => id === item_id)),
      store_product_stock_list: wanted.flatMap((id) => stockRecord(shop, id) ?? []),
      store_discount_product_list: giftRules().filter(({ parents_id }) => parents_id === '1'),
    }
  }),
}
