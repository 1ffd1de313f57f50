/*
 * Leaves two pieces of one product on the shelf and puts three in the cart, with the `note_stock`
 * of `classic` in place, to see when the shortage toast appears.
 */
import { beforeEach, expect, it } from 'vitest'
import { changeStock } from '../../../service/products/catalogue.ts'
import { deliverAll, openShop } from '../../cart/cart-fixture.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { classic } from './index.ts'

/**
 * Looks at the first toast on the page alone, and for the Chinese words.
 */
const isWarned = () => !!document.querySelector('.toast')?.textContent?.includes('此商品庫存是不足')

beforeEach(() => {
  changeStock(openShop(), '12021', { item_qty: '2' })
  Object.assign(pos, { note_stock: classic.operations.note_stock })
  store.set('pos_sync_stock', 1)
})

it('warns of the first piece that the shelf lacks, though they are added one by one', async () => {
  const warned = []
  for (let piece = 0; piece < 3; piece++) {
    pos.addtocart('12021')
    await deliverAll()
    warned.push(isWarned())
  }
  // With 2 in stock, pieces one and two are covered, and the third is the first to be short.
  expect(warned).toEqual([false, false, true])
})

it('warns as well when the pieces are typed', async () => {
  pos.addtocart('12021')
  await deliverAll()
  expect(isWarned()).toBe(false)
  // Typing 3 jumps from one piece to three, so the warning can't depend on passing through two.
  pos.set_quantity('12021', 3)
  await deliverAll()
  expect(isWarned()).toBe(true)
})
