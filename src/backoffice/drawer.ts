import { html, put } from '../lib/html.ts'
import { el } from '../lib/page.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { pos, type Row } from '../pos.ts'
import { saleWork } from '../sale/sale-work.ts'

export interface CashDrawer {
  id: string
  drawer_name: string
}

async function list(shop_id: string): Promise<void> {
  const reply = await service.post<{ pos_drawer_list: CashDrawer[] }>(
    'get_drawer',
    { clang: '', shop_id },
    { latest: true, unasked: true },
  )
  if (!reply.status) return saleWork.askAgain('drawers', () => pos.get_drawer(store.get('shop_id')))
  const drawers = (reply.ok && reply.pos_drawer_list) || []
  // A sale without a network is counted in one of them, too.
  if (shop_id === store.get('shop_id')) store.set('drawers', drawers)
  const wanted = [el('drawer_id').value, store.get('terminal_state').drawer_id]
  put(
    el('drawer_id'),
    html`${drawers.map(({ id, drawer_name }) => html`<option value="${id}">${drawer_name}</option>`)}`,
  )
  const kept = wanted.find((id) => drawers.some((drawer) => String(drawer.id) === id))
  if (kept) el('drawer_id').value = kept
}

/**
 * Lists a shop's drawers. The chosen one decides where the money of every sale is counted, so it stays while it can, and
 * nobody pays before it is known.
 */
export const get_drawer = (shop_id: string): Promise<void> => saleWork.add(list(shop_id))

/** The chosen drawer, as staff know it. */
export const chosenDrawer = (): string => el<HTMLSelectElement>('drawer_id').selectedOptions?.[0]?.text ?? ''

/**
 * The drawer that money is moved in. Until the list has come it has no name, and may be another shop's from before. The
 * list is asked for again then: its answer may have been lost.
 */
export async function ownDrawer(): Promise<string> {
  if (['', '…'].includes(chosenDrawer())) await pos.get_drawer(store.get('shop_id'))
  return el('drawer_id').value
}

export const drawerRows: Row[] = [['change', '#setshopname', ({ value }) => pos.get_drawer(value)]]
