/*
 * Checks the rows that `get_wholesale` draws into a bare table body.
 */
import { expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { get_wholesale } from './tiers.ts'

it('shows all quantity prices, and skips the empty entries among them', () => {
  put(document.body, html`<table><tbody id="wholesale_price_html"></tbody></table>`)
  const [cheaper, cheapest] = [
    { min_qty: '10', dc_type: '1', dc_val: '5' },
    { min_qty: '50', dc_type: '1', dc_val: '10' },
  ]
  get_wholesale('1', [null, cheaper, 'null', cheapest, ''] as never)
  // A row's text joins its two cells: quantity 10 and discount 5% read "105%".
  expect([...el('wholesale_price_html').children].map((row) => row.textContent)).toEqual(['105%', '5010%'])
})
