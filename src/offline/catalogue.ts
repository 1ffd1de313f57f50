import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { parse } from '../lib/service/exchange.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { type Reply, received, service } from '../lib/service/service.ts'
import { database } from '../lib/store/database.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { items } from '../products/items.ts'
import { networkIsLost } from '../shell/network.ts'

/** The name of a kept catalogue: each warehouse has its own. */
const name = () => `catalogue ${store.get('store_id')} ${store.get('warehouse_id')}`

/** Keeps the catalogue, for a start without a network. */
export async function keep_catalogue(reply: object): Promise<void> {
  const shop = name()
  // Writing it takes time. Wait, so that staff can begin to sell.
  await pause(300)
  try {
    await database.set(shop, received.get(reply)!.buffer)
  } catch (error) {
    // Staff can go on selling. Only a start without a network would find no products.
    console.error('The catalogue could not be kept', error)
  }
}

/** The download that is still to be done when the network is back. */
let rest: (() => unknown) | undefined

/** Starts with the data on the device, because the service didn't answer. The downloads follow when the network is back. */
export function start_without_service(): void {
  rest = () => run([op.download_tmp, op.download_product])
}

/** Uses the kept catalogue. Its prices may be old, so it is replaced as soon as there is a network. */
export async function use_kept_catalogue(download: () => unknown): Promise<void> {
  rest ??= download
  if (items.isLoaded) return
  const kept = await database.get(name()).catch(console.error)
  if (kept) {
    // Older versions kept it as a text.
    const reply = typeof kept === 'string' ? JSON.parse(kept) : (parse(new TextDecoder().decode(kept)) as object)
    pos.download_product_reply(service.read(reply, 'search_product2', {}) as Reply)
  } else if (!items.main.size) {
    const [zh, en] = [
      '此裝置未有商品庫。有網絡時，按「重新載入」即可下載。',
      'This device has no catalogue yet. With a network, “Reload” downloads it.',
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
