// @vitest-environment node
import { expect, it } from 'vitest'
import { listed } from '../../src/lib/lists.ts'
import type { Fields } from '../form.ts'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'
import { keptCart } from './cart.ts'

it('splits all that was paid among the orders of a cart, whose total is in tenths', () => {
  const shop = new Shop()
  shop.kept.signedIn['cashier@shop.test'] = { getToken: 'T', myToken: 'M' }
  const ask = (todo: string, fields: Fields) => answer(shop, { todo, txtToken: 'T', ...fields }, keptCart)
  for (const [item_code, qty, newprice] of [
    ['T104', '3', '12.45'],
    ['T131', '1', '12.47'],
  ] as const) {
    ask('add_to_cartpos', { item_code, qty, setshop: '', memid: '' })
    // Has to follow the add, because a price for a code that the cart doesn't hold is refused.
    ask('chgcartitemprice', { item_code, newprice, setshop: '' })
  }
  const { session_cart } = ask('check_cart', { pay_array: { 現金支付: '49.8' }, discount: '0' })
  // 3 × 12.45 is 37.35, which rounds to 37.4. Both orders make 49.82, rounded to 49.8, so the
  // second gets the remaining 12.4, although its own 12.47 would round to 12.5.
  expect(listed(session_cart)).toMatchObject([{ payarray: { 現金支付: '37.4' } }, { payarray: { 現金支付: '12.4' } }])
})
