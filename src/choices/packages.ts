/*
 * Lets staff choose the variants of a package and adds it to the cart. The service's answer
 * becomes table rows, each with a fixed value or a select. The choices live only in those elements
 * until the add button reads them back and sums them by variant. The offer and the stock id are
 * kept from opening to adding, the first in a variable and the second on the button.
 */
import { listed } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { both, named, option, t, type Words } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { itemOf } from '../products/items.ts'
import { productTitle } from '../products/names.ts'
import { listPrice } from '../products/prices.ts'
import { isUnlimited } from '../products/tile.ts'
import { priceList } from '../sale/price-list.ts'
import type { Numeric, StockRecord } from '../sale/types.ts'
import { askForChoices, chooseFrom, type Offer } from './choices.ts'

/** A product in a package. */
interface Part {
  item_id: string
  qty: Numeric
  name: string
  name_en: string
  /** The stock id of the variant that the package fixes; 0: the customer picks one. */
  product_stock_id: Numeric
}

type Variant = Pick<StockRecord, 'id' | 'sub_name' | 'sub_name_en' | 'item_qty' | 'oversale'>

/** The variants to choose from, by the product's id and their own. */
type Offered = Record<string, Record<string, Variant>>

/** The name of a variant with its stock, in both languages. */
function inStock({ item_qty, oversale }: Variant, zh: Numeric, en = zh): Words {
  // Only oversale 0 can give the mark: at stock 0, a variant with oversale 1 is shown without it.
  const soldOut = Number(oversale) === 0 && Number(item_qty) < 1
  const [name, nameEn] = named(zh, en)
  const text = (name: string, mark: string, many: string) =>
    `${name}${soldOut ? mark : ''}〔${isUnlimited(item_qty) ? many : item_qty}〕`
  return [text(name, ' (售罄)', '無限'), text(nameEn, ' (Sold Out)', '∞')]
}

/**
 * A data element has a value like a select, and shares its class, so the add button reads both
 * alike. It carries the quantity of the whole part, which is also shown where a variant's name
 * would be.
 */
const fixed = (variant: Variant, { qty }: Part): Html => html`
  <data class="package_single package_option" value="${variant.id}" data-qty="${qty}">${both(...inStock(variant, qty))}</data>`

const list = (variants: Variant[], id: string, { name, name_en }: Part): Html => html`
  <select class="package_option" id="${id}" data-qty="1" aria-label="${t(...named(name, name_en))}">
    <option value="" disabled selected>${t('請選擇', 'Please select')}</option>
    ${variants.map((variant) => option(variant.id, ...inStock(variant, variant.sub_name, variant.sub_name_en)))}
  </select>`

/** The rows of a part: one if there is nothing to choose, otherwise one for each unit. */
function rows(part: Part, index: number, offered: Offered): Html[] {
  const all = Object.values(offered[part.item_id]!)
  // Ids are compared as text, since either may be a number or a string. If none matches, as with
  // 0, all variants are offered.
  const own = all.find(({ id }) => String(id) === String(part.product_stock_id))
  const variants = own ? [own] : all
  // With two variants and a quantity of 3, part 0 gets the selects po0q0, po0q1 and po0q2, each
  // for one unit, so the units can differ. A single variant needs only one row for all 3.
  const controls =
    variants.length === 1
      ? [fixed(variants[0]!, part)]
      : Array.from({ length: Number(part.qty) }, (_, unit) => list(variants, `po${index}q${unit}`, part))
  return controls.map(
    (control) => html`<tr><td>${both(...named(part.name, part.name_en))}</td><td>${control}</td></tr>`,
  )
}

let offer: Offer | undefined

/** Opens the choices of a package. */
export async function show_packack_item(item_id: string, stock_id: string, from?: Offer): Promise<void> {
  const reply = await askForChoices<{ vela_product_list: { package_items: string }; package_product: Offered }>(
    stock_id,
    'show_packack_item',
    { item_id, warehouse_id: store.get('warehouse_id') },
    t('正在讀取組合商品...', 'Reading combination products ...'),
  )
  if (!reply) return
  const parts = listed<Part>(reply.vela_product_list.package_items)
  const offered = reply.package_product
  // This must come before the rows are built: they read the variants of each part without checking
  // that there are any.
  const unknown = parts.find(({ item_id }) => !Object.keys(offered[item_id] ?? {}).length)
  if (unknown) {
    const [name, nameEn] = named(unknown.name, unknown.name_en)
    const zh = `組合內的「${name}」不在商品庫，未能加入購物車。`
    const en = `“${nameEn}” in this package is unknown. The package was not added.`
    return dialog.alert(t(zh, en), t('組合商品', 'Combination goods'))
  }
  // Parts follow the order of these keys, in which whole-number ids come first, ascending. The
  // index is taken before sorting, so the ids of the selects stay unique even if a product occurs
  // in two parts.
  const products = Object.keys(offered)
  const sorted = parts
    .map((part, index) => ({ place: products.indexOf(String(part.item_id)), rows: rows(part, index, offered) }))
    .sort((a, b) => a.place - b.place)
  const item = itemOf(stock_id)
  put(el('package_item'), productTitle(item))
  put(el('package_price'), html`${item && now_currency_price(from?.price ?? listPrice(item, priceList()))}`)
  // Set even without an offer: otherwise the previous package's offer would decide how this one is
  // sold.
  offer = from
  put(el('package_html'), html`${sorted.map(({ rows }) => rows)}`)
  el('package_add').dataset.id = stock_id
  modal.open('packageModal')
}

export const on_package_modal_click = (tile: HTMLElement): void => chooseFrom(tile, pos.show_packack_item)

/** Adds the package as it was chosen, once every choice is made. */
export function on_package_add_click({ dataset }: HTMLElement): void {
  const chosen = all<HTMLSelectElement>('.package_option')
  // The placeholder has an empty value. Toggling also clears the mark from selects that were
  // filled since the last click.
  for (const option of chosen) option.classList.toggle('item_option_red', !option.value)
  if (chosen.some(({ value }) => !value)) {
    dialog.alert(t('請選擇組合選項', 'Please select a combination option'), t('組合商品', 'Combination goods'))
    return
  }
  const parts: Record<string, number> = {}
  // Selects with the values 8, 9 and 8 give 2 of variant 8 and 1 of variant 9. A fixed part adds
  // its whole quantity at once.
  for (const { value, dataset } of chosen) parts[value] = (parts[value] ?? 0) + Number(dataset.qty)
  modal.close('packageModal')
  // An offer's id replaces the package's own, and its way of selling is passed on beside the
  // parts.
  pos.add_product(offer?.id ?? dataset.id!, { ...offer?.how, parts })
}

export const packagesRows: Row[] = [
  ['click', '.package_modal', op.on_package_modal_click],
  ['click', '#package_add', on_package_add_click],
]
