/*
 * Checks which service address `index_v5` picks for a command, going by the command's name and by
 * which fields its request has.
 */
import { expect, it } from 'vitest'
import { addresses } from './addresses.ts'

/**
 * Only the presence of `vcode` or `updatepayway` counts; with both, the request falls through to
 * the earliest service, `get_data`.
 */
const code = { vcode: '1' }
const many = { updatepayway: 0 }

it.each([
  ['an order', 'checkout_pos_v4', {}, 'index5'],
  ['its details', 'getshoporder', { store_id: '1' }, 'index5'],
  ['those of the older layout', 'getshoporder', {}, 'get_data'],
  ['a new status', 'order_order_status_pos', {}, 'index5'],
  ['the same with a supervisor’s code', 'order_order_status_pos', code, 'index'],
  ['and for several orders', 'order_order_status_pos', { ...code, ...many }, 'get_data'],
  ['a price', 'get_wholesale_price', {}, 'index'],
  ['a sign-in', 'poslogin', {}, 'get_data'],
])('the fifth generation asks three services: %s', (_, todo, own, address) => {
  expect(addresses.index_v5!(todo, own)).toBe(`api/${address}.php`)
})
