import { listed } from '../../lib/lists.ts'
import { arrange, type Catalogue } from '../../products/catalogue.ts'
import type { StockRecord } from '../../sale/types.ts'
import { type Product, stockRecords } from './products.ts'

/** Prepares a catalogue whose products have styles. `change` is for a screen that reads their records otherwise. */
export function arrangeStyles(
  { product_list, total_vela_product, ...answer }: Partial<Catalogue>,
  change = (record: StockRecord) => record,
): ReturnType<typeof arrange> {
  const products = listed<Product>(product_list).slice(0, Number(total_vela_product))
  const records = products.flatMap(stockRecords).map(change)
  // Its service knows no warehouse.
  return arrange({ ...answer, product_list: records, total_vela_product: records.length, warehouse_id: '0' })
}
