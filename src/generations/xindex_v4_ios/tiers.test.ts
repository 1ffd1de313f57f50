/*
 * Checks that a product's quantity prices are kept under the `item_id` of the request and priced
 * into the cart without asking again.
 */
import { expect, it } from 'vitest'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import type { Cart } from '../../sale/types.ts'
import { answer_on_device, noteTiers } from './tiers.ts'

it('prices a product by the answer about it, even if that doesn’t name the product', async () => {
  const tier = { min_qty: 5, dc_type: '0', dc_val: '60' }
  noteTiers({ status: '200', wholesale_price_list: [tier] as never }, { item_id: 7 })
  // This refusal brings no list. If it were kept, it would replace the tier above with an empty
  // list.
  noteTiers({ status: 400 }, { item_id: 7 })
  store.set('show_cart_data', { 'A-71': { item_id: '7', stock_id: '71', item_qty: 5 } } as unknown as Cart)
  answer_on_device()
  expect(await service.post('update_cart')).toMatchObject({
    shop_item_wholesale_price_list: [{ ...tier, item_id: '7' }],
  })
})
