/*
 * Builds the text of shelf labels, with the printer's control codes in it, from a stock record as
 * it stands now. The request is checked first, then one label is put together and repeated for the
 * number of copies.
 */
import { type Commands, command, text } from '../command.ts'
import { stockRecord } from './catalogue.ts'
import { tiers } from './offers.ts'

/**
 * `dc_type` picks the form by position, so the order of the array must match it. Product 101
 * prints `10+ : -20%`, 105 prints `10+ : $30` and 501 prints `3+ : -$5`.
 */
const tier = ({ min_qty, dc_type, dc_val }: (typeof tiers)[number]) =>
  `${min_qty}+ : ${[`$${dc_val}`, `-${dc_val}%`, `-$${dc_val}`][Number(dc_type)]}\n`

export const labels: Commands = {
  /** Type 5 has name, price and barcode; type 7 also has the quantity prices. */
  print_label_code_local: command(
    'txtToken clang staff_email warehouse_id super_price print_type stock_id label_qty',
    ({ fields, shop }) => {
      const record = stockRecord(shop, text(fields.stock_id))
      const quantity = Number(fields.label_qty)
      // An empty quantity becomes 0 and a word becomes NaN; both are turned down, as is 2.5. The
      // upper limit also bounds the length of the repeated text.
      if (!record || !Number.isInteger(quantity) || quantity < 1 || quantity > 200) return { status: 400 }
      const offers = fields.print_type === '7' ? tiers.filter(({ item_id }) => item_id === record.item_id) : []
      // The codes are ESC/POS: reset and centre at the top, double height around the price, and a
      // cut at the end. As a label starts with a reset and ends with a cut, copies can simply
      // follow one another.
      const label = [
        `\x1b@\x1ba\x01${record.item_name}\n${record.sub_name}\n`,
        fields.super_price === '1' ? '特價 Special\n' : '',
        `\x1d!\x01$${Number(record.shop_price0).toFixed(2)}\n\x1d!\x00`,
        ...offers.map(tier),
        `${record.sub_barcode}\n\x1dVB\x00`,
      ]
      return { status: 300, text: label.join('').repeat(quantity) }
    },
  ),
}
