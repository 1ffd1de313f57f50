/*
 * Tests a list of products from packing to search. Sample records go through `arrange` into a
 * `Shelf`, which is either read directly or put into the shared `items`, where `findCode`,
 * `findItems`, `namesOne` and `renameItem` work on it. As `items` outlives a test, each search
 * test sets the lists it needs first.
 */
import { expect, it } from 'vitest'
import { stock } from '../../service/products/catalogue.ts'
import { Shop } from '../../service/shop.ts'
import { arrange } from './catalogue.ts'
import { findCode, findItems, type Item, items, namesOne, renameItem } from './items.ts'
import { Shelf } from './shelf.ts'

/**
 * The line break would split a product's line of search words, and the quotes, brackets and
 * backslash would upset the count of depth in `placesIn`, if either took them as they come.
 */
const records = stock(new Shop(), '11').map((item, at) => ({ ...item, sub_name: `${item.sub_name}\n"]},{\\"${at}"` }))
const shelfOf = (product_list: typeof records) =>
  new Shelf(arrange({ vela_shop: [], product_list, total_vela_product: product_list.length }).main)

it('holds every product as it was packed, in its order, whatever was read before', () => {
  const shelf = shelfOf(records)
  // Read before its neighbours: parsing replaces the index held under its id, and must not move it
  // in the order.
  const middle = records[30]!
  expect(shelf.get(middle.id)).toEqual(middle)
  // The same object, not an equal one: a record is parsed once, then kept.
  expect(shelf.get(middle.id)).toBe(shelf.get(middle.id))
  expect([...shelf.values()]).toEqual(records)
  expect(new Map(shelf)).toEqual(new Map(records.map((item) => [item.id, item])))
  // Entries that are no products drop out, and the others must still be read from their own bytes.
  expect([...shelfOf([null!, middle, [] as never, records[0]!]).values()]).toEqual([middle, records[0]])
  // Splitting an empty text gives one empty line, which must not count as a product.
  expect([shelfOf([]).size, shelf.has('none'), shelf.get('none')]).toEqual([0, false, undefined])
})

// What is typed or scanned, what is found, and whether that is sold.
it.each([
  ['西湖龍井 100g', ['西湖龍井 100g'], true],
  ['大紅袍6小包', ['大紅袍 6 小包'], true],
  ['龍井　５０ｇ', ['西湖龍井 50g', '明前龍井 50g'], false],
  ['龍井50g', ['西湖龍井 50g', '明前龍井 50g'], false],
  ['紅茶 100g', ['阿薩姆紅茶 罐裝 100g', '"早安" 紅茶 100g'], false],
  ['花生 ', ['花生糖 250g', '茶香花生 150g'], false],
  // Only one product has both words.
  ['10 pieces', ['普洱小沱茶 10 粒'], true],
  // There is no such size or code: the two words are found only apart from each other.
  ['大紅袍 12', ['大紅袍 6 小包'], false],
  ['T104 5', ['大吉嶺春摘 50g'], false],
  // The shop's codes are T104-1 and 4890000104015: the hyphen doesn't fit.
  ['T10-41', [], false],
  ['0104-0', [], false],
  ['tin assam', ['阿薩姆紅茶 罐裝 100g'], false],
  ['4890000 101 014', ['阿薩姆紅茶 罐裝 100g'], true],
  ['4890-0001-01014', ['阿薩姆紅茶 罐裝 100g'], true],
  ['assam nothing', [], false],
])('finds “%s”, and sells only what that names', (text, names, isSold) => {
  // Not made from `records`: the signs added to their names would spoil the comparison with whole
  // names.
  items.main = shelfOf(stock(new Shop(), '11'))
  const found = findCode('main', text)
  const nameOf = ({ item_name, sub_name }: Item) => `${item_name} ${sub_name}`
  expect(found.map((id) => nameOf(items.main.get(id)!))).toEqual(names)
  expect(namesOne(text, found)).toBe(isSold)
})

it.each([
  ['A1', [0]],
  ['a 2', [1, 2]],
  ['A', [0, 1, 2, 3]],
])('finds the products whose whole code “%s” is, or else those that have it as a part', (code, found) => {
  // "A1" is also a part of "A12", but a whole code wins, so only product 0 is found. No code is
  // just "A", so that finds all four.
  const codes = ['A1', 'A2', 'A2', 'A12']
  items.main = shelfOf(records.slice(0, 4).map((record, at) => ({ ...record, sub_barcode: codes[at]! })))
  expect(findCode('main', code)).toEqual(found.map((at) => records[at]!.id))
})

it('gives each product its own name and price, though the service wrote them in another order', () => {
  const [first, second] = records.map((record) => JSON.stringify(record))
  // `JSON.parse` puts keys like "0" and "1" in ascending order, but the bytes hold "1" first.
  // Places taken in the order of the bytes would swap the two products.
  const text = `{"total_vela_product":2,"product_list":{"1":${second},"0":${first}}}`
  const shelf = new Shelf(arrange(JSON.parse(text), new TextEncoder().encode(text)).main)
  expect([...shelf]).toEqual(records.slice(0, 2).map((item) => [item.id, item]))
})

it('finds a product by its words, and by another barcode once it has one', () => {
  const [{ id, sub_barcode }] = records as [(typeof records)[0]]
  items.main = shelfOf(records)
  // The service may write an id as a number.
  items.points = new Map([[id, { ...records[0]!, item_category: 7 as never }]])
  expect(findItems('main', sub_barcode)).toEqual([id])
  expect(findItems('main', ` ${sub_barcode.slice(0, 7)} ${sub_barcode.slice(7)}`)).toEqual([id])
  // The main list is a `Shelf` and the points list a plain `Map`: the new barcode has to replace
  // the old one in both.
  renameItem(id, 'NEW1')
  for (const list of ['main', 'points'] as const) {
    expect([findItems(list, sub_barcode), findItems(list, 'new1')]).toEqual([[], [id]])
  }
})
