import { type Html, html } from '../lib/page/html.ts'
import { both } from '../lib/page/texts.ts'
import { items } from './items.ts'

interface Product {
  stock_id?: string
  item_name: string
  item_name_en?: string | null
}

interface Variant {
  stock_id?: string
  sub_name: string
  sub_name_en?: string | null
}

/** Past orders tell the Chinese names alone. The catalogue has the others while it has the product. */
const known = ({ stock_id = '' }: Product | Variant) => items.main.get(stock_id)

/** What a product is called. Many have no English name, and keep their Chinese one in both languages. */
export const productName = (item: Product, more = ''): Html =>
  both(item.item_name, item.item_name_en || known(item)?.item_name_en || item.item_name, more)

/** Which of a product's variants it is: a size, a colour. */
export const variantName = (item: Variant, more = ''): Html =>
  both(item.sub_name, item.sub_name_en || known(item)?.sub_name_en || item.sub_name, more)

/** Which product a dialog is about. */
export const productTitle = (item?: Product & Variant): Html =>
  item ? html`<b>${productName(item)}</b> ${variantName(item)}` : html``

/** A part of a package. It stands there under its stock id. */
export const partName = (
  stock_id: string,
  part: Product & { item_subname: string; item_subname_en?: string | null },
): Html =>
  html`${productName({ ...part, stock_id })} ${variantName({ stock_id, sub_name: part.item_subname, sub_name_en: part.item_subname_en })}`
