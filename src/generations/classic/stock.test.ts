import { expect, it } from 'vitest'
import { changeStock } from '../../../service/products/catalogue.ts'
import { deliverAll, openShop } from '../../cart/cart-fixture.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { classic } from './index.ts'

it('warns of the first piece that the shelf lacks, though they are added one by one', async () => {
  changeStock(openShop(), '12021', { item_qty: '2' })
  Object.assign(pos, { note_stock: classic.operations.note_stock })
  store.set('pos_sync_stock', 1)
  const warned = []
  for (let piece = 0; piece < 3; piece++) {
    pos.addtocart('12021')
    await deliverAll()
    warned.push(!!document.querySelector('.toast')?.textContent?.includes('此商品庫存是不足'))
  }
  expect(warned).toEqual([false, false, true])
})
