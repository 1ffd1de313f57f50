/*
 * Tells what a customer can choose for a product: the option groups of a drink, or the variants
 * that fill the parts of a package. Both answers start from a stock record, whose flags and JSON
 * texts the catalogue has prepared from the shelves. A product that has no such choice gets the
 * same reply as one that does not exist.
 */
import type { StockRecord } from '../../src/sale/types.ts'
import { type Commands, command, text } from '../command.ts'
import { stock, stockRecord } from './catalogue.ts'

const unknown = { status: 400, message: '沒有此商品 No such product' }

/** The variants that a customer may choose for one product of a package: all of them, or a fixed one. */
const variants = (records: StockRecord[], parts: { item_id: string; product_stock_id: string }[], product: string) =>
  records.filter(
    ({ id, item_id }) =>
      item_id === product &&
      parts.some((part) => part.item_id === product && ['0', id].includes(part.product_stock_id)),
  )

export const choices: Commands = {
  show_super_option: command('txtToken item_id stock_id', ({ fields, shop }) => {
    const record = stockRecord(shop, text(fields.stock_id))
    // Records hold texts, so the flag is compared with '1' and not with a number.
    if (!record || record.item_id !== fields.item_id || record.super_option_val !== '1') return unknown
    const { item_id, super_option_json } = record
    return { status: 300, vela_product_list: { item_id, super_option_json }, store_product_stock_list: record }
  }),

  show_packack_item: command('txtToken item_id warehouse_id', ({ fields, shop }) => {
    const records = stock(shop, text(fields.warehouse_id))
    const record = records.find(({ item_id }) => item_id === fields.item_id)
    // This check must come before the parsing: the catalogue writes `{}` for a product that is no
    // package, and `map` would fail on that. An unknown warehouse has no records and ends here
    // too.
    if (record?.package_val !== '1') return unknown
    const { item_id, package_val, package_items } = record
    const parts: { item_id: string; product_stock_id: string }[] = JSON.parse(package_items!)
    // In the first warehouse, package 301 fixes 201 to stock 12011 but has '0' for 202, so 202
    // offers 12021, 12022 and 12023. Quantities are not looked at, so a variant that is sold out
    // is still among them.
    const offered = parts.map(({ item_id }) => [
      item_id,
      Object.fromEntries(variants(records, parts, item_id).map((variant) => [variant.id, variant])),
    ])
    // Objects list whole-number keys in rising order, so package 303 comes out as 404, 405, 503.
    // The order of its parts, with 503 first, survives in `package_items`.
    return {
      status: 300,
      vela_product_list: { item_id, package_val, package_items },
      package_product: Object.fromEntries(offered),
    }
  }),
}
