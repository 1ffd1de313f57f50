import { settings } from '../installation.ts'
import { listed, parsed } from '../lib/lists.ts'
import { selectText } from '../lib/page/fields.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { all, el, setText } from '../lib/page/page.ts'
import { named, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { service } from '../lib/service/service.ts'
import { StoreFull, store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'
import { merchant } from './merchant.ts'

/** A product of the shop's public catalogue. */
export interface OpenProduct {
  item_id: string
  item_name?: string | null
  item_name_en?: string | null
  item_code?: string | null
  item_no?: string | null
  item_category?: string | null
  main_photo?: string | null
  /** JSON text: the code of each style. A product without styles has one nameless entry. */
  lt_item_style?: string | null
}

function cards(product: OpenProduct): Html[] {
  const { item_id, item_name, item_name_en, item_code, item_no, item_category, main_photo, lt_item_style } = product
  const [name, english] = named(item_name, item_name_en)
  const styles = Object.entries(parsed<Record<string, string>>(lt_item_style) ?? {}).filter(([style]) => style)
  const card = (style: string, number: string, shownNumber: string): Html => {
    const dash = style && `-${style}`
    const key = [item_name, style, number, item_name_en, item_code, item_no, item_category?.replace(/"/g, '')]
    return html`<article class="card col-3" id="items${item_id}" data-count="" data-filter-item search-key="${key.filter(Boolean).join(' ').toLowerCase()}">
      <a href="#click" dataitemcode="${item_code}${dash}" tabindex="-1" aria-hidden="true"><img class="card-img-top" src="${settings.path_img}items/${main_photo}?tr=w-300,h-300" alt="" loading="lazy"></a>
      <div class="card-body">
        <h2 class="card-title">${name}${dash}</h2>
        <p lang="en">${english !== name && english}</p>
        <small class="skutext num" dataid="${item_id}${style}">${shownNumber}</small>
      </div>
    </article>`
  }
  return styles.length
    ? styles.map(([style, number]) => card(style, number, `*${number}`))
    : [card('', '', item_no ?? '')]
}

/** What the customer is looking for: a category, a name, a code. */
let wanted = ''

/** Shows the products that contain a text somewhere. Without a text, shows none. */
export function find(text: string): void {
  wanted = text.trim().toLowerCase()
  let found = 0
  for (const card of all('#search_result [data-filter-item]')) {
    const fits = !wanted || card.getAttribute('search-key')!.includes(wanted)
    card.classList.toggle('disabled-search', !fits)
    if (wanted && fits) found++
  }
  el('search_result').hidden = !found
  el('search_start').hidden = !!wanted
  el('search_nothing').hidden = !wanted || found > 0
  el('search_result').scrollTop = 0
  setText('#hitext', found)
}

function draw(products: OpenProduct[], count: string): void {
  setText('.total_item', `(${count})`)
  put(el('search_result'), html`${products.flatMap(cards)}`)
  find(wanted)
}

interface Catalogue {
  total_vela_product: string
  qtytotal: string
  product_list: OpenProduct[]
}

/** Fetches the shop's public catalogue. If that fails, the present one stays. */
export async function searchopen(): Promise<void> {
  const request = { store_url: merchant().shop }
  const busy = t('正在下載商品庫...', 'Downloading product ...')
  const reply = await service.post<Catalogue>('search_product_open', request, { busy, latest: true })
  const { product_list, total_vela_product, qtytotal = '' } = reply
  if (total_vela_product === undefined) {
    if (reply.reason)
      toast.error(
        t('未能更新商品庫，請稍後再試。', 'The catalogue could not be updated. Please try again later.'),
        5000,
      )
    return
  }
  const products = listed(product_list).slice(0, Number(total_vela_product) || 0)
  draw(products, qtytotal)
  try {
    store.set('open_products', products)
    store.set('cart_qtytotal', qtytotal)
  } catch (error) {
    if (!(error instanceof StoreFull)) throw error
    // The device is full. Without a stored catalogue, the next start fetches it again.
    store.remove('open_products')
  }
}

export function showCatalogue(): void {
  // The stored catalogue is deleted if the device is full and the sales screen needs the room.
  if (!store.has('open_products')) return void searchopen()
  draw(listed(store.get('open_products')), store.get('cart_qtytotal'))
}

function choose(chip: HTMLElement): void {
  const category = chip.getAttribute('cgid')
  if (category === null) return
  for (const other of all('.category_class')) other.classList.toggle('selected', other === chip)
  el('search_input').value = ''
  find(category)
}

/** Back to the choice of a category. */
export function clearSearch(): void {
  el('search_input').value = ''
  search(el('search_input'))
}

function beginSearch(): void {
  clearSearch()
  el('search_input').focus()
}

function search({ value }: HTMLInputElement): void {
  for (const chip of all('.category_class.selected')) chip.classList.remove('selected')
  find(value)
}

/** Customers scan what they hold in their hands. */
export function handlePosBarcode(code: string): void {
  el('search_input').value = code
  search(el('search_input'))
}

export const catalogueRows: Row[] = [
  ['click', '.category_class', choose],
  ['click', '#hitext', beginSearch],
  ['input', '#search_input', search],
  // With the keypad there is no cursor, so customers type the whole text anew.
  ['click', '#search_input', selectText],
  ['click', '#research_btn', searchopen],
  ['click', '.card a', (_, event) => event.preventDefault()],
]
