/*
 * Runs gift rules from the cart to the gift lines, with the real operations and only the service's
 * `post` faked. A rule that is reached is noted, the service is asked about it, and its answer
 * puts lines into the cart. That happens asynchronously, so the tests wait for the lines.
 * `reached` in the tested module is shared by the tests, and a rule with the same id replaces the
 * earlier one.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { operations } from '../../operations.ts'
import { pos } from '../../pos.ts'
import { currentCart } from '../../sale/cart.ts'
import type { Cart, GiftRule } from '../../sale/types.ts'
import * as gifts from './gifts.ts'

/**
 * Rule "1" gives two pieces of stock "91", which appear in the cart under the key `d_91`.
 */
const rule = (id: string, more: Partial<GiftRule> = {}) =>
  ({
    id,
    set_type: '0',
    buyup: '50',
    item_id_json: '[{"item_id":1}]',
    get_products: `[{"stock_id":"9${id}","qty":"2"}]`,
    ...more,
  }) as GiftRule
/**
 * Here `item_qty` is what the shop has in stock: 5 is enough for the two pieces of a rule, 1 is
 * not.
 */
const gift = (id: string, item_qty = 5) => ({
  status: 300,
  ok: true,
  store_product_stock_list: [{ id: `9${id}`, item_qty, oversale: 0 }],
})
const given = () =>
  Object.entries(currentCart()).flatMap(([key, { item_qty, stock_status }]) =>
    key.startsWith('d_') ? [[key, item_qty, stock_status]] : [],
  )

beforeEach(() => {
  const ask_prices_again = vi.fn()
  // `gifts` comes after `operations`, so that its functions replace those of the same name.
  Object.assign(pos, { ...operations, ...gifts, cart_changed: vi.fn(), ask_prices_again })
  store.set('discount_product_list', {})
  store.set('show_cart_data', {
    'A-1': { item_id: '1', stock_id: '1', item_qty: 1, item_subtotal: 120 },
  } as unknown as Cart)
})

it('gives one set of each rule that the service grants, and marks what is short of stock', async () => {
  const answers = [gift('1'), { status: 400, refused: true }, gift('3', 1)]
  const post = vi.spyOn(service, 'post').mockImplementation(async () => answers.shift() as never)
  const reached = [
    rule('1', { buyup: '0' }),
    rule('2'),
    rule('3'),
    rule('4', { set_type: '3', buyup: '1' }),
    rule('5', { buyup: '121' }),
    rule('6', { buyup: '' }),
  ]
  // The cart's 120 reaches the thresholds 0 and 50 but not 121. Rule 4 would be reached by its
  // threshold of 1, but its kind is above 2.
  expect(reached.map(gifts.update_cart_reply_each_gift_rule)).toEqual([true, true, true, false, false, false])
  await vi.waitFor(() =>
    expect(given()).toEqual([
      ['d_91', 2, 1],
      ['d_93', 2, 0],
    ]),
  )
  // Answers are handed out in the order of the requests, so the refusal belongs to rule 2, and
  // `d_92` is missing above.
  expect(post.mock.calls.map(([, fields]) => fields!.dp_id)).toEqual(['1', '2', '3'])
  // A refusal is an answer too. Only a lost one makes the screen ask again.
  expect(pos.ask_prices_again).not.toHaveBeenCalled()
})

it('asks for the prices once more where an answer is lost, and keeps the gifts of the others', async () => {
  const answers = [{ status: 0, lost: true }, gift('2')]
  vi.spyOn(service, 'post').mockImplementation(async () => answers.shift() as never)
  for (const one of [rule('1'), rule('2')]) gifts.update_cart_reply_each_gift_rule(one)
  await vi.waitFor(() => expect(given()).toEqual([['d_92', 2, 1]]))
  expect(pos.ask_prices_again).toHaveBeenCalledOnce()
})
