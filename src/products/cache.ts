import { dialog } from '../lib/page/dialog.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { database } from '../lib/store/database.ts'
import { store } from '../lib/store/store.ts'
import type { Platform } from '../shell/platform.ts'
import { items } from './items.ts'

/** The platforms on which the products are kept for the next start. */
export const keeping: { on: Platform[] } = { on: ['iOS'] }

/** Keeps the products on the device, so that staff can search them at the next start before the service answers. */
export async function add_db(name: string, data: string): Promise<void> {
  try {
    const replaced = await database.set(name, data)
    // Set only now: before, the database may hold another merchant's products.
    store.set('loadready_search_product', '1')
    if (replaced) toast.success(t('已成功同步商品庫', 'Product successfully synchronized'), 1000)
    else toast.success(t('商品庫已成功下載', 'The product library has been successfully downloaded'), 1000)
  } catch (error) {
    console.error('The catalogue could not be kept', error)
    dialog.alert(t('商品庫未能保存在此裝置。', 'The catalogue could not be kept on this device.'))
  }
}

/** Brings back the products of the last download, unless the new ones are here already. */
export async function get_db(name: string): Promise<void> {
  const kept = await database.get(name)
  if (!kept || items.main.size) return
  items.main = new Map(JSON.parse(String(kept)))
}
