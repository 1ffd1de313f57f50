import { parsed } from '../../lib/lists.ts'
import { cents } from '../../lib/money.ts'
import { marking } from '../../products/prices.ts'
import type { Numeric, StockRecord } from '../../sale/types.ts'

/** A product as the earliest services tell it: all its styles in one record, at one price. */
export interface Product extends Record<'item_id' | 'item_code' | 'item_no' | 'item_category', string> {
  /** Another code of the product. */
  item_sku2?: string | null
  item_type: Numeric
  nowprice?: Numeric
  /** 0 if the price list has no price. */
  shop_price?: Numeric
  shop_price1?: Numeric
  shop_price2?: Numeric
  /** 1: at a special price. Each price list has a mark of its own. At first there was one for all, `super_price`. */
  super_shopprice?: Numeric
  super_shopprice1?: Numeric
  super_shopprice2?: Numeric
  super_price?: Numeric
  /**
   * JSON texts: the stock of each style, and its code. A style may have the name ''. If that is the only one and has no code, the
   * product has no styles.
   */
  item_style: string
  lt_item_style: string | null
}

/** What is paid with points costs no money. */
const priceOf = ({ item_type }: Product, price?: Numeric) => (Number(item_type) === 100 ? 0 : price)

/** 0 means that a list has no price, which the current screen knows as -1. Then the web price counts. */
const onList = (price?: Numeric): Numeric => (cents(price) ? price! : -1)

/** A product as the present catalogue has it: one stock record for each style, named by product and style. */
export function stockRecords(product: Product): StockRecord[] {
  const { item_id, item_code, item_no, item_sku2, item_category } = product
  const stock: Record<string, Numeric> = parsed(product.item_style) ?? {}
  const told = Object.entries<string>(parsed(product.lt_item_style) ?? {})
  const styles = told.some(([style, code]) => style || code) ? told : []
  // The product may have the same code as one of its styles. A scan of that code means the style.
  const codes = [item_no, item_sku2].filter((code) => !styles.some(([, ofStyle]) => ofStyle === code))
  return (styles.length ? styles : [[undefined, item_no]]).map(([name, code]) => {
    const style = name ?? ''
    const record: Partial<StockRecord> = {
      ...product,
      // The closing bracket ends the id: without it, the id of style “S” would also be the beginning of “Small”.
      id: name === undefined ? item_id : `${item_id}(${name})`,
      sub_id: style,
      sub_name: style,
      sub_name_en: style,
      sub_sku: item_code,
      sub_barcode: code,
      // Staff find the product by these codes, too.
      item_category: [item_category, ...codes].join(' '),
      item_qty: stock[style] ?? 0,
      now_price: priceOf(product, product.nowprice),
      shop_price0: priceOf(product, onList(product.shop_price)),
      shop_price1: priceOf(product, onList(product.shop_price1)),
      shop_price2: priceOf(product, onList(product.shop_price2)),
      super_shopprice0: product.super_shopprice,
    }
    return record as StockRecord
  })
}

/** The second generation as it was first knows one mark of a special price, whatever the price list. */
export const markByProduct = (): void =>
  void Object.assign(marking, {
    special: (item) => Number((item as Partial<Product>).super_price) || 0,
  } satisfies typeof marking)

/** For the earliest services, a style is a part of the product's name. */
export const withStyle = (text: string, style: string): string => [text, style].filter(Boolean).join('-')

/** The product's code with its style. The hyphen stays where the style has no name: `T104-`. */
export const codeWithStyle = (id: string, sub_sku: string, style: string): string =>
  id.endsWith(')') ? `${sub_sku}-${style}` : sub_sku

/** The ids of a product's stock records, one for each style. */
export const stylesOf = (item_id: string, known: Iterable<string>): string[] =>
  [...known].filter((id) => id === item_id || id.startsWith(`${item_id}(`))

/**
 * The key of a line in a cart that is sent or parked. The earliest services number a product's styles: `i7s0` is the first of
 * product 7. A download may change the numbers.
 */
export function olderKey(id: string, item_id: string, known: Iterable<string>): string {
  if (id === item_id) return `i${id}`
  const place = stylesOf(item_id, known).indexOf(id)
  // The style has left the catalogue, and has no number any more.
  return place < 0 ? id : `i${item_id}s${place}`
}
