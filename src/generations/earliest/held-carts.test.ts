/*
 * Takes carts in the older tills' form from the store, opens them with `heldCarts`, and parks them
 * again with `parked` or `olderCart`. `holdOlderCarts` has to run before a cart is opened, because
 * it replaces the shared `holding.read` and `holding.write`. The catalogue in `items.main` decides
 * which product a line belongs to and which number its style gets, so each test sets it first.
 */
import { expect, it } from 'vitest'
import { heldCarts, parked } from '../../cart/held-cart.ts'
import { store } from '../../lib/store/store.ts'
import { items } from '../../products/items.ts'
import type { StockRecord } from '../../sale/types.ts'
import { holdOlderCarts } from './held-carts.ts'
import { olderCart } from './lines.ts'

/**
 * Builds a line as an older till parks it. The subtotals follow from the quantity, and `more`
 * comes last so that it can replace any field.
 */
const line = (item_code: string, item_name: string, item_qty: number, item_price: number, more = {}) => ({
  itemtype: '0',
  item_code,
  item_no: '489',
  item_name,
  item_o_price: 130,
  item_price,
  item_ptu: 0,
  item_qty,
  item_img: 'photo.jpg',
  item_inStock: 5,
  item_subtotal: item_price * item_qty,
  item_subototal: 130 * item_qty,
  super_price: '0',
  item_pt: 13,
  ...more,
})

/**
 * Its name and its price of 9 differ from those in the parked lines, which shows what is taken
 * from the catalogue and what is kept from the cart.
 */
const product = (id: string, item_id: string, sub_sku: string, sub_name = '') =>
  ({ id, item_id, sub_sku, sub_name, item_name: 'Today', sub_barcode: '489', now_price: 9 }) as StockRecord

it('opens and parks carts as the older tills of the same staff do', () => {
  const sold = [product('101(L)', '101', 'T1', 'L'), product('101(M)', '101', 'T1', 'M'), product('104', '104', 'T4')]
  items.main = new Map(sold.map((record) => [record.id, record]))
  holdOlderCarts()

  // The presence of `item_price_nochg` is what marks a price as typed: the line opens with
  // `price_change` 1 and keeps its 100.
  const typed = { item_price_nochg: 130, item_subtotal_nochg: 130 }
  const goods = {
    // M was the first style when the cart was parked.
    i101s0: line('T1-M', 'Shirt-M', 2, 120),
    i104: line('T4', 'Cup', 1, 100, typed),
    i105: line('T5', 'Gone', 3, 0, { item_ptu: 60 }),
  }
  const entry = { cartlist: goods, save_date: '2021年5月7日9時5分3秒', searchmeminfo: '' }
  store.set('savecartlist', [entry as never])
  const [held] = heldCarts()
  // 2 + 1 + 3 pieces, including those of the product that is no longer in the catalogue.
  expect(held!.total_product).toBe(6)
  // `i101s0` would now be L, but its code T1-M finds 101(M). Nothing matches `i105`, so it keeps
  // its own name as its id. Older lines hold the points for all pieces, so 60 for 3 pieces opens
  // as 20 each.
  expect(held!.cartlist).toMatchObject({
    'A-101(M)': { stock_id: '101(M)', item_id: '101', item_qty: 2, item_price: 120, item_subtotal: 240 },
    'A-104': { stock_id: '104', item_price: 100, nowprice: 100, price_change: 1 },
    'A-i105': { item_name: 'Gone', item_ptu: 20, item_ptu_total: 60 },
  })

  // When parked again, M gets `i101s1`, its present place after L, and products in the catalogue
  // take their present names. `i105` goes back as it came.
  const again = {
    ...goods,
    i101s1: { ...goods.i101s0, item_name: 'Today-M' },
    i104: { ...goods.i104, item_name: 'Today' },
  }
  const { i101s0: _, ...wanted } = again
  expect(parked(held!.cartlist, new Date(), '').cartlist).toEqual(wanted)
  expect(olderCart(held!.cartlist)).toEqual(wanted)
})

it('sells and parks goods that have left the catalogue beside those that have got their number', () => {
  const sold = [product('101(L)', '101', 'T1', 'L'), product('101(S)', '101', 'T1', 'S')]
  items.main = new Map(sold.map((record) => [record.id, record]))
  holdOlderCarts()
  // M was the first style when the cart was parked, and XL was there until now.
  const cartlist = { i101s0: line('T1-M', 'Shirt-M', 1, 120) }
  store.set('savecartlist', [{ cartlist, save_date: '', searchmeminfo: '' } as never])
  // M is not in the catalogue, so its whole code T1-M becomes its `sub_sku`, with an empty
  // `sub_name`.
  const [m] = Object.values(heldCarts()[0]!.cartlist)
  const [l, xl] = ['L', 'XL'].map((sub_name) => ({ ...m!, stock_id: `101(${sub_name})`, sub_sku: 'T1', sub_name }))
  const codes = Object.entries(olderCart({ m: m!, l: l!, xl: xl! })).map(([name, { item_code }]) => [name, item_code])
  // L is first in the catalogue and S second, so they own 0 and 1, even though S is not in this
  // cart. M can't keep the 0 that it was parked under, or it would collide with L; it moves to 2,
  // and XL to 3.
  expect(codes).toEqual([
    ['i101s2', 'T1-M'],
    ['i101s0', 'T1-L'],
    ['i101s3', 'T1-XL'],
  ])
})

it.each(['T4-', 'T4'])(
  'finds a style without a name that a till has parked as %s, and parks it as T4-',
  (item_code) => {
    // The empty brackets make this a product with one nameless style, so its line is named
    // `i104s0`. A product without styles, such as 104 in the first test, is named `i104`.
    items.main = new Map([['104()', product('104()', '104', 'T4')]])
    holdOlderCarts()
    const cartlist = { i104s0: line(item_code, 'Cup', 1, 100) }
    store.set('savecartlist', [{ cartlist, save_date: '', searchmeminfo: '' } as never])
    const [held] = heldCarts()
    expect(held!.cartlist).toMatchObject({ 'A-104()': { stock_id: '104()', sub_sku: 'T4' } })
    // Whichever spelling was read, one form is written, so parking a cart again also brings its
    // codes into line.
    expect(olderCart(held!.cartlist)).toMatchObject({ i104s0: { item_code: 'T4-' } })
  },
)
