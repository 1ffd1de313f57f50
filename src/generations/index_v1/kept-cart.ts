import { isOn } from '../../lib/lists.ts'
import { cents, numeric } from '../../lib/money.ts'
import type { Fields } from '../../lib/service/service.ts'
import { priceList } from '../../sale/price-list.ts'
import { memberId } from '../../sale/sale.ts'
import type { Cart, CartLine, Numeric } from '../../sale/types.ts'
import { codeWithStyle } from '../earliest/products.ts'

/** The cart that the service keeps, as it tells it after each change. */
export interface ServerCart {
  my_cart: Record<string, { item_qty: Numeric }> | Numeric | null
  /** The lines as markup, which alone says what they cost. */
  get_cart_html: string
  subtotal: Numeric
  subnsptotal: Numeric
  /** What the price list takes off. */
  odiscount: Numeric
}

/** A line of the service's cart. What is missing isn't known yet. */
export interface Line {
  /** As the service writes it. */
  code: string
  qty: number
  price?: number
  earned?: number
  spent?: number
}

export interface Kept {
  /** By code. */
  lines: Record<string, Line>
  /** The price list that it was priced by. */
  list: string
  sums?: Pick<ServerCart, 'subtotal' | 'subnsptotal' | 'odiscount'>
}

const fullCode = (line: CartLine): string => codeWithStyle(line.stock_id, line.sub_sku, line.sub_name)

/** The service knows a line by its product's code. Where a style's name ends with a blank, it may leave that out. */
export const codeOf = (line: CartLine): string => fullCode(line).trim()

const sumOf = (row: Element | null, selector: string): number =>
  [...(row?.querySelectorAll(selector) ?? [])].reduce(
    (sum, { textContent }) => sum + numeric(/-?\d[\d,]*(\.\d+)?/.exec(textContent)?.[0] ?? 0),
    0,
  )

export function readKept({ my_cart, get_cart_html, ...sums }: Partial<ServerCart>, list: string): Kept {
  const markup = get_cart_html === undefined ? undefined : new DOMParser().parseFromString(get_cart_html, 'text/html')
  const lines = Object.entries((typeof my_cart === 'object' && my_cart) || {}).map(([code, { item_qty }]) => {
    const row = markup?.getElementById(`cartitem${code}`)
    const told = row && {
      price: sumOf(row, '.discounted-price'),
      earned: sumOf(row, '.agpt'),
      spent: sumOf(row, '.aupt'),
    }
    return [code.trim(), { code, qty: Number(item_qty), ...told }]
  })
  return { lines: Object.fromEntries(lines), list, ...(markup && { sums: sums as Kept['sums'] }) }
}

export type Change = [todo: string, fields: Fields, line?: CartLine]

/** Whether the service's cart is as a change asked for. It may accept one, and hold something else all the same. */
export function isDone({ lines }: Kept, [todo, { item_code, qty = 0, newprice }]: Change): boolean {
  const line = lines[String(item_code).trim()]
  if (todo === 'cleancart_pos') return !Object.keys(lines).length
  if (todo === 'chgcartitemprice') return cents(line?.price ?? newprice) === cents(newprice)
  return todo === 'update_cartpos' || (line?.qty ?? 0) === qty
}

/**
 * The next change to ask for, until the service's cart is the one on the screen. `typed` are the prices typed by staff
 * that it knows, by code. `setshop` is the price list to go by: an order keeps its own, whatever staff have chosen since.
 */
export function difference(
  { lines, list }: Kept,
  cart: Cart,
  typed: Record<string, number>,
  setshop: string = priceList(),
): Change | undefined {
  const wanted = new Map(Object.values(cart).map((line) => [codeOf(line), line]))
  // The service forgets a typed price only with its line. So remove the line, or the next customer gets the old price.
  const hasOldPrice = (code: string) => code in typed && !isOn(wanted.get(code)?.price_change)
  const gone = Object.entries(lines).find(([code]) => !wanted.has(code) || hasOldPrice(code))?.[1]
  if (gone) return wanted.size ? ['remove_to_cartpos', { item_code: gone.code }] : ['cleancart_pos', {}]
  for (const [code, line] of wanted) {
    const [kept, qty] = [lines[code], line.item_qty]
    if (kept?.qty !== qty)
      return ['add_to_cartpos', { item_code: fullCode(line), qty, setshop, memid: memberId() }, line]
    if (isOn(line.price_change) && typed[code] !== line.item_price)
      return ['chgcartitemprice', { item_code: kept.code, newprice: line.item_price, setshop }, line]
  }
  return list === setshop || !wanted.size ? undefined : ['update_cartpos', { setshop }]
}
