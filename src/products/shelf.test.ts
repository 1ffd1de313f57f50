import { expect, it } from 'vitest'
import { stock } from '../../service/products/catalogue.ts'
import { Shop } from '../../service/shop.ts'
import { arrange } from './catalogue.ts'
import { findItems, items, renameItem } from './items.ts'
import { Shelf } from './shelf.ts'

const records = stock(new Shop(), '11').map((item, at) => ({ ...item, sub_name: `${item.sub_name}\n"]},{\\"${at}"` }))
const shelfOf = (product_list: typeof records) =>
  new Shelf(arrange({ vela_shop: [], product_list, total_vela_product: product_list.length }).main)

it('holds every product as it was packed, in its order, whatever was read before', () => {
  const shelf = shelfOf(records)
  const middle = records[30]!
  expect(shelf.get(middle.id)).toEqual(middle)
  expect(shelf.get(middle.id)).toBe(shelf.get(middle.id))
  expect([...shelf.values()]).toEqual(records)
  expect(new Map(shelf)).toEqual(new Map(records.map((item) => [item.id, item])))
  expect([shelfOf([]).size, shelf.has('none'), shelf.get('none')]).toEqual([0, false, undefined])
})

it.each([
  ['西湖龍井 100g', ['西湖龍井 100g']],
  ['tin assam ', ['阿薩姆紅茶 罐裝 100g']],
  ['4890000 101 014', ['阿薩姆紅茶 罐裝 100g']],
  // Many have each of these words.
  ['10 pieces', ['普洱小沱茶 10 粒']],
  ['assam nothing', []],
])('finds “%s” by name and size, in any order', (text, names) => {
  items.main = shelfOf(stock(new Shop(), '11'))
  const found = findItems('main', text).map((id) => items.main.get(id)!)
  expect(found.map(({ item_name, sub_name }) => `${item_name} ${sub_name}`)).toEqual(names)
})

it('gives each product its own name and price, though the service wrote them in another order', () => {
  const [first, second] = records.map((record) => JSON.stringify(record))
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
  renameItem(id, 'NEW1')
  for (const list of ['main', 'points'] as const) {
    expect([findItems(list, sub_barcode), findItems(list, 'new1')]).toEqual([[], [id]])
  }
})
