import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { parse } from '../lib/service/exchange.ts'
import { type Reply, received, service } from '../lib/service/service.ts'
import { database } from '../lib/store/database.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { op, pos, type Row } from '../pos.ts'
import { items } from '../products/items.ts'
import { networkIsLost } from '../shell/network.ts'
import { isOffline } from './is-offline.ts'

/** A merchant's shops have catalogues of their own. */
const name = () => `catalogue ${store.get('store_id')} ${store.get('warehouse_id')}`

/** Keeps what was downloaded for a day that begins without a network. */
export async function keep_catalogue(reply: object): Promise<void> {
  const shop = name()
  // It is long, and whoever wants to sell comes first.
  await pause(300)
  try {
    await database.set(shop, await received.get(reply)!.arrayBuffer())
  } catch (error) {
    // Selling goes on; only a start without a network would have nothing to sell.
    console.error('The catalogue could not be kept', error)
  }
}

/** What fetches the rest of the start, once there is a network. */
let rest: (() => unknown) | undefined

/** The service didn't answer while the page started: it goes on with what the device has, and catches up later. */
export function start_without_service(): void {
  rest = op.download_tmp
}

/** Its prices may be of another day: the service's own replaces it as soon as there is a network. */
export async function use_kept_catalogue(download: () => unknown): Promise<void> {
  rest ??= download
  if (items.told) return
  const kept = await database.get(name()).catch(console.error)
  if (kept) {
    // Until lately it was kept as it had been read.
    const reply = typeof kept === 'string' ? JSON.parse(kept) : (parse(new TextDecoder().decode(kept)) as object)
    pos.download_product_reply(service.read(reply, 'search_product2') as Reply)
  } else if (!items.main.size) {
    const [zh, en] = [
      '此裝置未有商品庫，請待網絡恢復後再試。',
      'This device has no catalogue yet. Please wait for the network.',
    ]
    toast.warning(t(zh, en), 5000)
  }
}

function finish_start(): void {
  if (!rest || isOffline() || networkIsLost()) return
  const fetchRest = rest
  rest = undefined
  fetchRest()
}

export const offlineCatalogueRows: Row[] = [
  ['network', 'body', finish_start],
  ['change', '#offline_mode', finish_start],
]
