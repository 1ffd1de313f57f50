import type { Tier } from '../../cart/reprice.ts'
import { listed } from '../../lib/lists.ts'
import { isDone } from '../../lib/service/commands.ts'
import { type Fields, service } from '../../lib/service/service.ts'
import { currentCart } from '../../sale/cart.ts'

/** The quantity prices of each product, as the last answer about it told them. */
const tiers = new Map<string, Tier[]>()

/** Each product that is added, or has another quantity, brings its quantity prices. Only the request says which one it is. */
export function noteTiers(answer: { status?: unknown; wholesale_price_list?: Tier[] }, { item_id }: Fields): void {
  const own = listed(answer.wholesale_price_list).map((tier) => ({ ...tier, item_id: String(item_id) }))
  if (isDone('get_wholesale_price', Number(answer.status))) tiers.set(String(item_id), own)
}

/** Prices the cart. After a page reload, or for a parked cart, some quantity prices must be asked for first. */
async function prices(): Promise<Fields> {
  const unknown = Object.values(currentCart()).filter(({ item_id }) => !tiers.has(item_id))
  const replies = await Promise.all(
    unknown.map(({ item_id, stock_id }) =>
      service.post('get_wholesale_price', { item_id, qty: 0, stock_id }, { quiet: true }),
    ),
  )
  return (
    replies.find(({ lost, over }) => lost || over) ?? { shop_item_wholesale_price_list: [...tiers.values()].flat() }
  )
}

export function answer_on_device(): void {
  service.onDevice = (todo) => (todo === 'update_cart' ? prices() : undefined)
}
