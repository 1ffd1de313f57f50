// @vitest-environment node
import { expect, it } from 'vitest'
import type { GiftRule } from '../../src/sale/types.ts'
import type { Fields } from '../form.ts'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'
import { staff } from '../staff/staff.ts'
import { index9 } from './index9.ts'
import { olderCommands } from './older.ts'

/**
 * The tests share this shop, so what one changes the next one sees.
 */
const shop = new Shop()
// The requests below send this `T` as their token.
shop.kept.signedIn[staff[0]!.email] = { getToken: 'T', myToken: 'M' }
const search = shop.kept.members[0]!.tel
/**
 * A table made for these tests: `search` is required, `clang` may be missing and `drawer_id` is
 * unknown.
 */
const known = olderCommands({ nqrc_myid: ['txtToken search clang?', 'info_name lv_name'] }, 'member_search')
const told = { status: 300, info_name: expect.any(String), lv_name: expect.any(String) }

it.each([
  ['with what its screens read', { search }, told],
  ['whether or not a field is there that may be missing', { search, clang: '' }, told],
  ['a field that they never sent with a refusal', { search, drawer_id: '1' }, { status: 999 }],
  ['a missing field with a refusal', {}, { status: 999 }],
  ['a command of later screens with a refusal', { todo: 'get_drawer' }, { status: 999 }],
])('an older address answers %s', (_, fields, wanted) => {
  // Only the wording is left out of the comparison. `toEqual` fails on further fields, so it also
  // shows that the answer was cut to the names in `known`.
  const { message, msg, ...rest } = answer(shop, { todo: 'nqrc_myid', txtToken: 'T', ...fields }, known)
  expect(rest).toEqual(wanted)
})

it('gives the ninth generation the gifts that its rules name, at a branch too', () => {
  const ask = (fields: Fields) => answer(shop, fields, index9)
  const goods = { item_id_qty: { 101: '8' }, stock_id_qty: { 21011: '8' } }
  const cart = { todo: 'update_cart', txtToken: 'T', package_val: '', store_id: '1536', user_id: '', ...goods }
  // The rule is taken from the answer for this cart, so the second request repeats the shop's own
  // values.
  const [rule] = Object.values(ask(cart).store_discount_product_list as GiftRule[])
  const sale = { getToken: 'T', now_domain: '', user_id: '', store_id: '1536' }
  const { id: dp_id, get_products, obj_user, use_times } = rule!
  const given = ask({ todo: 'add_store_discount_product', ...sale, dp_id, get_products, obj_user, use_times } as Fields)
  const [gift] = JSON.parse(get_products)
  // `toMatchObject` compares the length of lists, so exactly one gift must come back, in a plain
  // list and not keyed by rule.
  expect(given).toMatchObject({ status: 300, store_product_stock_list: [{ id: gift.stock_id }] })
})
