import { isOn, present } from '../../lib/lists.ts'
import { amount, cents, now_currency_price } from '../../lib/money.ts'
import { type Html, html, lines } from '../../lib/page/html.ts'
import { both } from '../../lib/page/texts.ts'
import { partName, productName, variantName } from '../../products/names.ts'
import { itemPicture } from '../../products/pictures.ts'
import type { LegacyLine, OrderLine } from '../order.ts'

const mark = (zh: string, en: string): Html => html`<span class="label">${both(zh, en)}</span>`

/** The address of a product's page in an online shop. The service sends the host, so it is checked before it becomes a link. */
export const pageOf = (host: string, code: string): string | false =>
  /^[\w.-]+(:\d+)?$/.test(host) && `https://${host}/items/${encodeURIComponent(code)}`

/** The online shop that an order's products link to. Only older sales screens have it. */
export const linking = { host: '' }

function linkedName(line: OrderLine): Html {
  const name = html`${productName(line)} <b>${variantName({ ...line, sub_name: line.item_subname })}</b>`
  const page = pageOf(linking.host, line.item_code)
  return page ? html`<a href="${page}" target="_blank" rel="noopener">${name}</a>` : html`<span>${name}</span>`
}

export const lineName = (line: OrderLine): Html => html`
  ${linkedName(line)}
  ${present(line.super_option_text) && html`<small class="chosen">${lines(line.super_option_text)}</small>`}
  ${isOn(line.package_val) && Object.entries(line.package_items ?? {}).map(([id, part]) => html`<small><b>${part.item_qty}</b> ${partName(id, part)}</small>`)}
  <small class="soft num">${[line.sub_barcode, line.sub_sku].filter(present).join(' / ')}</small>`

/** The row of an order's line: product, price, and how many were returned. */
export const orderLine = (line: OrderLine): Html => html`<tr>
  <td><img src="${itemPicture(line.item_thumb)}" alt="" loading="lazy"></td>
  <td>
    ${present(line.arr_date) && html`<span class="label">${line.arr_date}</span>`}
    ${isOn(line.discount_product) && mark('贈送', 'Gift')}
    ${isOn(line.addon_product) && mark('加購', 'Add-on')}
    ${present(line.cs_id) && !!Number(line.cs_id) && mark('格主', 'Consignor')}
    ${lineName(line)}
    <small class="num">$${line.item_price} × <b>${line.item_qty}</b>
      ${Number(line.item_qty) < 0 && html`<span class="label bad">${both('退貨', 'Return')}</span>`}
      ${Number(line.item_qty) >= 0 && Number(line.return_val) > 0 && html` | <span class="back">${both('已退換: ', 'Returned: ')}${line.return_val}</span>`}
    </small>
  </td>
  <td class="num">${now_currency_price(line.item_subtotal)}</td>
</tr>`

/** Turns a line of the older layout into a present one. */
export const fromOlder = (line: LegacyLine): OrderLine =>
  ({
    ...line,
    item_subname: line.item_style,
    sub_sku: [line.sku, line.sku2, line.item_code].find(present) ?? '',
    item_subtotal: amount(cents(line.item_price) * Number(line.item_qty)),
  }) as Partial<OrderLine> as OrderLine
