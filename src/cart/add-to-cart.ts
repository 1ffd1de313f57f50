import { dialog } from '../lib/dialog.ts'
import { el } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { toast } from '../lib/toast.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { items } from '../products/items.ts'
import type { PriceList } from '../products/prices.ts'
import { keyOf, rowOf } from '../sale/cart.ts'
import { affordable, hasMember, pointRules } from '../sale/points.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { Numeric } from '../sale/types.ts'
import { added, type Choice, cartKey, packageFields, packageParts, type Wanted } from './cart-line.ts'
import { setQuantity } from './line-quantity.ts'
import { follow } from './newest-line.ts'
import { lookUp, noteStock } from './stock.ts'

/** Products of sale type 100 are for members, who pay a part of them with points. */
function forMembersOnly({ item }: Wanted): boolean {
  if (Number(item.item_type) !== 100 || (hasMember() && Number(item.pt_use) > 0)) return false
  dialog.alert(t('只限會員換購', 'Redemption for members only'))
  return true
}

function warnOfLimit({ addon }: Wanted): void {
  if (!addon) return
  const lines = Object.values(store.get('show_cart_data')).filter(({ ap_id }) => ap_id === addon.ap_id)
  const count = lines.reduce((sum, { item_qty }) => sum + item_qty, 0)
  const limit = Number(addon.max_qty)
  const zh = `加購品限購${limit}件(現在${count}件)!`
  const en = `Add-on items are limited to ${limit} pieces (now ${count} pieces)! `
  if (count >= limit) toast.error(t(zh, en), 1000)
}

async function add(wanted: Wanted, quantity: number, type: 0 | 1, item_package_val: 0 | 1 | 2): Promise<void> {
  const { item, parts: chosen = {} } = wanted
  const tap = taps.next()
  const inCart = pos.warehouse_cart_qty()
  const known = await lookUp({
    item_id: item.item_id,
    stock_id: item.id,
    super_option_val: item.super_option_val,
    qty: type ? quantity : 0,
    chk_package_item: Object.fromEntries(Object.entries(chosen).map(([id, units]) => [id, (inCart[id] ?? 0) + units])),
    item_package_val,
  })
  if (!known) return
  const parts = packageParts(chosen, known)
  if (!parts) {
    dialog.alert(t('組合內有商品不在商品庫，未能加入購物車。', 'A part of the package is unknown. It was not added.'))
    return
  }

  // From here on everything is as it is now: other taps may have been answered meanwhile.
  const cart = store.get('show_cart_data')
  const key = cartKey(wanted, parts, cart)
  const line = added(cart[key], quantity, wanted, known, pointRules())
  if (!taps.counts(tap, key) || !affordable(key, line.item_ptu_total)) return
  warnOfLimit(wanted)
  cart[key] = parts.length ? { ...line, ...packageFields(key, parts, known) } : line
  store.set('show_cart_data', cart)
  noteStock(known.store_product_stock_list[0]!, type ? quantity : 0)
  run([op.show_cart, op.updateAmount, () => pos.show_on_customer_display(line.item_name, line.item_price)])
  follow(`cartitem${rowOf(key)}`)
  await pos.update_cart()
}

/**
 * Adds a product to the cart, or with `type` 0 sets a line's quantity. `domid` is the id of the product's tile,
 * or a line as its row names it. `choice` holds what a dialog asked before.
 */
export async function addtocart(
  domid: string,
  getqty: Numeric = 1,
  type: 0 | 1 = 1,
  item_package_val: 0 | 1 | 2 = 0,
  pt_use_val: 0 | 1 | 2 = 0,
  addon_product: 0 | 1 = 0,
  choice: Choice = {},
): Promise<void> {
  const quantity = Math.trunc(Number(getqty))
  if (!Number.isSafeInteger(quantity) || quantity < 1)
    return dialog.alert(t('請輸入正確的數量', 'Please enter a valid quantity'))
  const key = keyOf(domid)
  if (type === 0) {
    if (key in store.get('show_cart_data')) return saleWork.add(setQuantity(key, quantity))
    taps.settle(key)
  }

  const id = domid.replace('ap_', '')
  const addon = addon_product ? items.addons.get(id) : undefined
  const item = (pt_use_val ? items.points.get(id) : undefined) ?? items.main.get(addon?.id ?? id) ?? addon
  if (!item) return dialog.alert(t('商品庫沒有此商品。', 'This product is not in the catalogue.'))

  const wanted = { ...choice, item, addon, list: el('setshop').value as PriceList, redeemed: !!pt_use_val }
  if (!forMembersOnly(wanted)) return saleWork.add(add(wanted, quantity, type, item_package_val))
}

export const addToCartRows: Row[] = [['click', '.addtoclass', ({ id }) => pos.addtocart(id)]]
