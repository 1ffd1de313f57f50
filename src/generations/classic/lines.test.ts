/*
 * Checks how cart lines are rewritten for older services and for tills that share parked carts.
 * Lines go out through `shortLines` or are parked through the hooks on `holding`, and come back
 * through `readPoints` or `heldCarts`. The same sale of three pieces serves both ways, so that
 * points converted for a whole line must return to points for one piece.
 */
import { beforeEach, expect, it } from 'vitest'
import { heldCarts, parked } from '../../cart/held-cart.ts'
import { store } from '../../lib/store/store.ts'
import type { OrderLine } from '../../orders/order.ts'
import { items } from '../../products/items.ts'
import { returnLine } from '../../returns/return-line.ts'
import { giving } from '../../sale/points.ts'
import type { Cart, HeldCart, StockRecord } from '../../sale/types.ts'
import {
  asListed,
  dateOlderCarts,
  holdOlderLines,
  ofFifth,
  ofSeventh,
  ofSixth,
  readPoints,
  shortLines,
} from './lines.ts'

const sold = { 'A-9': { item_qty: 3, item_ptu: 20, item_ptu_total: 60, item_pt: 4.5, item_pt_total: 4.5 } }

// The hooks set here live on the shared `holding` object, and `parked` depends on them: one writes
// points for whole lines, the other writes the older date format.
beforeEach(() => {
  giving.exact = true
  holdOlderLines()
  dateOlderCarts()
})

it('gives the points back that the returned pieces took', () => {
  const sent = (cart: object) =>
    shortLines(ofFifth).checkout_pos_v4!({ cart_list: cart }).cart_list as Record<string, OrderLine>
  const order_product = sent(sold)
  expect(order_product['A-9']).toMatchObject({ item_ptu: 60, item_pt: 4.5 })
  // This changes the lines in place: `item_ptu` goes from 60 back to 20, which `returnLine` needs
  // to work out a single piece.
  readPoints({ order_product })
  const row = { key: 'B-9', line: order_product['A-9']!, left: 3, quantity: 1, ticked: true }
  expect(sent({ 'B-9': returnLine(row, '7') })['B-9']).toMatchObject({ item_qty: -1, item_ptu: 20, item_pt: 1.5 })
})

it('shares parked carts with older and newer tills, also those that note the points of a whole line and count no pieces', () => {
  const older = { item_qty: '3', item_ptu: 60, item_pt: 4.5 }
  store.set('savecartlist', [
    { cartlist: { 'A-9': older }, save_date: '2023年12月5日9時3分7秒', searchmeminfo: '' } as unknown as HeldCart,
    parked(sold as unknown as Cart, new Date(2023, 11, 5, 9, 3, 7), ''),
  ])
  // `Date` counts months from 0, so month 11 is written as 12. Nothing is padded with zeros.
  expect(store.get('savecartlist')[1]!.save_date).toBe('2023年12月5日9時3分7秒')
  expect(store.get('savecartlist')[1]!.cartlist['A-9']).toMatchObject({ item_ptu: 60, item_pt: 4.5 })
  // A newer till parks the lines as they are in the cart.
  store.set('savecartlist', [
    ...store.get('savecartlist'),
    { ...store.get('savecartlist')[1]!, cartlist: sold as never },
  ])
  // All three carts must open alike: the first has its quantity as text and no count of pieces,
  // the second was parked by this till, and the third already has 20 points for each piece and
  // must not be divided again.
  const opened = { cartlist: sold, total_product: 3 }
  expect(heldCarts()).toMatchObject([opened, opened, opened])
})

it('tells of a typed price and of options as the services know them, and parks both as they are', () => {
  items.main = new Map([['9', { shop_price0: '68' } as StockRecord]])
  // The typed price of 50 gives way to the list price of 68 in `nowprice`, because `price_change`
  // is set. What is charged, `item_price`, stays 55.
  const sold = { stock_id: '9', item_qty: 1, price_change: 1, nowprice: 50, item_price: 55, super_option_json: '[{}]' }
  const back = { stock_id: '9', item_qty: -1, price_change: 0, item_price: 55 }
  for (const words of [shortLines(ofSixth), shortLines(ofSeventh, asListed)]) {
    const { cart_list } = words.checkout_pos_v4!({ cart_list: { 'A-9': sold, 'B-9': back } })
    expect(cart_list).toMatchObject({ 'A-9': { nowprice: 68, item_price: 55, super_option_json: '' } })
    // A returned line skips the rewriting, and a field that it lacks is left out instead of being
    // sent as undefined.
    expect((cart_list as Cart)['B-9']).not.toHaveProperty('nowprice')
  }
  expect(parked({ 'A-9': sold } as unknown as Cart, new Date(), '').cartlist['A-9']).toMatchObject(sold)
})
