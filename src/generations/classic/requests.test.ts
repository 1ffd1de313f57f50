/*
 * Makes the same cash sale with the request form of each older generation and has that
 * generation's own commands judge the order. The shop, the catalogue, the page's operations and
 * the request form are all set before the first product is added, since the sale works through
 * them. What is posted at the end comes from `order_requests`, as at a real checkout.
 */
import { expect, it } from 'vitest'
import { index, index2, index5 } from '../../../service/older/index4.ts'
import { index6 } from '../../../service/older/index6.ts'
import { index7, index9 } from '../../../service/older/index9.ts'
import { stock } from '../../../service/products/catalogue.ts'
import { payWith } from '../../checkout/checkout.ts'
import { orderFields } from '../../checkout/order.ts'
import { index_v10 } from '../../index_v10.ts'
import { makeid } from '../../lib/makeid.ts'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { signInToShop, silent } from '../../page-fixture.ts'
import { pos } from '../../pos.ts'
import { items } from '../../products/items.ts'
import { currentCart } from '../../sale/cart.ts'
import { saleWork } from '../../sale/sale-work.ts'
import { requests } from '../fourth/index.ts'
import { withWebPrice } from '../index_v9/prices.ts'
import { ofNinth, ofSeventh, ofSixth, shortLines } from './lines.ts'
import { order_requests } from './order.ts'
import { requestWithout, unread, unreadBeforeSeventh, unreadByNinth, written } from './requests.ts'

// Each row pairs a request form with the commands that it is meant for. For the fifth and fourth,
// the later spread wins: `index5` or `index2` replaces the commands of `index` that have the same
// name.
it.each([
  ['ninth', requestWithout(unreadByNinth, { ...written, ...shortLines(ofNinth, withWebPrice) }), index9],
  ['seventh', requestWithout(unread, { ...written, ...shortLines(ofSeventh) }), index7],
  ['sixth', requestWithout(unreadBeforeSeventh, { ...written, ...shortLines(ofSixth) }), index6],
  ['fifth', requests(), { ...index, ...index5 }],
  ['fourth', requests(), { ...index, ...index2 }],
])('the %s generation’s service accepts an order', async (_, request, commands) => {
  const { shop } = signInToShop(undefined, commands)
  store.set('warehouse_id', '11')
  items.main = new Map(stock(shop, '11').map((record) => [record.id, record]))
  Object.assign(pos, index_v10.operations, silent('mirror_cart', 'star_display'))
  service.request = request
  pos.addtocart('11011')
  // Adding a product goes on after `addtocart` returns. The amounts must wait for it, and the
  // payment for the amounts.
  await saleWork.done()
  pos.updateAmount()
  payWith('現金支付', '68')
  const { todo, fields } = order_requests(orderFields(makeid(6)), currentCart())[0]!
  // A refusal would come with a `reason`, so its absence means that the order was accepted.
  expect((await service.post(todo, fields)).reason).toBeUndefined()
})
