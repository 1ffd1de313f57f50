import { dialog } from '../lib/page/dialog.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row, run } from '../pos.ts'
import { tellAdded, tellNotAdded } from '../products/added.ts'
import { tapped } from '../products/in-cart.ts'
import { itemOf, items } from '../products/items.ts'
import { productNames } from '../products/names.ts'
import { changeCart, currentCart, keyOf, rowOf } from '../sale/cart.ts'
import { affordable, pointRules } from '../sale/points.ts'
import { priceList } from '../sale/price-list.ts'
import { memberId } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { Numeric } from '../sale/types.ts'
import { added, type Choice, cartKey, isPriced, packageFields, packageParts, type Wanted } from './cart-line.ts'
import { setQuantity } from './line-quantity.ts'
import { follow } from './newest-line.ts'
import { lookUp } from './stock.ts'

/** Products of sale type 100 are for members, who pay a part of them with points. */
function forMembersOnly({ item }: Wanted): boolean {
  if (Number(item.item_type) !== 100 || (memberId() && Number(item.pt_use) > 0)) return false
  dialog.alert(t('只限會員換購', 'Redemption for members only'))
  return true
}

async function add(wanted: Wanted, quantity: number): Promise<void> {
  const { item, parts: chosen = {} } = wanted
  const tap = taps.next()
  const inCart = wanted.parts ? pos.warehouse_cart_qty() : {}
  const asked = lookUp(
    {
      item_id: item.item_id,
      stock_id: item.id,
      super_option_val: item.super_option_val,
      qty: quantity,
      chk_package_item: Object.fromEntries(
        Object.entries(chosen).map(([id, units]) => [id, (inCart[id] ?? 0) + units]),
      ),
      item_package_val: wanted.parts ? 1 : 0,
    },
    (failed) => taps.counts(tap) && tellNotAdded(item, failed),
  )
  const known = await asked.finally(tapped(item.id, quantity))
  if (!known) return
  const parts = packageParts(chosen, known)
  if (!parts) {
    dialog.alert(t('組合內有商品不在商品庫，未能加入購物車。', 'A part of the package is unknown. It was not added.'))
    return
  }

  // Other taps may have changed the cart while this one waited, so it is read only now.
  const key = cartKey(wanted, parts, currentCart())
  const line = added(currentCart()[key], quantity, wanted, known, pointRules())
  if (!taps.counts(tap, key) || !affordable(key, line.item_ptu_total)) return
  changeCart((cart) => ({ ...cart, [key]: parts.length ? { ...line, ...packageFields(key, parts, known) } : line }))
  tellAdded(item)
  pos.note_stock(known.store_product_stock_list[0]!, quantity)
  run([() => pos.show_on_customer_display(productNames(line)[0], line.item_price)])
  follow(`cartitem${rowOf(key)}`)
  await pos.update_cart()
}

/** Reads a quantity, without decimals. If that isn't at least 1, staff are told, and undefined comes back. */
function wholePieces(typed: Numeric): number | undefined {
  const quantity = Math.trunc(Number(typed))
  if (Number.isSafeInteger(quantity) && quantity >= 1) return quantity
  dialog.alert(t('請輸入正確的數量', 'Please enter a valid quantity'))
  return undefined
}

export interface Adding extends Choice {
  quantity?: Numeric
  /** Paid with points. */
  redeemed?: boolean
  /** Sold as an add-on, at the price of its offer. */
  asAddon?: boolean
}

/** Adds a product to the cart. `domid` is the id of its tile. */
export async function add_product(domid: string, { quantity = 1, redeemed, asAddon, ...choice }: Adding = {}) {
  const pieces = wholePieces(quantity)
  if (!pieces) return
  const id = domid.replace('ap_', '')
  const addon = asAddon ? items.addons.get(id) : undefined
  const item = (redeemed ? items.points.get(id) : undefined) ?? itemOf(addon?.id ?? id)
  if (!item) return dialog.alert(t('商品庫沒有此商品。', 'This product is not in the catalogue.'))
  const wanted = { ...choice, item, addon, list: priceList(), redeemed }
  if (!isPriced(wanted)) {
    const en = 'The price of this product cannot be read, so it was not added. Please correct it in the catalogue.'
    return dialog.alert(t('此商品的價格未能讀取，未有加入購物車。請先在商品庫更正。', en))
  }
  if (forMembersOnly(wanted)) return
  pos.forget_change()
  await saleWork.add(add(wanted, pieces))
}

/** Gives a line the quantity that somebody typed. `row` is the name of its row. */
export async function set_quantity(row: string, typed: Numeric): Promise<void> {
  const pieces = wholePieces(typed)
  if (pieces) await saleWork.add(setQuantity(keyOf(row), pieces))
}

/** Adds a product, or with `type` 0 sets the quantity of its line, which may not exist yet. */
export function addtocart(
  domid: string,
  getqty: Numeric = 1,
  type: 0 | 1 = 1,
  _item_package_val: 0 | 1 | 2 = 0,
  pt_use_val: 0 | 1 | 2 = 0,
  addon_product: 0 | 1 = 0,
): Promise<void> {
  if (type === 0 && keyOf(domid) in currentCart()) return pos.set_quantity(domid, getqty)
  if (type === 0) taps.settle(keyOf(domid))
  return pos.add_product(domid, { quantity: getqty, redeemed: pt_use_val > 0, asAddon: addon_product === 1 })
}

export const addToCartRows: Row[] = [['click', '.addtoclass', ({ id }) => pos.add_product(id)]]
