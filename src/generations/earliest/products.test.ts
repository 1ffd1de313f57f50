/*
 * Follows products of the earliest services through `stockRecords` into what the current screen
 * works with: ids, search words, prices, marks of special prices and tiles. Each test builds its
 * product from the same base and overrides only the fields in question. The last one turns ids
 * back into the numbered keys of the older carts.
 */
import { expect, it } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import { isSpecial, type PriceList } from '../../products/prices.ts'
import { wordsOf } from '../../products/shelf.ts'
import { product_tile } from '../../products/tile.ts'
import { markByList } from '../classic/prices.ts'
import { markByProduct, olderKey, type Product, stockRecords } from './products.ts'

const product = (more: object): Product =>
  ({ item_id: '7', item_code: 'T7', item_no: '489', item_type: 0, shop_price: '12', ...more }) as Product

// Each wanted row is id, name, code and stock. A style counts if it has a name or a code:
// `{"":""}` has neither, so the id stays `7` and the code is the product's own, 489. With the code
// `n0` the nameless style is real, and its id is `7()`. JavaScript lists whole-number keys before
// others, so 38 precedes M though the text has M first.
it.each([
  ['none', { item_style: '{"":"3"}', lt_item_style: '{"":""}' }, [['7', '', '489', '3']]],
  ['only one, which has no name', { item_style: '{"":"3"}', lt_item_style: '{"":"n0"}' }, [['7()', '', 'n0', '3']]],
  [
    'one without a name beside others',
    { item_style: '{"":1,"M":2}', lt_item_style: '{"":"n0","M":"m1"}' },
    [
      ['7()', '', 'n0', 1],
      ['7(M)', 'M', 'm1', 2],
    ],
  ],
  ['nothing said', { item_style: '{"":"3"}', lt_item_style: null }, [['7', '', '489', '3']]],
  [
    'numbers as names, which come first',
    { item_style: '{"M":1,"38":2}', lt_item_style: '{"M":"m1","38":"n38"}' },
    [
      ['7(38)', '38', 'n38', 2],
      ['7(M)', 'M', 'm1', 1],
    ],
  ],
])('makes a stock record of each style: %s', (_, styles, wanted) => {
  const records = stockRecords(product(styles))
  expect(records.map(({ id, sub_name, sub_barcode, item_qty }) => [id, sub_name, sub_barcode, item_qty])).toEqual(
    wanted,
  )
})

it('finds one style alone by its code, though the product has the same one', () => {
  // The code 489 belongs to the product and to M, so `stockRecords` leaves it out of
  // `item_category`, which both records share. Otherwise L, whose own code is 490, would be found
  // too.
  const found = stockRecords(product({ item_style: '{"M":1,"L":2}', lt_item_style: '{"M":"489","L":"490"}' }))
  expect(found.filter((record) => wordsOf(record, 'main').includes('489')).map(({ sub_id }) => sub_id)).toEqual(['M'])
})

it('reads 0 on a price list as no price, except for goods paid with points, but sells what is free on the web', () => {
  const prices = (item_type: number, nowprice = 15) => {
    const [record] = stockRecords(product({ item_type, nowprice, shop_price1: 0, item_style: '', lt_item_style: '' }))
    return [record!.now_price, record!.shop_price0, record!.shop_price1]
  }
  // Only the list prices turn 0 into -1; `now_price` skips that step, so a web price of 0 stays 0.
  // Type 100 makes all of them 0, even the 12 of the first list.
  expect([prices(0), prices(0, 0), prices(100)]).toEqual([
    [15, '12', -1],
    [0, '12', -1],
    [0, 0, 0],
  ])
})

it.each([
  ['each price list', markByList, [0, '1', 0]],
  ['all of them, at first', markByProduct, [1, 1, 1]],
])('has a mark of special prices for %s, and reads an empty one as a regular price', (_, mark, marks) => {
  // This changes `marking` for the whole module, so each case has to set its own rule before it
  // reads a mark.
  mark()
  const told = { super_shopprice: '', super_shopprice1: '1', super_price: '1', item_style: '', lt_item_style: '' }
  const [record] = stockRecords(product(told))
  expect((['', '1', '2'] satisfies PriceList[]).map((list) => isSpecial(record!, list))).toEqual(marks)
})

it('looks sold out where the service says so, though there is stock left', () => {
  put(document.body, html`<ul id="products"></ul>`)
  const isSoldOut = (soldout: number) => {
    // `soldout` reaches the record because `stockRecords` copies all fields of the product. The
    // stock is 3 in both cases, so only the mark can make the difference.
    const [record] = stockRecords(product({ soldout, item_style: '{"":"3"}', lt_item_style: '{"":""}' }))
    return String(product_tile(record!, 'main')).includes('soldoutclass')
  }
  expect([0, 1].map(isSoldOut)).toEqual([false, true])
})

it('names a style by the place that it has now', () => {
  // `7(L)` has place 0 and `7(M)` place 1. `70(M)` isn't counted, because the ids of product 7
  // have to begin with `7(`.
  const known = ['7(L)', '7(M)', '70(M)', '8']
  expect([olderKey('7(M)', '7', known), olderKey('8', '8', known)]).toEqual(['i7s1', 'i8'])
  // This is a parked line, whose product has left the catalogue.
  expect(olderKey('i7s2', '7', known)).toBe('i7s2')
})
