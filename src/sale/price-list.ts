import { html, put } from '../lib/html.ts'
import { modal } from '../lib/modal.ts'
import { now_currency_price } from '../lib/money.ts'
import { el } from '../lib/page.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { both, language, t } from '../lib/texts.ts'
import { toast } from '../lib/toast.ts'
import { op, pos, type Row } from '../pos.ts'
import type { PriceList } from '../products/prices.ts'
import type { Numeric } from './types.ts'

type Pair = [zh: string, en: string]

interface List {
  label: Pair
  name: Pair
  /** What staff are told when they come back to this list. */
  restored?: Pair
}

/** In the order of the switch; the store keeps the number. */
const lists: List[] = [
  { label: ['店', 'Shop'], name: ['店舖', 'Shop sales'] },
  { label: ['外', 'Export'], name: ['外銷', 'Export sales'], restored: ['外銷價格!', 'Export price!'] },
  { label: ['特', 'Special'], name: ['特別', 'Special sales'], restored: ['特別價格!', 'Special price!'] },
]
const chosen = (): number => (lists[Number(store.get('setshop'))] ? Number(store.get('setshop')) : 0)

/** The price list that everything is sold from: '' shop, '1' export, '2' special. */
export const priceList = (): PriceList => (['', '1', '2'] as const)[chosen()]!

function showList(): void {
  el('setshop').value = priceList()
  put(el('pricechg_btn'), both(...lists[chosen()]!.label))
  // The tiles make the price stand out that counts on this list.
  el('products').dataset.list = String(chosen())
}

/** Prices the cart, and every sale from now on, from the next list. */
export function on_pricechg_btn_click(): void {
  store.set('setshop', (chosen() + 1) % lists.length)
  const [zh, en] = lists[chosen()]!.name
  toast.info(language() ? html`Switched to <b>${en}</b> price!` : html`已切換至<b>${zh}</b>價格!`, 1000)
  showList()
  pos.update_cart()
}

/** The list outlives the page. */
export function restore_price_list(): void {
  showList()
  const { restored } = lists[chosen()]!
  if (restored) toast.info(t(...restored), 1000)
}

interface Tier {
  min_qty: Numeric
  dc_type: Numeric
  dc_val: Numeric
}

/** What a product costs by the piece from a number of pieces on. */
export async function show_wholesale_price(item_id: string): Promise<void> {
  const reply = await service.post<{ total_wholesale_price: Numeric; wholesale_price_list: Tier[] }>('get_wholesale', {
    clang: '',
    item_id,
  })
  if (!reply.ok) return
  pos.get_wholesale(reply.total_wholesale_price ?? 0, reply.wholesale_price_list ?? [])
  modal.open('show_wholesale_price-modal')
}

function discount({ dc_type, dc_val }: Tier) {
  if (Number(dc_type) === 1) return html`${dc_val}%`
  return html`${Number(dc_type) !== 0 && '-'}${now_currency_price(dc_val)}`
}

export function get_wholesale(total: Numeric, tiers: Tier[]): void {
  put(
    el('wholesale_price_html'),
    html`${tiers
      .slice(0, Number(total))
      .map(
        (tier, i) => html`<tr id="ftb_${i}"><td><b>${tier.min_qty}</b></td><td><b>${discount(tier)}</b></td></tr>`,
      )}`,
  )
}

export const priceListRows: Row[] = [
  ['click', '#pricechg_btn', op.on_pricechg_btn_click],
  ['click', '.show_wholesale_price', ({ dataset }) => pos.show_wholesale_price(dataset.item_id!)],
]
