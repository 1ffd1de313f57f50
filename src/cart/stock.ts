import { isOn, oneOrMore } from '../lib/lists.ts'
import { html } from '../lib/page/html.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { showStock } from '../products/tile.ts'
import { changeCart, changed, changedValues, currentCart } from '../sale/cart.ts'
import type { Cart, Numeric, StockRecord } from '../sale/types.ts'
import type { Known } from './cart-line.ts'
import { itemUnits } from './reprice.ts'

interface Question {
  item_id: string
  stock_id: string
  super_option_val: Numeric
  /** The units to add. */
  qty: number
  /** Units that the cart will need of each part of a package. */
  chk_package_item?: Record<string, number>
  /** 1: a package is added, 2: the line of one changes. */
  item_package_val: 0 | 1 | 2
}

/** Asks the service about a product. If that fails, `tell` tells staff, and undefined comes back. */
export async function lookUp(question: Question, tell: (failed: Reply) => unknown): Promise<Known | undefined> {
  const { item_id, stock_id, qty, chk_package_item = {}, item_package_val, super_option_val } = question
  const reply = await service.post<Known>(
    'get_wholesale_price',
    {
      item_id,
      qty,
      stock_id,
      chk_package_item,
      warehouse_id: store.get('warehouse_id'),
      item_package_val,
      super_option_val,
      store_id: store.get('store_id'),
    },
    {
      busy: true,
      quiet: true,
      otherwise: t('未能更新購物車，請再試一次。', 'The cart could not be updated. Please try again.'),
    },
  )
  const store_product_stock_list = oneOrMore(reply.store_product_stock_list)
  if (reply.ok && store_product_stock_list.length) return { ...reply, store_product_stock_list }
  tell(reply)
  return undefined
}

/**
 * How many units the cart has of each stock id, the parts of packages included. With `sold`, returned lines don't
 * count, but the parts of a returned package are taken off: they can be sold again in the same sale.
 */
export function stockUnits(cart: Cart, sold = false): Record<string, number> {
  const total: Record<string, number> = {}
  const count = (id: string, quantity: number) => (total[id] = (total[id] ?? 0) + quantity)
  for (const { stock_id, item_qty, package_val, package_items } of Object.values(cart)) {
    const quantity = Math.trunc(item_qty)
    if (!sold || quantity > 0) count(stock_id, quantity)
    const parts = isOn(package_val) ? Object.entries(package_items ?? {}) : []
    for (const [id, part] of parts) count(id, Math.trunc(part.item_qty) * quantity)
  }
  return total
}

/** How many units the cart has of each stock record. */
export const warehouse_cart_qty = (cart = currentCart()): Record<string, number> => stockUnits(cart)

/** How many units the cart has of each product, all variants together. */
export const wholesale_item_qty = (): Record<string, number> => itemUnits(currentCart(), false)

type Stock = Pick<StockRecord, 'id' | 'item_qty' | 'oversale'>

/** Marks the lines and package parts of which the warehouse has too few. Those missing from its list keep their mark. */
function markShort(cart: Cart, store_product_stock_list: readonly Stock[]): Cart {
  const needed = stockUnits(cart, true)
  const stock = new Map(store_product_stock_list.map((record) => [String(record.id), record]))
  function marked<Part extends { stock_status?: number }>(part: Part, id: string): Part {
    const record = stock.get(id)
    if (!record) return part
    const short = (needed[id] ?? 0) > Number(record.item_qty) && Number(record.oversale) === 0
    return changed(part, { stock_status: short ? 0 : 1 } as Partial<Part>)
  }
  const withParts = (line: Cart[string]): Cart[string] =>
    line.package_items ? changed(line, { package_items: changedValues(line.package_items, marked) }) : line
  return changedValues(cart, (line) => withParts(marked(line, String(line.stock_id))))
}

export const check_stock_id = (stock: readonly Stock[]): void => changeCart((cart) => markShort(cart, stock))

/** In a shop that syncs its stock, shows the service's figure on the tile, and warns if that is less than `wanted`. */
export function note_stock({ id, item_qty, oversale }: Stock, wanted = Number.NEGATIVE_INFINITY): void {
  if (store.get('pos_sync_stock') !== '1') return
  if (Number(item_qty) < wanted && !Number(oversale)) {
    const [heading, text] = [t('溫馨提示!', 'Tips!'), t('此商品庫存是不足', 'This product is out of stock')]
    toast.error(html`<strong>${heading}</strong><br>${text}`, 3000)
  }
  showStock(id, item_qty)
}
