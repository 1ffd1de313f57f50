import { isOn, present } from '../lib/lists.ts'
import { type Html, html, icon, putChanged } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { priceLists } from '../sale/price-list.ts'
import { saleTypeNames } from '../sale/sale-types.ts'
import type { Numeric } from '../sale/types.ts'
import { inCart, tilesOf } from './in-cart.ts'
import { type AddonItem, entriesOf, type Item, items, type ListName } from './items.ts'
import { barcodeOf, productName, variantName } from './names.ts'
import { itemPicture } from './pictures.ts'
import { isSpecial, lastStep, redemption } from './prices.ts'

/** Whether staff choose a package's parts and a product's options before a sale. Some older sales screens don't ask for them. */
export const chosen = { parts: true, options: true }

const isPackage = ({ package_val }: Item): boolean => chosen.parts && isOn(package_val)

/** The class that decides what a tap on the tile does. */
export function kindClass(item: Item, list: ListName): string {
  if (list === 'addons') return 'addtoclass_addon'
  if (list === 'points' && Number(item.pt_use_status) !== 0) return 'item_pt_modal'
  if (isPackage(item)) return 'package_modal'
  if (chosen.options && isOn(item.super_option_val)) return 'super_option_modal'
  return 'addtoclass'
}

function tags(item: Item, list: ListName): Html | false {
  const given = [
    list !== 'addons' && isPackage(item) && both('組合', 'Package'),
    list === 'main' && !!Number(item.cs_id) && both('格主', 'Consignor'),
    Number(item.item_type) !== 0 && saleTypeNames[item.item_type] && both(...saleTypeNames[item.item_type]!),
  ].filter(Boolean)
  return given.length > 0 && html`<span class="tags">${given}</span>`
}

/** The service writes a very large number for goods without a limit. */
export const isUnlimited = (qty: Numeric): boolean => Number(qty) > 10000

const stockText = (qty: Numeric) => (isUnlimited(qty) ? both('無限', '∞') : html`${qty}`)

const stockClass = ({ item_qty, oversale, soldout }: Item) =>
  isOn(oversale) ? 'oversale' : Number(item_qty) < 1 || isOn(soldout) ? 'soldoutclass' : ''

/** Shows a product's new stock wherever it is offered, and keeps it for tiles that are drawn later. */
export function showStock(id: string, item_qty: Numeric): void {
  const entries = entriesOf(id)
  for (const entry of entries) entry.item_qty = item_qty
  for (const card of entries.length ? tilesOf(id) : []) {
    putChanged(card.querySelector('.xchgqty')!, stockText(item_qty))
    for (const kind of ['soldoutclass', 'oversale']) card.classList.toggle(kind, kind === stockClass(entries[0]!))
  }
}

export function stockChanged(id: string, item_qty: Numeric): void {
  items.outdated = true
  showStock(id, item_qty)
}

/** The price of a redemption: points, money, or both. If it has steps, the first and the last are shown. */
function redeemed(item: Item): Html {
  const steps = Number(item.pt_use_status) === 2 ? Math.max(0, lastStep(item)) : 0
  const ends = [...new Set([0, steps])].map((step) => redemption(item, step))
  const said = (unit: string, or: string) =>
    ends
      .map(({ price, points }) => [points && `${points} ${unit}`, price && `$${price}`].filter(Boolean).join(' + '))
      .join(or)
  return both(said('積分', ' 或 '), said('pt', ' or '), 'own')
}

/**
 * All prices of a product. The one that the customer pays stands out by its class: `own`, or `on1` while price list 1 is
 * chosen. If a list has no price for the product, the web price counts there.
 */
function prices(item: Item, list: ListName): Html[] {
  const isOffer = list === 'addons'
  const isRedeemed = list === 'points' && Number(item.pt_use_status) !== 0
  const named = ([zh, en]: Words, price: Numeric, counts: string) =>
    html`<span data-name="${t(zh, `${en} `)}"${counts && !isOffer && !isRedeemed && html` class="${counts}"`}>$${price}</span>`
  const priced = [item.shop_price0, item.shop_price1, item.shop_price2]
  const unpriced = priced.map((price, i) => (Number(price) === -1 ? `on${i}` : '')).filter(Boolean)
  return [
    ...(isOffer ? [html`<b class="own">$${(item as AddonItem).addon_product_price}</b>`] : []),
    ...(isRedeemed ? [redeemed(item)] : []),
    named(['網', 'Web'], item.now_price, unpriced.join(' ')),
    ...priced.flatMap((price, i) => (Number(price) === -1 ? [] : [named(priceLists[i]!.label, price, `on${i}`)])),
  ]
}

/** Disables a button whose dialog this page doesn't have, or that staff may not use. */
const idle = (dialog: string, allowed = true) => (!allowed || !document.getElementById(dialog)) && 'disabled'

/** In a long list, the stock is no button: a tap on it sells, and the Tab key skips it. */
export const stockIsText = (): boolean => !el('products').classList.contains('detailed')

/** The tile of a product. The whole tile is the button that sells. The small buttons lie above it. */
export function product_tile(item: Item, list: ListName): Html {
  const { id, item_id, main_photo } = item
  const main = list === 'main'
  const key = list === 'addons' ? (item as AddonItem).tile_id : id
  const { count, waits } = inCart(id)
  const tiered = main && items.tiered.has(item_id)
  return html`<article id="items${key}"
    class="card ${main ? 'product_list' : 'item_pt_list'} ${stockClass(item)} ${waits && 'waits'} ${tiered && 'tiered'}" data-count="${count}">
    <button id="${list === 'addons' && 'ap_'}${key}" class="${kindClass(item, list)} ${main && 'stock_info'}"
      data-item_id="${item_id}" data-stock_id="${id}" data-sub_id="${item.sub_id}">
      <span class="picture">${
        present(main_photo) ? html`<img src="${itemPicture(main_photo)}" alt="">` : icon('bag')
      }${tags(item, list)}</span>
      ${productName(item, 'name')}
      ${variantName(item, 'variant')}
    </button>
    <span class="prices num">${prices(item, list)}${Number(item.issetcost) !== 0 && html`<i class="dot free"></i>`}</span>
    <button class="xchgqty offline_hide num" data-stock_id="${id}" data-dialog="m_chgqty" title="${t('庫存', 'In stock')}"
      ${idle('m_chgqty', store.get('pos_chg_qty') !== '0')} tabindex="${stockIsText() ? -1 : 0}">${stockText(item.item_qty)}</button>
    <span class="code num"><span class="skutext" data-id="${id}">${barcodeOf(item)}</span> ${[item.sub_sku, item.item_sku2].filter(present).join(' ')}</span>
    ${
      tiered &&
      html`<button class="show_wholesale_price" data-item_id="${item_id}" data-stock_id=""
        title="${t('查看件數優惠', 'Wholesale price')}">%</button>`
    }
    <button class="chgsku offline_hide" data-id="${id}" title="${t('更改條碼', 'Change barcode')}"></button>
    ${
      main &&
      html`<button class="print_label" data-print_type="5" data-stock_id="${id}" data-super_price0="${isSpecial(item, '')}"
        data-super_price1="${isSpecial(item, '1')}" data-super_price2="${isSpecial(item, '2')}"
        title="${t('打印標籤', 'Print label')}" ${!document.getElementById('print_label-modal') && 'hidden'}></button>`
    }
  </article>`
}
