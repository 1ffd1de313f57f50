import { listed } from '../../lib/lists.ts'
import { arrange, type Catalogue } from '../../products/catalogue.ts'
import type { StockRecord } from '../../sale/types.ts'
import type { Shop } from '../../stored.ts'
import { type Product, stockRecords } from './products.ts'

/** The earliest services know no warehouse: all shops sell from one place, and with one catalogue. */
export const inOnePlace = (vela_shop: readonly Shop[]): Shop[] =>
  listed(vela_shop).map((shop) => ({ ...shop, warehouse_id: '0' }))

/** Prepares a catalogue whose products have styles. `change` is for a screen that reads their records otherwise. */
export function arrangeStyles(
  { product_list, total_vela_product, ...answer }: Partial<Catalogue>,
  change = (record: StockRecord) => record,
): ReturnType<typeof arrange> {
  const products = listed<Product>(product_list).slice(0, Number(total_vela_product))
  const records = products.flatMap(stockRecords).map(change)
  const vela_shop = inOnePlace(answer.vela_shop ?? [])
  return arrange({ ...answer, vela_shop, product_list: records, total_vela_product: records.length, warehouse_id: '0' })
}
