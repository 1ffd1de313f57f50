import { isOn, parsed } from '../lib/lists.ts'
import { amount, cents, now_currency_price, sumAmounts } from '../lib/money.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { both, named, type Words } from '../lib/page/texts.ts'
import { op, pos, type Row } from '../pos.ts'
import { itemOf } from '../products/items.ts'
import { productTitle } from '../products/names.ts'
import { listPrice } from '../products/prices.ts'
import { priceList } from '../sale/price-list.ts'
import type { Numeric, StockRecord } from '../sale/types.ts'
import { askForChoices, chooseFrom, type Offer } from './choices.ts'

interface Option {
  option_name: string
  option_name_en: string
  option_price: Numeric
  /** 1: chosen. */
  option_select: Numeric
}

/** `over_select` 1 asks for at least `min_select` choices, 0 for exactly as many. */
export interface OptionGroup {
  cate_title: string
  min_select: Numeric
  over_select: Numeric
  cate_option_list: Record<string, Option>
}

type Groups = Record<string, OptionGroup>

const isChosen = ({ option_select }: Option): boolean => isOn(option_select)

/** How many options of a group are chosen. */
const super_option_select = (option_list: Record<string, Option>): number =>
  Object.values(option_list).filter(isChosen).length

/** Chooses an option, or removes the choice. If the group allows exactly one, the new option replaces the old one. */
export function tapOption({ cate_option_list, min_select, over_select }: OptionGroup, key: string): void {
  const option = cate_option_list[key]!
  const wasChosen = isChosen(option)
  const exactly = Number(over_select) === 0
  if (exactly && Number(min_select) === 1) for (const other of Object.values(cate_option_list)) other.option_select = 0
  const hasRoom = !exactly || super_option_select(cate_option_list) < Number(min_select)
  option.option_select = !wasChosen && hasRoom ? 1 : 0
}

/** The chosen options: their part of the cart key, their text, and their total price. */
export function chosenOptions(groups: Groups) {
  const options = Object.entries(groups).flatMap(([group, { cate_option_list }]) =>
    Object.entries(cate_option_list).map(([key, option]) => ({ group, key, option })),
  )
  // Stored carts have keys without a hyphen. One is added only if two options, such as 1-10 and 11-0, would both become 110.
  const sign = new Set(options.map(({ group, key }) => group + key)).size < options.length ? '-' : ''
  const chosen = options.filter(({ option }) => isChosen(option))
  const texts = Object.values(groups).map(({ cate_title, cate_option_list }) => {
    const names = Object.values(cate_option_list).flatMap((option) => (isChosen(option) ? option.option_name : []))
    return names.length ? `${cate_title}:【${names.join('+')}】\n` : ''
  })
  return {
    key: chosen.map(({ group, key }) => `:${group}${sign}${key}`).join(''),
    text: texts.join(''),
    total: sumAmounts(chosen.map(({ option }) => option.option_price)),
  }
}

/** The cart and the receipt name options in Chinese. So the English screen shows both names. */
function also(...names: Words): Html {
  const [zh, en] = named(...names)
  return both(zh, zh === en ? zh : `${zh}\n${en}`)
}

function groupMarkup(group: string, { cate_title, min_select, over_select, cate_option_list }: OptionGroup): Html {
  const rule = isOn(over_select)
    ? also(`最少選擇 ${min_select} 項`, `At least ${min_select}`)
    : also(`請選擇 ${min_select} 項`, `Choose ${min_select}`)
  const options = Object.entries(cate_option_list).map(
    ([key, { option_name, option_name_en, option_price }]) => html`
      <button class="super_option_list_btn" data-key="${group}" data-subkey="${key}" data-option_price="${Number(option_price)}">
        ${also(option_name, option_name_en)}<small class="num">${Number(option_price)}</small></button>`,
  )
  return html`<section><h3>${cate_title} <small>(${rule})</small></h3><div class="options">${options}</div></section>`
}

/** The groups in the dialog with the choices so far, and the price without options. */
let groups: Groups = {}
let price: Numeric = 0
let offer: Offer | undefined

/** Shows the choices and their price. The hidden fields are for other scripts; ours don't read them. */
function showChoice(): void {
  const { key, text, total } = chosenOptions(groups)
  el('select_super_option_list').value = JSON.stringify(groups)
  el('super_option_setkey').value = key
  el('super_option_total_val').value = String(total)
  el('select_option_html').textContent = text
  el('super_option_nowprice').dataset.nowprice = String(price)
  put(el('super_option_total'), now_currency_price(amount(cents(price) + cents(total))))
  for (const button of all('.super_option_list_btn')) {
    const option = groups[button.dataset.key!]!.cate_option_list[button.dataset.subkey!]!
    button.classList.toggle('super_option_selected', isChosen(option))
    button.setAttribute('aria-pressed', String(isChosen(option)))
  }
  chk_super_option_btn()
}

export async function show_super_option(item_id: string, stock_id: string, from?: Offer): Promise<void> {
  const reply = await askForChoices<{
    vela_product_list: { super_option_json: string }
    store_product_stock_list: StockRecord
  }>(stock_id, 'show_super_option', { item_id, stock_id })
  if (!reply) return
  groups = parsed<Groups>(reply.vela_product_list.super_option_json) ?? {}
  const item = itemOf(stock_id)
  // The price at the till. The service's answer has the web price.
  price = from?.price ?? (item ? (listPrice(item, priceList()) ?? 0) : reply.store_product_stock_list.now_price)
  offer = from
  el('super_option_add').dataset.stock_id = stock_id
  put(el('super_option_item'), productTitle(item))
  put(el('super_option_html'), html`${Object.entries(groups).map(([key, group]) => groupMarkup(key, group))}`)
  // Keep a line free for each group: otherwise the buttons would move under the finger.
  el('select_option_html').style.minHeight = `${1.45 * Object.keys(groups).length}em`
  showChoice()
  modal.open('superoptionModal')
}

export const on_super_option_modal_click = (tile: HTMLElement): void => chooseFrom(tile, pos.show_super_option)

export function get_super_option({ dataset }: HTMLElement): void {
  const group = groups[dataset.key!]
  if (!group) return
  tapOption(group, dataset.subkey!)
  showChoice()
}

/** The product can be added once every group has its choices. */
function chk_super_option_btn(): void {
  const lacks = Object.values(groups).some(
    ({ cate_option_list, min_select }) => super_option_select(cate_option_list) < Number(min_select),
  )
  const button = el('super_option_add')
  put(button, lacks ? both('條件不足', 'Conditions not met') : both('加購物車', 'Add to the cart'))
  button.classList.toggle('super_option_addtoclass', !lacks)
  button.disabled = lacks
}

export function on_super_option_addtoclass_click({ dataset }: HTMLElement): void {
  modal.close('superoptionModal')
  pos.add_product(offer?.id ?? dataset.stock_id!, { ...offer?.how, options: chosenOptions(groups) })
}

export const optionsRows: Row[] = [
  ['click', '.super_option_modal', op.on_super_option_modal_click],
  ['click', '.super_option_list_btn', get_super_option],
  ['click', '.super_option_addtoclass', on_super_option_addtoclass_click],
]
