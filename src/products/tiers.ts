/*
 * Fetches a product's quantity prices, draws them as table rows and opens their dialog. A tap on a
 * `.show_wholesale_price` element starts this with the product's id; the drawing is separate, so
 * it also works on tiers that are already at hand.
 */
import { listed, present } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import type { Row } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'

interface Tier {
  min_qty: Numeric
  dc_type: Numeric
  dc_val: Numeric
}

/** Shows the quantity prices of a product. */
export async function show_wholesale_price(item_id: string): Promise<void> {
  const reply = await service.post<{ total_wholesale_price: Numeric; wholesale_price_list: Tier[] }>('get_wholesale', {
    clang: '',
    item_id,
  })
  if (!reply.ok) return explain(reply)
  // Drawn before the dialog opens, so that it doesn't open with the last product's rows.
  get_wholesale(reply.total_wholesale_price ?? 0, listed(reply.wholesale_price_list))
  modal.open('show_wholesale_price-modal')
}

/**
 * Type 1 is a percentage, as in "5%". Other types are amounts of money, with a minus unless the
 * type is 0.
 */
function discount({ dc_type, dc_val }: Tier) {
  if (Number(dc_type) === 1) return html`${dc_val}%`
  return html`${Number(dc_type) !== 0 && '-'}${now_currency_price(dc_val)}`
}

/** `total` only tells whether there are any tiers. Some entries of the list may be empty. */
export function get_wholesale(total: Numeric, tiers: Tier[]): void {
  // `at` counts after the empty entries are dropped, so the row ids have no gaps.
  const row = (tier: Tier, at: number) =>
    html`<tr id="ftb_${at}"><td><b>${tier.min_qty}</b></td><td><b>${discount(tier)}</b></td></tr>`
  put(el('wholesale_price_html'), html`${Number(total) > 0 && tiers.filter(present).map(row)}`)
}

export const tiersRows: Row[] = [
  ['click', '.show_wholesale_price', ({ dataset }) => show_wholesale_price(dataset.item_id!)],
]
