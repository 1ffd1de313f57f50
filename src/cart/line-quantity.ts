import { el } from '../lib/page/page.ts'
import { pos, type Row } from '../pos.ts'
import { itemOf } from '../products/items.ts'
import { changeCart, currentCart, lineAround } from '../sale/cart.ts'
import { affordable, pointRules } from '../sale/points.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { Cart } from '../sale/types.ts'
import { changeTo } from '../sale/unplaced.ts'
import { refreshed, withQuantity } from './cart-line.ts'
import { lookUp } from './stock.ts'
import { mentionOldPrices } from './update-cart.ts'

/** A cart line with more or fewer pieces; undefined if it was removed, or the member has too few points for it. */
function withPieces(key: string, by: number): Cart | undefined {
  const line = currentCart()[key]
  const quantity = (line?.item_qty ?? 0) + by
  if (!line || !affordable(key, line.item_ptu * quantity)) return
  return { [key]: withQuantity(line, quantity, itemOf(line.stock_id)?.pt_get ?? 0, pointRules()) }
}

/** Adds or removes pieces of a line. Before paid pieces are removed, staff are asked. Pieces scanned meanwhile stay. */
async function changePieces(key: string, by: number, ask: () => unknown): Promise<void> {
  const after = withPieces(key, by)
  if (!after) return
  await changeTo({ ...currentCart(), ...after }, () => {
    changeCart((cart) => ({ ...cart, ...withPieces(key, by) }))
    return ask()
  })
}

/** Asks the service about a line's product, and then for the prices. */
async function refresh(key: string): Promise<void> {
  const line = currentCart()[key]
  if (!line) return
  const { item_id, stock_id, super_option_val, package_items } = line
  const parts = Object.keys(package_items ?? {})
  const question = {
    item_id,
    // A package is named by its own stock id and those of its parts.
    stock_id: [stock_id, ...parts].join('_'),
    super_option_val,
    qty: 0,
    item_package_val: parts.length ? 2 : 0,
  } as const
  const known = await lookUp(question, ({ over }) => over || mentionOldPrices())
  // The quantity has changed, so the price may have, too.
  if (!known) return pos.ask_prices_again()
  const stock = known.store_product_stock_list[0]!
  // This updates the stock on the tile. Only older sales screens warn here if there is too little.
  pos.note_stock(stock)
  changeCart((cart) => {
    const held = cart[key]
    if (!held) return cart
    return { ...cart, [key]: withQuantity(refreshed(held, known), held.item_qty, stock.pt_get, pointRules()) }
  })
  await pos.update_cart()
}

/** Sets a typed quantity. Taps on the same product that still wait for an answer no longer count. */
export const setQuantity = (key: string, quantity: number): Promise<void> =>
  changePieces(key, quantity - currentCart()[key]!.item_qty, () => {
    taps.settle(key)
    return refresh(key)
  })

/** One more or one less. The cart changes with each press; the service is asked once, after the last one. */
export function step_quantity(key: string, by: 1 | -1): void {
  const line = currentCart()[key]
  if (line && line.item_qty + by > 0)
    changePieces(key, by, () => saleWork.postpone(key, () => saleWork.add(refresh(key))))
}

let delayed: ReturnType<typeof setTimeout> | undefined

/**
 * Sets a line to the quantity that an element shows, half a second later, so that staff can press several times. This and
 * `stopaddtocart` are for an installation's own controls: none of ours calls them.
 */
export function chkaddtocart(poid: string, id: string): void {
  delayed = setTimeout(() => pos.addtocart(poid, el(id).textContent ?? '', 0), 500)
}

export const stopaddtocart = (): void => clearTimeout(delayed)

export const lineQuantityRows: Row[] = [
  ['click', '.qty_plus', (button) => pos.step_quantity(lineAround(button), 1)],
  ['click', '.qty_minus', (button) => pos.step_quantity(lineAround(button), -1)],
]
