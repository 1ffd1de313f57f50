/*
 * Adds products through pos as a tap would, against a new sample shop for each test, and checks
 * the cart, the alerts and the requests. The fixture holds the shop's answers in onTheirWay, so a
 * test decides when they arrive: what is expected before deliverAll happened without an answer.
 * Tests that stub fetch themselves bypass that queue and simply await addtocart.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { changeStock } from '../../service/products/catalogue.ts'
import type { Shop } from '../../service/shop.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { items } from '../products/items.ts'
import { changeSale } from '../sale/sale.ts'
import type { Cart, CartLine, Member } from '../sale/types.ts'
import { deliverAll, onTheirWay, openShop } from './cart-fixture.ts'

const cup = '12021'
const quantities = () =>
  Object.fromEntries(Object.entries(store.get('show_cart_data')).map(([key, { item_qty }]) => [key, item_qty]))
const told = () => vi.mocked(window.alert).mock.calls.flat().join()
let shop: Shop

beforeEach(() => {
  shop = openShop()
})

it.each<[string, () => void, string]>([
  ['refused', () => vi.stubGlobal('fetch', async () => new Response('{"status":400,"message":"已下架"}')), '已下架'],
  ['lost', () => vi.stubGlobal('fetch', () => Promise.reject(new Error('offline'))), '未能連接服務'],
])('an add that is %s says so and leaves the cart and its gifts alone', async (_, fail, message) => {
  // The cart holds a gift line besides a sale, because a failed add must not touch the gifts
  // either.
  const before = { 'A-1': { item_qty: 1 }, d_2: { item_qty: 1, discount_product: 1 } } as unknown as Cart
  store.set('show_cart_data', before)
  fail()
  await pos.addtocart(cup)
  expect(told()).toContain(message)
  expect(store.get('show_cart_data')).toEqual(before)
})

it('sells a product whose stock record comes without a list around it', async () => {
  // add() takes the first element of store_product_stock_list, so a bare record has to be put into
  // a list before it gets there.
  const reply = JSON.stringify({ status: 200, store_product_stock_list: items.main.get(cup) })
  vi.stubGlobal('fetch', async () => new Response(reply))
  await pos.addtocart(cup)
  expect(quantities()).toEqual({ [`A-${cup}`]: 1 })
})

it('never spends more points than the member has, however fast the taps', async () => {
  const item = [...items.main.values()].find(({ pt_use_status }) => pt_use_status === '1')!
  items.points.set(item.id, item)
  // The points cover one and a half redemptions. Neither tap is awaited, so both are under way
  // before the cart has a line, and the second can only be refused by a check made after the
  // answers arrive.
  changeSale({ member: { user_id: '128', now_pt: 1.5 * Number(item.pt_use) } as Member })
  pos.addtocart(item.id, 1, 1, 0, 1)
  pos.addtocart(item.id, 1, 1, 0, 1)
  await deliverAll()
  expect(quantities()).toEqual({ [`pt-${item.id}`]: 1 })
  expect(told()).toContain('會員積分不足')
})

it('sells products of the sale type for members to members only', async () => {
  // With pt_use above 0, the missing member is the only reason left to refuse.
  items.main.set(cup, { ...items.main.get(cup)!, item_type: '100', pt_use: '30' })
  pos.addtocart(cup)
  expect(told()).toContain('只限會員換購')
  expect(onTheirWay).toHaveLength(0)
})

// A plain Number() would turn null into 0 and give the product away, and '1e999' into Infinity.
// The refusal comes before any request, so nothing is awaited.
it.each([null, 'N/A', '', '-68', '1e999'])('sells nothing whose price is %o, and says so', (shop_price0) => {
  items.main.set(cup, { ...items.main.get(cup)!, shop_price0: shop_price0 as string })
  pos.addtocart(cup)
  expect([told(), onTheirWay]).toEqual([expect.stringContaining('價格未能讀取'), []])
})

it('warns of an add-on’s limit and of an empty shelf, and adds all the same', async () => {
  store.set('pos_sync_stock', 1)
  changeStock(shop, cup, { item_qty: '0' })
  items.addons.set(cup, {
    ...items.main.get(cup)!,
    tile_id: cup,
    ap_id: '61',
    addon_product_price: '12',
    max_qty: '2',
  } as never)
  // The limit belongs to the offer, not the product: another line already holds 2 of offer 61, so
  // one more makes 3 against a limit of 2. Both messages are warnings, and the line is added
  // nonetheless.
  store.set('show_cart_data', { 'ap-9': { ap_id: '61', item_qty: 2 } as CartLine })
  pos.addtocart(`ap_${cup}`, 1, 1, 0, 0, 1)
  await deliverAll()
  expect(document.body.textContent).toContain('加購品限購2件(現在3件)!')
  expect(document.body.textContent).toContain('此商品庫存是不足')
  expect(quantities()).toEqual({ 'ap-9': 2, [`ap-${cup}`]: 1 })
  expect([items.main, items.addons].map((list) => list.get(cup)!.item_qty)).toEqual(['0', '0'])
})

it('asks for the parts of a package, together with what the cart holds of them', async () => {
  const request = vi.spyOn(URLSearchParams.prototype, 'append')
  pos.addtocart(cup)
  // The loose cup must be in the cart first, since the package request counts what the cart holds
  // when it is sent: 1 there and 4 in the package make the 5 asked for below.
  await deliverAll()
  pos.add_product('13011', { parts: { '12011': 1, [cup]: 4 } })
  expect(request.mock.calls).toContainEqual([`chk_package_item[${cup}]`, '5'])
  await deliverAll()
  const line = Object.values(store.get('show_cart_data')).find(({ package_val }) => Number(package_val) === 1)!
  expect(Object.keys(line.package_items!)).toEqual(['12011', cup])
  expect(pos.warehouse_cart_qty()).toMatchObject({ [cup]: 5, '12011': 1 })
})
