import { dialog } from '../lib/dialog.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { pos, run } from '../pos.ts'
import { changeCart, rowOf } from './cart.ts'
import { refreshed, withQuantity } from './cart-line.ts'
import { items } from './items.ts'
import { affordable, pointRules } from './points.ts'
import { lookUp } from './stock.ts'
import { taps } from './taps.ts'
import type { Numeric } from './types.ts'

/** Gives a line another quantity, on the spot. Tells whether the line now has it. */
function change(key: string, quantity: number): boolean {
  const line = store.get('show_cart_data')[key]!
  if (quantity === line.item_qty) return true
  if (!affordable(key, line.item_ptu * quantity)) return false
  taps.settle(key)
  changeCart((cart) => {
    cart[key] = withQuantity(line, quantity, items.main.get(line.stock_id)?.pt_get ?? 0, pointRules())
  })
  run(['show_cart', 'updateAmount'])
  return true
}

/** Sets a line's quantity. Then the service is asked what has changed about the product, and for the prices. */
export async function setQuantity(key: string, typed: Numeric): Promise<void> {
  const quantity = Math.trunc(Number(typed))
  if (!(quantity > 0)) return dialog.alert(t('請輸入正確的數量', 'Please enter a valid quantity'))
  if (!change(key, quantity)) return
  const { item_id, stock_id, super_option_val, package_val } = store.get('show_cart_data')[key]!
  const known = await lookUp({ item_id, stock_id, super_option_val, qty: 0, item_package_val: package_val ? 2 : 0 })
  if (!known) return
  changeCart((cart) => {
    const held = cart[key]
    const { pt_get } = known.store_product_stock_list[0]!
    if (held) cart[key] = withQuantity(refreshed(held, known), held.item_qty, pt_get, pointRules())
  })
  await pos.update_cart()
}

/** Lines whose buttons were pressed a moment ago, each with the timer that asks the service once the pressing stops. */
const pressed = new Map<string, ReturnType<typeof setTimeout>>()

function askNow(key: string): void {
  clearTimeout(pressed.get(key))
  pressed.delete(key)
  const line = store.get('show_cart_data')[key]
  if (line) pos.addtocart(rowOf(key), line.item_qty, 0)
}

export const askWithoutDelay = (): void => [...pressed.keys()].forEach(askNow)

/** One more or one less. The cart follows each press, the service is asked once for a burst of them. */
export function step_quantity(key: string, by: 1 | -1): void {
  const line = store.get('show_cart_data')[key]
  if (!line || line.item_qty + by < 1 || !change(key, line.item_qty + by)) return
  clearTimeout(pressed.get(key))
  pressed.set(key, setTimeout(askNow, 2000, key))
}
