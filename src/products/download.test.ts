/*
 * Checks when `download_product` sends a request, when it joins one under way, and how the copy on
 * the device stands in. The functions are put on `pos`, because the code calls them through it,
 * and some are silenced there. The tests share the state of the modules, so each sets up the
 * catalogue that it needs.
 */
import 'fake-indexeddb/auto'
import { expect, it, vi } from 'vitest'
import { database } from '../lib/store/database.ts'
import { store } from '../lib/store/store.ts'
import { offlineCatalogueRows } from '../offline/catalogue.ts'
import * as offline from '../offline/index.ts'
import { lost, showFragments, signInToShop, silent } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { onOffline, onOnline, watch_network } from '../shell/network.ts'
import * as products from './index.ts'
import { emptyCatalogue, items } from './items.ts'

it('keeps the catalogue that staff ask for once the network is back, and asks for no second one', async () => {
  const { fates, sent } = signInToShop()
  showFragments('products/products')
  Object.assign(pos, products, offline, silent('download_product_reply', 'keep_catalogue', 'sell_early_scans'))
  Object.assign(pos, { onOffline, onOnline })
  listen(offlineCatalogueRows)
  watch_network()
  store.set('warehouse_id', '11')
  store.set('myToken', 'M')
  fates.push(lost)
  await pos.download_product()
  expect(pos.download_product_reply).not.toHaveBeenCalled()
  await pos.download_product()
  await vi.waitFor(() => expect(pos.download_product_reply).toHaveBeenCalledOnce())
  // One is the lost request, the other the repeated one. When the network returns, the waiting
  // callback finds a request under way and sends none.
  expect(sent).toHaveLength(2)
})

it('does not cover the page to renew the stock after an order, and asks once more for all that end meanwhile', async () => {
  const { sent } = signInToShop()
  Object.assign(pos, products, silent('download_product_reply', 'keep_catalogue'))
  store.set('warehouse_id', '11')
  await pos.download_product()
  // The silenced reply handler would have set this. Without it, the page would be covered and each
  // call would send its own request.
  items.isLoaded = true
  const [first] = [1, 2, 3].map(() => pos.download_product())
  expect(document.querySelector('.preloader-overlay')).toBeNull()
  await first
  // The first download, the first of the three calls, and one more for the other two, which only
  // set `outdated`.
  expect(sent).toHaveLength(3)
})

it('sells from the copy on the device while the service does not answer, though an iPad shows its last tiles', async () => {
  signInToShop()
  Object.assign(pos, products, offline, silent('download_product_reply'))
  store.set('warehouse_id', '11')
  // `get_db` leaves a filled list alone, so the list must be empty for the kept tile to get in.
  emptyCatalogue()
  await database.set('tiles', '[["1",{"id":"1"}]]')
  await database.set('catalogue 1536 11', '{"status":200}')
  await pos.get_db('tiles')
  await pos.use_kept_catalogue(() => {})
  expect(pos.download_product_reply).toHaveBeenCalledWith({ status: 200 })
})
