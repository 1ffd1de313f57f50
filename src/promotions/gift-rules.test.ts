/*
 * Checks how many times one fixed cart reaches each kind of rule. The sale's real totals are used,
 * and a stub receives the sets. Where 0 sets are expected, no gifts may be asked for.
 */
import { expect, it, vi } from 'vitest'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { get_cart_type_total } from '../sale/cart-sums.ts'
import type { Cart, GiftRule } from '../sale/types.ts'
import { update_cart_reply_each_gift_rule } from './gift-rules.ts'

const listed = '[{"item_id":"9"},{"item_id":"8"}]'

it.each([
  ['money spent on listed products', 0, '100', 2],
  ['money spent in a sale type', 1, '100', 3],
  ['money spent at regular prices', 2, '100', 1],
  ['pieces, gifts left out', 3, '4', 1],
  ['pieces of listed products', 4, '3', 1],
  ['a rule of another kind', 5, '1', 0],
  ['a threshold of nothing', 3, '0', 0],
  ['a threshold that is missed', 4, '4', 0],
  ['a threshold in cents', 0, '83.33', 3],
])('counts %s', (_, set_type, buyup, sets) => {
  // Products 9 and 8 come to 249.99, which holds 100 twice and 83.33 exactly 3 times. They are 3
  // pieces; with the 3 pieces of the gift they would be 6 and wrongly reach the threshold of 4.
  store.set('show_cart_data', {
    'A-1': { item_id: '9', item_qty: 2, item_subtotal: 199.99, itemtype: 0, super_price: 1 },
    'A-2': { item_id: 8, item_qty: 1, item_subtotal: 50, itemtype: 0, super_price: 1 },
    'A-3': { item_id: '7', item_qty: 1, item_subtotal: 100, itemtype: '0', super_price: '0' },
    d_4: { item_id: '9', item_qty: 3, item_subtotal: 0, discount_product: 1 },
  } as unknown as Cart)
  Object.assign(pos, { get_cart_type_total, add_store_discount_product: vi.fn() })
  const rule = { id: '1', set_type, buyup, item_type: '0', item_id_json: listed } as GiftRule
  expect(update_cart_reply_each_gift_rule(rule)).toBe(sets > 0)
  if (sets) expect(pos.add_store_discount_product).toHaveBeenCalledWith(rule, sets)
  else expect(pos.add_store_discount_product).not.toHaveBeenCalled()
})
