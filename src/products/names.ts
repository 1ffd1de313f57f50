import { present } from '../lib/lists.ts'
import { type Html, html } from '../lib/page/html.ts'
import { both, named, type Words } from '../lib/page/texts.ts'
import { itemOf } from './items.ts'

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

/** The product in the catalogue, for its English name: past orders have only Chinese ones. */
const known = ({ stock_id }: Product | Variant) => (stock_id ? itemOf(stock_id) : undefined)

export const productNames = (item: Product): Words =>
  named(item.item_name, [item.item_name_en, known(item)?.item_name_en].find(present))

export const productName = (item: Product, more = ''): Html => both(...productNames(item), more)

/** The name of a variant: a size or a colour. Not every one has a name. */
export function variantName(item: Variant, more = ''): Html {
  const names = named(item.sub_name, [item.sub_name_en, known(item)?.sub_name_en].find(present))
  return html`${names[0] && both(...names, more)}`
}

/** A product's barcode as it is shown. Not every product has one. */
export const barcodeOf = (item?: { sub_barcode: string }): string =>
  item && present(item.sub_barcode) ? item.sub_barcode : ''

/** The product as the title of a dialog. */
export const productTitle = (item?: Product & Variant): Html =>
  item ? html`<b>${productName(item)}</b> ${variantName(item)}` : html``

/** The name of a package's part. In the package, its key is the stock id. */
export const partName = (
  stock_id: string,
  part: Product & { item_subname: string; item_subname_en?: string | null },
): Html =>
  html`${productName({ ...part, stock_id })} ${variantName({ stock_id, sub_name: part.item_subname, sub_name_en: part.item_subname_en })}`
