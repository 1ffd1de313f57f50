/*
 * Turns a cart line into one list item of markup. `cart_row` first derives a few flags and classes
 * from the line, then fills one large template, in which small helpers add labels, delivery
 * remarks, points and the parts of a package. Conditions in the template give false or an empty
 * text where something doesn't apply. The flags also decide whether the picture, the name and the
 * sale type are buttons or plain text.
 */
import { isOn, present } from '../lib/lists.ts'
import { amount, amount_round, cents, now_currency_price } from '../lib/money.ts'
import { type Html, html, lines } from '../lib/page/html.ts'
import { both } from '../lib/page/texts.ts'
import { partName, productName, variantName } from '../products/names.ts'
import { itemPicture } from '../products/pictures.ts'
import { rowOf } from '../sale/cart.ts'
import { pointsPerLine } from '../sale/points.ts'
import { saleTypeNames } from '../sale/sale-types.ts'
import type { CartLine, PackagePart } from '../sale/types.ts'

const tag = (zh: string, en: string, kind = ''): Html => html`<span class="label ${kind}">${both(zh, en)}</span>`

/** The arrival date or remark, and a mark if the warehouse has too few. */
const delivery = ({ arr_date, stock_status }: CartLine | PackagePart): Html => html`
  ${arr_date && html`<span class="label">${arr_date}</span>`}
  ${stock_status === 0 && tag('庫存不足', 'Insufficient stock', 'bad')}`

/**
 * The quantity is that of one package and isn't multiplied by the line's: two packages with 3 cups
 * each still show x 3.
 */
const packagePart = ([id, part]: [string, PackagePart]): Html => html`<p class="soft more">
  ${partName(id, part)} x ${part.item_qty}
  ${delivery(part)}
</p>`

/** The points that a line costs and earns. */
const points = ({ item_ptu, item_qty, item_pt_total }: CartLine, perLine: boolean): Html => html`
  ${item_ptu > 0 && html`<span>(${both('積分換購', 'Points')}: <b class="aupt" data-item_qty="${item_qty}">${item_ptu}</b>pt)</span>`}
  ${perLine && !!item_pt_total && html`<span class="earned">(<b class="agpt" data-item_qty="${item_qty}">${amount_round(item_pt_total)}</b>pt)</span>`}`

/** One line of the cart. The customer's display shows the very same markup. */
export function cart_row(key: string, line: Readonly<CartLine>): Html {
  // The row goes into the element's id and the price's class, while `data-line` holds the cart key
  // itself.
  const row = rowOf(key)
  const isGift = isOn(line.discount_product)
  const isReturn = line.item_qty < 0
  // Staff can't open these lines: gifts go by the cart, and returned goods by their order.
  const isFixed = isGift || isReturn
  // A type without a name gives undefined, and the line then has no label for it.
  const saleType = saleTypeNames[line.itemtype]
  const plain = Number(line.itemtype) ? '' : 'plain'
  // Too little stock is only marked if the product may not be oversold: with 0 in stock and
  // `oversale` on, the picture stays unmarked.
  const state = line.item_inStock < 1 && !isOn(line.oversale) ? 'avatar-state-danger' : ''
  // The leading space separates the class from `num` before it. A quantity of 1 adds nothing, 2
  // gives `several` and 1000 `several long`. A return of -1 counts as several, too, so its sign is
  // shown in the same way.
  const several = line.item_qty !== 1 && (line.item_qty > 999 ? ' several long' : ' several')
  const picture = html`<img src="${itemPicture(line.item_img)}" alt="" loading="lazy"><b class="num${several}">${line.item_qty}</b>`
  const name = productName(line)
  // Options are added to the regular price, too.
  const regular = amount(cents(line.item_o_price) + cents(line.super_option_total))

  // The regular price is only crossed out if it differs: 40 with options for 5 is 45, which
  // appears beside an `item_price` of 42 but not beside 45. The sale type is a button only for
  // keys with `A-`, so redemptions and add-ons get a mere label. A gift can't be opened, but it
  // can be removed. Only returned goods lack that button.
  return html`<li class="line ${!isFixed && 'cartitem'} ${isOn(line.price_change) && 'by-hand'}" id="cartitem${row}" data-line="${key}">
    ${isFixed ? html`<span class="picture ${state}">${picture}</span>` : html`<button class="picture pqcartitem ${state}">${picture}</button>`}
    ${isFixed ? html`<strong class="name">${name}</strong>` : html`<button class="name">${name}</button>`}
    <strong class="amount num">${now_currency_price(line.item_subtotal)}</strong>
    <p class="about soft num">
      ${variantName(line)}
      <span class="cart_price${row}">$${line.item_price}</span>
      ${regular !== Number(line.item_price) && html`<s>${both('原價: $', '$')}${regular}</s>`}
      ${saleType && (isFixed || !key.startsWith('A-') ? tag(...saleType, plain) : html`<button class="label chgitemtype ${plain}">${both(...saleType)}</button>`)}
      ${isOn(line.package_val) && tag('組合商品', 'Package')}
      ${isGift && tag('贈送', 'Gift')}
      ${isOn(line.addon_product) && tag('加購', 'Add-on')}
      ${isOn(line.super_price) && tag('特定', 'Special', 'for-staff')}
      ${!!Number(line.cs_id) && tag('格主', 'Consignor', 'for-staff')}
      ${delivery(line)}
      ${points(line, pointsPerLine())}
      ${present(line.sub_barcode) && html`<span class="barcode">${line.sub_barcode}</span>`}
    </p>
    ${!isReturn && html`<button class="bare qremove_item">${both('移除', 'Remove')}</button>`}
    ${line.super_option_text && html`<p class="chosen more">${lines(line.super_option_text.trim())}</p>`}
    ${isOn(line.package_val) && Object.entries(line.package_items ?? {}).map(packagePart)}
  </li>`
}
