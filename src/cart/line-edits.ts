import { amount, cents } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { still } from '../lib/still.ts'
import { pos, type Row } from '../pos.ts'
import { itemOf } from '../products/items.ts'
import { listPrice } from '../products/prices.ts'
import { givenDiscounts } from '../promotions/discounts.ts'
import { changeCart, currentCart, hasGoods, isGift, keyOf, lineAround, without } from '../sale/cart.ts'
import { pointRules } from '../sale/points.ts'
import { priceList } from '../sale/price-list.ts'
import { thisSale } from '../sale/reset.ts'
import { changeSale, memberName, sale } from '../sale/sale.ts'
import { taps } from '../sale/taps.ts'
import type { CartLine } from '../sale/types.ts'
import { changeTo } from '../sale/unplaced.ts'
import { withQuantity } from './cart-line.ts'

/** Changes one line, named by its cart key or by its row. If it was removed meanwhile, nothing happens. */
function edit(line: string, change: (held: CartLine) => Partial<CartLine>): void {
  const key = keyOf(line)
  changeCart((cart) => (cart[key] ? { ...cart, [key]: { ...cart[key], ...change(cart[key]) } } : cart))
}

/** What staff have entered besides products, in words; empty if there is nothing. */
function given(): string {
  const { member, takeAway, pickupPhone } = sale
  const name = member && memberName(member)
  return [
    name ? t(`會員${name}`, `member ${name}`) : takeAway && t('外賣', 'take-away'),
    t(...givenDiscounts()),
    pickupPhone && t(`取貨電話 ${pickupPhone}`, `pickup phone ${pickupPhone}`),
  ]
    .filter(Boolean)
    .join(t('、', ', '))
}

export function removecart(line: string): void {
  const key = keyOf(line)
  const removed = currentCart()[key]
  const left = without(currentCart(), (_, other) => other === key)
  changeTo(left, () => {
    if (!hasGoods(left) && pos.warn_of_taken_money()) return
    taps.settle(key)
    const [isOpen, gone] = [still(thisSale), given()]
    changeCart((cart) => without(cart, (_, other) => other === key))
    // The customer may only want another size. Then staff have to enter the member and the discounts again.
    if (gone && !isOpen())
      toast.warning(t(`最後一件商品已移除，以下亦已取消：${gone}`, `Removed with the last product: ${gone}`), 10_000)
    // No price depends on a gift, and with new prices the service would add the removed gift again.
    if (!removed || !isGift(removed)) pos.update_cart()
  })
}

/** Gives a line a typed price. Its points go by that price, too. */
export function chgcartitemprice(line: string, newprice: string): void {
  const price = cents(newprice)
  if (newprice.trim() === '' || !Number.isFinite(Number(newprice)) || price < 0) {
    dialog.alert(t('請輸入正確的價格', 'Please enter a valid price'))
    return
  }
  edit(line, (held) => {
    const typed = {
      ...held,
      price_change: 1,
      item_price_nochg: held.item_price,
      item_subtotal_nochg: held.item_subtotal,
      nowprice: amount(price),
      item_price: amount(price + cents(held.super_option_total)),
    }
    return withQuantity(typed, held.item_qty, itemOf(held.stock_id)?.pt_get ?? 0, pointRules())
  })
  pos.update_cart()
  panels.open('pos')
}

/** Gives a line the catalogue's price again, and the points for it. */
export function reset_product_price(line: string): void {
  edit(line, (held) => {
    const item = itemOf(held.stock_id)
    if (!item) return { price_change: 0 }
    const nowprice = listPrice(item, priceList()) ?? held.nowprice
    return withQuantity({ ...held, price_change: 0, nowprice }, held.item_qty, item.pt_get, pointRules())
  })
  pos.update_cart()
  panels.open('pos')
}

/** Saves the arrival date or remark from the panel in the line. */
export function save_arr_date(line: string): void {
  const key = keyOf(line)
  changeSale({ arrivals: { [key]: currentCart()[key]?.arr_date ?? '', ...sale.arrivals } })
  edit(line, () => ({ arr_date: el('edit_arr_date').value }))
}

/** Changes a line from a normal sale to a pre-sale, or back. */
export async function change_sale_type(line: string): Promise<void> {
  const held = currentCart()[keyOf(line)]
  // For add-ons and redemptions, the offer decides.
  if (!held || !keyOf(line).startsWith('A-')) return
  const itemtype = Number(held.itemtype) === 0 ? 1 : 0
  const [zh, en] = itemtype
    ? ['請問是否更改為預售商品嗎？', 'Would you like to change it to a pre-sale product?']
    : ['請問是否更改為現售商品嗎？', 'Would you like to change it to a on-sale product?']
  if (!(await sure(zh, en))) return
  edit(line, () => ({ itemtype }))
  // Gifts may depend on the sale type.
  pos.update_cart()
}

export const lineEditsRows: Row[] = [
  ['click', '.qremove_item', (button) => pos.removecart(lineAround(button))],
  ['click', '.chgitemtype', (button) => change_sale_type(lineAround(button))],
  ['click', '.reset_product_price', (button) => reset_product_price(lineAround(button))],
]
