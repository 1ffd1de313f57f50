import 'fake-indexeddb/auto'
import { expect, it, vi } from 'vitest'
import { store } from '../lib/store.ts'
import { offlineCatalogueRows } from '../offline/catalogue.ts'
import * as offline from '../offline/index.ts'
import { lost, showFragments, signInToShop, silent } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { onOffline, onOnline, watch_network } from '../shell/network.ts'
import * as products from './index.ts'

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
  expect(sent).toHaveLength(2)
})
