/*
 * Checks the way of the catalogue from the service's answer to the cards, the search and the
 * store. The store and the variables of catalogue.ts outlast a test, while the page is built anew.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { leaveRoom } from '../lib/store/full-fixture.ts'
import { store } from '../lib/store/store.ts'
import { find, searchopen, showCatalogue } from './catalogue.ts'

const tea = {
  item_id: '7',
  item_name: 'Tea <b>',
  item_name_en: 'Green',
  item_code: 'T7',
  item_no: '489',
  item_category: '["C1"]',
  main_photo: 'leaf.svg',
  lt_item_style: '',
}
const tin = { ...tea, item_id: '8', item_name: 'Tin', item_category: null, lt_item_style: '{"L":"11","S":"12"}' }
const texts = (selector: string) => all(selector).map(({ textContent }) => textContent)
const answer = (reply: object) => vi.spyOn(service, 'post').mockResolvedValueOnce({ status: 200, ...reply })

beforeEach(() => put(document.body, html`<b id="hitext"></b><div id="search_result"></div>`))

it('shows a card for each style, and finds it by all that it is called, in capitals too', async () => {
  // The total of 2 cuts the list after the tin, so the second tea gets no card. The tin gets one
  // for each of its two styles.
  answer({ product_list: [tea, tin, tea], total_vela_product: '2', qtytotal: 2 })
  await searchopen()
  expect(texts('.card-title')).toEqual(['Tea <b>', 'Tin-L', 'Tin-S'])
  expect(texts('.skutext')).toEqual(['489', '*11', '*12'])
  expect(el('search_result').hidden).toBe(true)
  // Only the tea has the category. Both products are called Green, which makes three cards with
  // the tin's styles, and 12 is the code of style S alone. An empty text counts as 0 found.
  for (const [text, found] of [
    ['c1', 1],
    ['C1', 1],
    ['green', 3],
    ['12', 1],
    ['', 0],
  ] as const) {
    find(text)
    expect([text, el('hitext').textContent]).toEqual([text, String(found)])
  }
})

it('keeps the catalogue that it has when the answer brings none', async () => {
  answer({ product_list: [tea], total_vela_product: 1 })
  await searchopen()
  // Without `total_vela_product`, `searchopen` returns before it draws or stores anything.
  answer({ status: 500 })
  await searchopen()
  expect(store.get('open_products')).toHaveLength(1)
  el('search_result').replaceChildren()
  showCatalogue()
  expect(texts('.card-title')).toEqual(['Tea <b>'])
})

it('fetches the catalogue again that the device had no room for', async () => {
  answer({ product_list: [tea], total_vela_product: 1 })
  await searchopen()
  // Storing the larger list fails now, and `searchopen` then removes the old one too. That is why
  // `showCatalogue` below has to fetch.
  const full = leaveRoom(100)
  answer({ product_list: [tea, tea], total_vela_product: 2 })
  await searchopen()
  full.mockRestore()
  answer({ product_list: [tin], total_vela_product: 1 })
  showCatalogue()
  // `showCatalogue` doesn't wait for the fetch it starts, so the test has to.
  await vi.waitFor(() => expect(texts('.card-title')).toEqual(['Tin-L', 'Tin-S']))
})
