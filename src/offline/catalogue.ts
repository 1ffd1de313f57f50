import { database } from '../lib/database.ts'
import { isOffline } from '../lib/offline.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { toast } from '../lib/toast.ts'
import { op, pos, type Row } from '../pos.ts'
import { networkIsLost } from '../shell/network.ts'

/** A merchant's shops have catalogues of their own. */
const name = () => `catalogue ${store.get('store_id')} ${store.get('warehouse_id')}`

/** Keeps what was downloaded for a day that begins without a network. */
export async function keep_catalogue(reply: object): Promise<void> {
  const shop = name()
  // It is long, and whoever wants to sell comes first.
  await new Promise((rested) => setTimeout(rested, 300))
  try {
    await database.set(shop, JSON.stringify(reply))
  } catch (error) {
    // Selling goes on; only a start without a network would have nothing to sell.
    console.error('The catalogue could not be kept', error)
  }
}

let unfinished = false

/** The service didn't answer while the page started: it goes on with what the device has, and catches up later. */
export function start_without_service(): void {
  unfinished = true
}

export async function use_kept_catalogue(): Promise<void> {
  const kept = await database.get(name())
  if (kept) pos.download_product_reply(JSON.parse(kept))
  else {
    const [zh, en] = [
      '此裝置未有商品庫，請待網絡恢復後再試。',
      'This device has no catalogue yet. Please wait for the network.',
    ]
    toast.warning(t(zh, en), 5000)
    pos.sell_early_scans()
  }
}

export function finish_start(): void {
  if (!unfinished || isOffline() || networkIsLost()) return
  unfinished = false
  pos.download_tmp()
}

export const offlineCatalogueRows: Row[] = [
  ['network', 'body', op.finish_start],
  ['change', '#offline_mode', op.finish_start],
]
