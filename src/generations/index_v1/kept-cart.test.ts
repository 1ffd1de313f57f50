/*
 * Checks both halves of keeping the service's cart in step with the screen. `readKept` turns an
 * answer into lines by code, and `difference` compares such lines with the wanted cart and names a
 * single next change. The cases of `difference` share one kept cart, so each row shows what one
 * deviation from it leads to.
 */
import { expect, it } from 'vitest'
import type { Cart } from '../../sale/types.ts'
import { difference, readKept } from './kept-cart.ts'

const line = (sub_sku: string, sub_name: string, item_qty: number, more = {}) => ({
  stock_id: sub_name ? `7(${sub_name})` : '7',
  sub_sku,
  sub_name,
  item_qty,
  ...more,
})
/**
 * The keys go by position and carry no meaning, because `difference` matches lines by the code it
 * builds from their values.
 */
const cart = (...lines: object[]) => Object.fromEntries(lines.map((one, at) => [`A-${at}`, one])) as Cart

it('reads what a line costs and earns from the markup, and how much there is of it from the cart', () => {
  // The 5 in the heading must not be taken for the quantity, which is 2 in `my_cart`. The price
  // loses its comma and the text after it, giving 1234.5, and `spent` is 0 as no `.aupt` is there.
  const get_cart_html = `<li class="cartitem" id="cartitemT1-a b"><h6>5 cups</h6>
    <span class="discounted-price">$1,234.5 特定</span> <b class="agpt">12</b></li>`
  const told = {
    my_cart: { 'T1-a b': { item_qty: '2' } },
    get_cart_html,
    subtotal: '2469',
    subnsptotal: 0,
    odiscount: 0,
  }
  expect(readKept(told, '')).toEqual({
    lines: { 'T1-a b': { code: 'T1-a b', qty: 2, price: 1234.5, earned: 12, spent: 0 } },
    list: '',
    sums: { subtotal: '2469', subnsptotal: 0, odiscount: 0 },
  })
  // A cart that isn't an object counts as empty, and without markup there are no sums.
  expect(readKept({ my_cart: '0' }, '')).toEqual({ lines: {}, list: '' })
})

const kept = { lines: { 'T1-a': { code: 'T1-a', qty: 2 }, T2: { code: 'T2', qty: 1 } }, list: '' }
const same = [line('T1', 'a', 2), line('T2', '', 1)]

it.each([
  ['nothing where both are the same', cart(...same), undefined],
  ['a quantity', cart(line('T1', 'a', 5), same[1]!), ['add_to_cartpos', { item_code: 'T1-a', qty: 5 }]],
  ['a new product', cart(...same, line('T3', '', 1)), ['add_to_cartpos', { item_code: 'T3', qty: 1 }]],
  [
    'a style without a name',
    cart(...same, line('T3', '', 1, { stock_id: '7()' })),
    ['add_to_cartpos', { item_code: 'T3-', qty: 1 }],
  ],
  ['a line that has left, before all else', cart(line('T1', 'a', 5)), ['remove_to_cartpos', { item_code: 'T2' }]],
  ['an empty cart at once', cart(), ['cleancart_pos', {}]],
  [
    'a typed price',
    cart(same[0]!, line('T2', '', 1, { price_change: 1, item_price: 9 })),
    ['chgcartitemprice', { item_code: 'T2', newprice: 9 }],
  ],
])('asks the service for %s', (_, wanted, change) => {
  // The third item, the cart's line, is cut off, and further fields such as `setshop` may be
  // there.
  expect(difference(kept, wanted, {})?.slice(0, 2)).toEqual(
    change && [change[0], expect.objectContaining(change[1] as object)],
  )
})

it('asks for the prices of another list once', () => {
  expect(difference({ ...kept, list: '1' }, cart(...same), {})).toEqual(['update_cartpos', { setshop: '' }])
})
