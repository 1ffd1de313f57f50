import { listed } from '../lib/lists.ts'
import { html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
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
  if (reply.lost || reply.over) return saleWork.askAgain('drawers', () => pos.get_drawer(store.get('shop_id')))
  const drawers = reply.ok ? listed(reply.pos_drawer_list) : []
  // Keep them for sales without a network, which are counted in a drawer, too.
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
 * Once a shop's drawers are listed, removes any other from the list: staff may have worked in another shop last, and no order is
 * taken for a drawer of that one.
 */
export function dropUnlistedDrawers(): void {
  const drawers = all<HTMLOptionElement>('#drawer_id option')
  const unlisted = drawers.filter(({ text }) => text === '…')
  if (unlisted.length < drawers.length) for (const drawer of unlisted) drawer.remove()
}

/** The name of the chosen drawer. */
export const chosenDrawer = (): string => el<HTMLSelectElement>('drawer_id').selectedOptions?.[0]?.text ?? ''

/** Whether the list of drawers is loaded. Before that, the chosen one has no name, and may be another shop's. */
const isKnown = () => !['', '…'].includes(chosenDrawer())

/**
 * Loads the drawers of a shop. All money is counted in the chosen drawer, so the choice stays if it can, and nobody can
 * pay before it is known.
 */
export async function get_drawer(shop_id: string): Promise<void> {
  const loaded = list(shop_id)
  await (isKnown() ? loaded : saleWork.add(loaded))
}

/** The chosen drawer. If the list is missing because its answer was lost, it is loaded again first. */
export async function ownDrawer(): Promise<string> {
  if (!isKnown()) await pos.get_drawer(store.get('shop_id'))
  return el('drawer_id').value
}

export const drawerRows: Row[] = [['change', '#setshopname', ({ value }) => pos.get_drawer(value)]]
