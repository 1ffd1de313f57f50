import { index_v10 } from '../../index_v10.ts'
import { settings } from '../../installation.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'

const clear = index_v10.operations.cleancart

/** Before the fifth generation staff couldn't choose whether the stock on the tiles follows a sale: it always did. */
export function clearAndDownload(type?: 0 | 1): void {
  clear(type)
  pos.download_product()
}

/** Fetches the catalogue after each sale, except for merchants for whom it is too long. */
export const cleancart = (type?: 0 | 1): void =>
  (settings.longCatalogueStores.includes(store.get('store_id')) ? clear : clearAndDownload)(type)
