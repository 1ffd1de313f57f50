/*
 * Checks that a name written in one language only is shown in the other language too. Each entry
 * of `places` draws a name in its own way, some from a mocked answer of the service, and its key
 * is the id of the element in which the text must then appear.
 */
import { expect, it, vi } from 'vitest'
import { show_packack_item } from '../choices/packages.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import type { Words } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { showFragments } from '../page-fixture.ts'
import { get_coupon_list } from '../promotions/coupon-list.ts'
import { changeSale } from '../sale/sale.ts'
import type { Member } from '../sale/types.ts'
import { selectmenu } from '../stocktake/category-options.ts'
import { show_category_tree } from './categories.ts'
import { productTitle } from './names.ts'

/**
 * The given fields come last, so an entry could replace `ok` or `status` as well.
 */
const answer = (reply: object) => vi.spyOn(service, 'post').mockResolvedValue({ ok: true, status: 300, ...reply })

/** Where names are shown, each with how it gets there. */
const places: Record<string, (...names: Words) => unknown> = {
  // The English node needs no `cgid`: the trees are joined by position, and the id is taken from
  // the Chinese one.
  tree: (zh, en) => show_category_tree([{ text: zh, cgid: '1' }], [{ text: en }]),
  // The variant has no name in either language, once as the text 'null' and once as null, and
  // neither may reach the title.
  title: (item_name, item_name_en) =>
    put(el('title'), productTitle({ item_name, item_name_en, sub_name: 'null', sub_name_en: null })),
  // The part itself has both names. The names under test belong to its two variants, which are
  // found under its item id, 9.
  package_html(name, name_en) {
    const part = { item_id: '9', qty: 1, name: '奶茶', name_en: 'Milk tea', product_stock_id: 0 }
    const cup = { sub_name: name, sub_name_en: name_en, item_qty: 48, oversale: 0 }
    const package_product = { 9: { 1: { ...cup, id: '1' }, 2: { ...cup, id: '2' } } }
    answer({ vela_product_list: { package_items: JSON.stringify([part]) }, package_product })
    return show_packack_item('8', '8')
  },
  coupon_list_html(coupon_name, coupon_name_en) {
    changeSale({ member: { user_id: '128' } as Member })
    answer({ shop_coupon_list: [{ coupon_name, coupon_name_en, coupon_time: 1, total_coupon_time: 0 }] })
    return get_coupon_list('128')
  },
  filter: (category_name, category_name_en) =>
    put(el('filter'), html`${selectmenu([{ id: '1' }], [{ category_id: '1', category_name, category_name_en }])}`),
}

it.each(Object.keys(places))('shows in “%s” the one name that a shop has written, in both languages', async (id) => {
  store.set('getToken', 'T')
  // Each round shows the language that lacks a name: with '_en' the English one is 'null', so 大杯
  // must appear; with '' the Chinese one is empty, so Large must.
  for (const [zh, en, other] of [
    ['大杯', 'null', '_en'],
    ['', 'Large', ''],
  ] as const) {
    put(document.body, html`<ul id="tree"></ul><p id="title"></p><select id="filter"></select>`)
    showFragments('choices/choices', 'promotions/dialogs')
    store.set('clang', other)
    await places[id]!(zh, en)
    const shown = el(id).textContent
    expect(shown).toContain(other ? '大杯' : 'Large')
    expect(shown).not.toContain('null')
  }
})
