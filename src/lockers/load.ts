import { listed } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { goTo } from '../lib/page/leaving.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'
import { networkIsLost } from '../shell/network.ts'
import { board, type Merchant, type Site } from './board.ts'
import { type List, listOf, lists } from './lists.ts'
import type { LockerOrder } from './order.ts'
import { changeBoard } from './show-board.ts'

/** What the answers to all lists hold together. */
interface Listed {
  vela_order_list: LockerOrder[]
  store_group: Merchant[]
  result: Site[]
}

let asked = 0
/** The last list that was asked for never came: what is in sight may have changed since. */
let unanswered = false

/**
 * Asks for a list, and shows it once it is there: until then, and if it is refused, everything stays as it was. Of several
 * that were tapped the last one counts. Nothing comes back of one that didn't come.
 */
async function fetchList(list: List, site?: Site, quiet = false): Promise<Listed | undefined> {
  const mine = ++asked
  unanswered = false
  const otherwise = t('權限不足', 'This account has no access to this')
  const reply = await service.post<Listed>(list.todo, site ? { sl_id: site.id } : {}, { busy: true, quiet, otherwise })
  if (mine !== asked) return undefined
  unanswered = !!reply.lost
  if (reply.refused) dialog.alert(reply.reason)
  if (!reply.ok) return undefined
  const { vela_order_list, store_group, result } = reply
  return { vela_order_list: listed(vela_order_list), store_group: listed(store_group), result: listed(result) }
}

/** Shows a list from its beginning. The search stays, for staff still see it. */
async function loadList(list: List, site?: Site): Promise<void> {
  const listed = await fetchList(list, site)
  if (!listed) return
  changeBoard({
    list,
    site,
    sites: listed.result,
    orders: listed.vela_order_list,
    merchants: listed.store_group,
    merchant: '',
    ticked: new Set(),
  })
  el('tolvane_B_list').scrollTop = 0
}

/** Brings the list in sight up to date. What is ticked and still there stays ticked. */
export async function refreshList(): Promise<void> {
  if (!board.list) return
  const listed = await fetchList(board.list, board.site, true)
  if (!listed) return
  const { vela_order_list: orders, store_group: merchants } = listed
  const ids = orders.map(({ order_id }) => order_id)
  changeBoard({
    orders,
    merchants,
    // Without orders a merchant has no chip either, that could take the filter away.
    merchant: merchants.some(({ store_id }) => store_id === board.merchant) ? board.merchant : '',
    ticked: new Set(ids.filter((id) => board.ticked.has(id))),
  })
}

/** Once the network is back, the list tells what became of the orders that it took the answers of. */
async function catchUp(): Promise<void> {
  if (unanswered && !networkIsLost()) await (board.list ? refreshList() : showFirstList())
}

async function showSite({ dataset }: HTMLElement): Promise<void> {
  const site = board.sites.find(({ id }) => id === dataset.site)
  if (site) await loadList(lists.site, site)
}

/** A shift begins with what merchants bring. Whoever came from the sales screen finds back there. */
export async function showFirstList(): Promise<void> {
  document.body.classList.toggle('from-sale', store.get('role_id') !== '10')
  await loadList(lists.bringing)
}

export const loadRows: Row[] = [
  ['network', 'body', catchUp],
  ['click', '.menubtn', ({ id }) => loadList(listOf(id)!)],
  ['click', '#to_sale', () => goTo('index')],
  ['click', '.tolvane_postlocation', showSite],
]
