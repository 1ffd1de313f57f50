import { index_v10 } from '../../index_v10.ts'
import { parsed } from '../../lib/lists.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { database } from '../../lib/store/database.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { keeping } from '../../products/cache.ts'
import { arrange } from '../../products/catalogue.ts'
import type { StockRecord } from '../../sale/types.ts'

/** The products of the last download, as an answer of the service. */
async function kept() {
  const text = await database.get('search_product_result_html').catch(console.error)
  const product_list = parsed<[string, StockRecord][]>(text)?.map(([, record]) => record)
  // Without any, the service is asked after all.
  if (!product_list) return { status: 0, lost: true }
  toast.success(t('已成功讀取本地商品庫', 'The products on this device were loaded'), 1000)
  const place = { vela_shop: [...store.get('vela_shop')], warehouse_id: '0' }
  return { status: 300, ok: true, ...arrange({ ...place, product_list, total_vela_product: product_list.length }) }
}

const isKept = () => keeping.on.includes(pos.getplatform()) && store.get('loadready_search_product') === '1'

/** In the app, a start shows the products stored on the device, and downloads none. */
export const keptProducts = {
  ask_for_catalogue: (): void => index_v10.operations.ask_for_catalogue(isKept() ? kept() : undefined),
  // The start shows the kept products already.
  show_cached_tiles: (): void => {},
}

export const keepInApp = (): void => void Object.assign(keeping, { on: ['iOS', 'Android'] } satisfies typeof keeping)
