/*
 * Checks the unit counts and the shortage marks on one cart that mixes sold lines, a returned line
 * and a package. The counts are read first, then `check_stock_id` changes the cart in the store.
 */
import { expect, it, vi } from 'vitest'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import type { Cart } from '../sale/types.ts'
import { check_stock_id, warehouse_cart_qty, wholesale_item_qty } from './stock.ts'

const line = (stock_id: string, item_qty: number, parts: [string, number][] = []) => ({
  stock_id,
  item_id: `i${stock_id}`,
  item_qty,
  package_val: parts.length ? 1 : 0,
  // In a package from a past order, only the key tells the id of a part.
  package_items: Object.fromEntries(parts.map(([id, units]) => [id, { item_qty: units }])),
})

it('counts lines and the parts of packages against the same stock, and marks what is short', () => {
  store.set('show_cart_data', {
    'A-1': line('1', 3),
    'B-1': line('1', -1),
    'A-2_1': line('2', 2, [['1', 3]]),
    'A-3': line('3', 5),
    'A-4': line('4', 1),
  } as unknown as Cart)
  // Marking changes the cart, which calls this; the mock keeps the page out of the test.
  pos.cart_changed = vi.fn()
  // Stock 1 has 3 - 1 + 2 × 3 = 8 units, but its product only 3 - 1 = 2, as package parts count
  // for stock alone.
  expect(warehouse_cart_qty()).toEqual({ 1: 8, 2: 2, 3: 5, 4: 1 })
  expect(wholesale_item_qty()).toEqual({ i1: 2, i2: 2, i3: 5, i4: 1 })

  check_stock_id([
    { id: '1', item_qty: '8', oversale: '0' },
    { id: '2', item_qty: '2', oversale: '0' },
    { id: '3', item_qty: '0', oversale: '1' },
  ])
  const cart = currentCart()
  // Here the returned piece doesn't count: 3 + 6 = 9 is more than 8. Stock 3 may be oversold, and
  // stock 4 isn't in the list.
  expect(Object.values(cart).map(({ stock_status }) => stock_status)).toEqual([0, 0, 1, 1, undefined])
  expect(cart['A-2_1']!.package_items!['1']!.stock_status).toBe(0)
  expect(pos.cart_changed).toHaveBeenCalledOnce()
})
