import { type Html, html } from '../lib/html.ts'
import { both } from '../lib/texts.ts'
import type { CartLine, StockRecord } from '../sale/types.ts'

type Product = Pick<StockRecord | CartLine, 'item_name' | 'item_name_en' | 'sub_name' | 'sub_name_en'>

/** What a product is called. Many have no English name, and keep their Chinese one in both languages. */
export const productName = ({ item_name, item_name_en }: Product, more = ''): Html =>
  both(item_name, item_name_en || item_name, more)

/** Which of a product's variants it is: a size, a colour. */
export const variantName = ({ sub_name, sub_name_en }: Product, more = ''): Html =>
  both(sub_name, sub_name_en || sub_name, more)

/** Which product a dialog is about. */
export const productTitle = (item?: Product): Html =>
  item ? html`<b>${productName(item)}</b> ${variantName(item)}` : html``
