import { named, type Words } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import type { Shop } from '../stored.ts'

export const namesOf = ({ shop_name, shop_name_en }: Shop): Words => named(shop_name, shop_name_en)

/** The names of a shop from the login's list; without an id, those of the shop that sells here. */
export function shopNames(id = store.get('shop_id')): Words | undefined {
  const shop = store.get('vela_shop').find(({ shop_id }) => String(shop_id) === id)
  return shop && namesOf(shop)
}

/** The names of the shop that a warehouse serves. If it serves several, that is the one that sells here. */
export function shopServedBy(warehouse_id: string): Words | undefined {
  const served = store.get('vela_shop').filter((shop) => String(shop.warehouse_id) === warehouse_id)
  const shop = served.find(({ shop_id }) => String(shop_id) === store.get('shop_id')) ?? served[0]
  return shop && namesOf(shop)
}
