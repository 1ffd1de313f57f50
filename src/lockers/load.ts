import { listed } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { goTo } from '../lib/page/leaving.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { type Options, service } from '../lib/service/service.ts'
import { newest } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'
import { networkIsLost } from '../shell/network.ts'
import { board, type Merchant, type Site } from './board.ts'
import { type List, listOf, lists } from './lists.ts'
import type { LockerOrder } from './order.ts'
import { changeBoard } from './show-board.ts'

/** The service's answer for a list, which may lack some fields. */
interface Listed {
  vela_order_list: LockerOrder[]
  store_group: Merchant[]
  result: Site[]
}

/** Whether the last answer was lost. Then the list on the screen may be outdated. */
let unanswered = false

/**
 * Loads a list, while the old one stays on the screen. Gives undefined if that fails, or if staff have chosen another list
 * meanwhile.
 */
async function fetchList(list: List, site?: Site, options: Options = { busy: true }) {
  const isNewest = newest('list')
  unanswered = false
  const otherwise = t('權限不足', 'This account has no access to this')
  const reply = await service.post<Listed>(list.todo, site ? { sl_id: site.id } : {}, { ...options, otherwise })
  if (!isNewest()) return undefined
  unanswered = !!reply.lost
  if (reply.refused) dialog.alert(reply.reason)
  if (!reply.ok) return undefined
  const { vela_order_list, store_group, result } = reply
  return { orders: listed(vela_order_list), merchants: listed(store_group), sites: listed(result) }
}

/** Shows another list. The text in the search field stays, and so does its filter. */
async function loadList(list: List, site?: Site): Promise<void> {
  const found = await fetchList(list, site)
  if (!found) return
  changeBoard({ ...found, list, site, merchant: '', ticked: new Set() })
  el('tolvane_B_list').scrollTop = 0
}

/** Loads the list on the screen again. Orders that are still there stay ticked. Gives false if it couldn't be loaded. */
export async function refreshList(options: Options = { busy: true, quiet: true }): Promise<boolean> {
  const found = board.list && (await fetchList(board.list, board.site, options))
  if (!found) return false
  const { orders, merchants } = found
  const ids = orders.map(({ order_id }) => order_id)
  changeBoard({
    ...found,
    // If the merchant has no orders left, there is no button to remove the filter, so remove it here.
    merchant: merchants.some(({ store_id }) => store_id === board.merchant) ? board.merchant : '',
    ticked: new Set(ids.filter((id) => board.ticked.has(id))),
  })
  return true
}

/** Loads the list again when the network is back, so that staff see what has happened to their last orders. */
async function catchUp(): Promise<void> {
  if (unanswered && !networkIsLost()) await (board.list ? refreshList() : showFirstList())
}

async function showSite({ dataset }: HTMLElement): Promise<void> {
  const site = board.sites.find(({ id }) => id === dataset.site)
  if (site) await loadList(lists.site, site)
}

/** Shows the orders to take in, and the way back for staff who came from the sales screen. */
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
