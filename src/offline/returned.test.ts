/*
 * Checks that goods returned in a waiting offline exchange count as returned on the original
 * order, until the upload of their box is accepted.
 */
import { expect, it } from 'vitest'
import { store } from '../lib/store/store.ts'
import type { OrderLine } from '../orders/order.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { order } from './offline-fixture.ts'
import * as queue from './queue.ts'
import { withWaitingReturns } from './returned.ts'

it('counts what came back without a network as returned until the service has it', async () => {
  store.set('store_id', '1536')
  Object.assign(pos, silent('show_offline_state'))
  await queue.restore_offline_orders()
  // Only the negative quantity is a return. The piece in box 5 is newly bought and must not count.
  const exchange = {
    ...order('exchange', 0, 5),
    return_order_id: '9017',
    cart_list: { 'B-1': { item_qty: -2, box_id: 0 }, 'A-1': { item_qty: 1, box_id: 5 } },
  } as never
  await queue.append(exchange, { sent: {} })
  const returned = (id: string) => {
    const lines = { 'A-1': { item_qty: 4, return_val: '1' } } as object as Record<string, OrderLine>
    return withWaitingReturns(id, lines)['A-1']!.return_val
  }
  // One piece was returned before and two are waiting, so 1 + 2 = 3. The other order keeps its
  // value untouched.
  expect([returned('9017'), returned('9005')]).toEqual([3, '1'])
  // The returned goods in box 0 have arrived, so they no longer count as waiting, though the
  // refused box 5 keeps the order in the queue.
  await queue.note(exchange, { 0: 'accepted', 5: { refused: 'Closed' } })
  expect([returned('9017'), queue.waitingOrders().length]).toEqual(['1', 1])
})
