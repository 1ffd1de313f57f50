/*
 * Checks that the dialog lists the products even if the service sends them as an object with a gap
 * in its keys: here entries 0 and 2, without 1. One order is put on the board and ticked first,
 * since checkContents stops if none is.
 */
import { expect, it, vi } from 'vitest'
import { type Reply, service } from '../lib/service/service.ts'
import { showFragments } from '../page-fixture.ts'
import { board } from './board.ts'
import { checkContents } from './contents.ts'
import type { LockerOrder } from './order.ts'

it('shows what is in the orders, also where the service has taken an entry out of its list', async () => {
  showFragments('lockers/lockers')
  Object.assign(board, { orders: [{ order_id: '7', store_id: '1' } as LockerOrder], ticked: new Set(['7']) })
  const result = { 0: { item_name: '杏仁餅', item_qty: 2 }, 2: { item_name: '茶杯', item_qty: 1 } }
  const reply = { status: 200, ok: true, result, return_ship: null, store_id: '1', credit: '50', dfee: '0' }
  vi.spyOn(service, 'post').mockResolvedValue(reply as Reply)
  await checkContents()
  expect(document.querySelector('#getB_itemlist')!.textContent).toMatch(/杏仁餅.*2.*茶杯.*1/)
})
