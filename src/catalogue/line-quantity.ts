import { dialog } from '../lib/dialog.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { run } from '../pos.ts'
import { changeCart } from './cart.ts'
import { refreshed, withQuantity } from './cart-line.ts'
import { items } from './items.ts'
import { affordable, pointRules } from './points.ts'
import { lookUp } from './stock.ts'
import { taps } from './taps.ts'
import type { Numeric } from './types.ts'

/** Sets a line's quantity, at once. Then the service is asked what has changed about the product. */
export async function setQuantity(key: string, typed: Numeric): Promise<void> {
  const line = store.get('show_cart_data')[key]!
  const quantity = Math.trunc(Number(typed))
  if (!(quantity > 0 && line.item_qty > 0)) {
    dialog.alert(t('請輸入正確的數量', 'Please enter a valid quantity'))
    return
  }
  if (!affordable(key, line.item_ptu * quantity)) return
  taps.settle(key)
  changeCart((cart) => {
    cart[key] = withQuantity(line, quantity, items.main.get(line.stock_id)?.pt_get ?? 0, pointRules())
  })
  run(['show_cart', 'updateAmount'])

  const known = await lookUp({ ...line, qty: 0, item_package_val: line.package_val ? 2 : 0 })
  if (!known) return
  changeCart((cart) => {
    const held = cart[key]
    const { pt_get } = known.store_product_stock_list[0]!
    if (held) cart[key] = withQuantity(refreshed(held, known), held.item_qty, pt_get, pointRules())
  })
  run(['update_cart'])
}
