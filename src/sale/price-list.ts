import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both, language, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import type { PriceList } from '../products/prices.ts'
import { changeSale, sale } from './sale.ts'

interface Prices {
  label: Words
  name: Words
  /** The note in the cart's head. The shop's own price list needs none. */
  inUse?: Words
  /** The notice when the page opens with this list still chosen. */
  restored?: Words
}

/** The price lists in the order of the switch. `setshop` stores the index of the chosen one. */
export const priceLists: Prices[] = [
  { label: ['店', 'Shop'], name: ['店舖', 'Shop sales'] },
  {
    label: ['外', 'Export'],
    name: ['外銷', 'Export sales'],
    inUse: ['現以外銷價格銷售', 'Selling at export prices'],
    restored: ['外銷價格!', 'Export price!'],
  },
  {
    label: ['特', 'Special'],
    name: ['特別', 'Special sales'],
    inUse: ['現以特別價格銷售', 'Selling at special prices'],
    restored: ['特別價格!', 'Special price!'],
  },
]

/** The index of the current price list. A parked cart brings its own. */
function chosen(): number {
  const index = Number(sale.priceList ?? store.get('setshop'))
  return priceLists[index] ? index : 0
}

/** The price list of the open sale: '' shop, '1' export, '2' special. */
export const priceList = (): PriceList => (['', '1', '2'] as const)[chosen()]!

/** Shows which price list is in use, if that has changed. */
export function showList(): void {
  // Each tile shows the price of this list in bold.
  const { dataset } = el('products')
  if (dataset.list === String(chosen())) return
  dataset.list = String(chosen())
  el('setshop').value = priceList()
  put(el('pricechg_btn'), both(...priceLists[chosen()]!.label))
  const { inUse } = priceLists[chosen()]!
  el('pricechg_btn').classList.toggle('other-prices', !!inUse)
  put(el('prices_in_use'), html`${inUse && both(...inUse)}`)
}

/** Switches to the next price list, for this cart and all sales that follow. */
function on_pricechg_btn_click(): void {
  store.set('setshop', (chosen() + 1) % priceLists.length)
  changeSale({ priceList: undefined })
  const [zh, en] = priceLists[chosen()]!.name
  toast.info(language() ? html`Switched to <b>${en}</b> price!` : html`已切換至<b>${zh}</b>價格!`, 1000)
  showList()
  pos.update_cart()
}

/** The chosen list stays after a reload. */
export function restore_price_list(): void {
  showList()
  const { restored } = priceLists[chosen()]!
  if (restored) toast.info(t(...restored), 1000)
}

export const priceListRows: Row[] = [['click', '#pricechg_btn', on_pricechg_btn_click]]
