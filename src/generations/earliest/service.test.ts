/*
 * Runs the cart against the older service, with the requests and the on-device answers of the
 * earliest generations in place. A change in the cart leads to `update_cart`, which is answered on
 * the device by asking for the price of one product at a time. The wrapped `service.request` notes
 * those questions, so the tests can tell which were asked and which were spared.
 */
import { beforeEach, expect, it } from 'vitest'
import { getData } from '../../../service/older/get-data.ts'
import { styledProducts } from '../../../service/older/styles.ts'
import { deliverAll, openShop } from '../../cart/cart-fixture.ts'
import { service } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'
import { items } from '../../products/items.ts'
import { currentCart } from '../../sale/cart.ts'
import { atFirst } from './at-first.ts'
import { type Product, stockRecords } from './products.ts'
import { answer_on_device, requests, unread } from './service.ts'

const asked: string[] = []

beforeEach(() => {
  const products = styledProducts(openShop(getData)) as unknown as Product[]
  items.main = new Map(products.flatMap(stockRecords).map((record) => [record.id, record]))
  service.request = (todo, own) => {
    const fields = requests(unread)(todo, own)
    if (todo === 'get_wholesale_price') asked.push(`${fields.qty} × ${fields.item_id}`)
    return fields
  }
  answer_on_device()
})

it('asks what a product costs when the cart has more or less of it, and not again with each other product', async () => {
  const scan = async (id: string) => {
    pos.addtocart(id)
    await deliverAll()
    // `splice` empties the list, so each scan returns only the questions that it caused itself.
    return asked.splice(0)
  }
  const [tin, bags] = ['101(罐裝 100g)', '101(茶包 20 入)']
  expect(await scan(tin)).toEqual(['1 × 101'])
  expect(await scan('201')).toEqual(['1 × 201'])
  for (const id of [tin, tin, tin]) await scan(id)
  // Both styles count for one product: four tins and one pack of bags make 5 pieces of 101.
  // Product 201 still has 1 piece, so its known price is used again.
  expect(await scan(bags)).toEqual(['5 × 101'])
  expect(Object.values(currentCart()).map(({ item_price }) => item_price)).toEqual([61.2, 220, 61.2])
  // By the next sale the prices may have changed.
  pos.cleancart()
  // One piece of 201 has been priced before, but the key of a known price also holds `thisSale()`,
  // so it is asked about anew.
  expect(await scan('201')).toEqual(['1 × 201'])
})

it('says nothing when there is more or less of a product that has left the catalogue', async () => {
  pos.addtocart('201')
  await deliverAll()
  // From here on `get_wholesale_price` can find the product only by its line in the cart. The
  // price of 220 stays, and 3 pieces make 660.
  items.main.delete('201')
  pos.set_quantity('201', 3)
  await deliverAll()
  expect(Object.values(currentCart())).toMatchObject([{ item_qty: 3, item_subtotal: 660 }])
  expect(window.alert).not.toHaveBeenCalled()
})

it.each([
  ['66000128', '66000128 (a@b.test)'],
  [null, 'a@b.test'],
])('names a member by the phone %s and the name that they sign in with', (info_tel, username) => {
  expect(atFirst.service.read({ info_tel, username: 'a@b.test' }, 'nqrc_myid')).toMatchObject({ username })
})
