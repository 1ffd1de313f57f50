import { listed } from '../lib/lists.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { option } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { saleWork } from '../sale/sale-work.ts'

export interface CashDrawer {
  id: string
  drawer_name: string
}

/**
 * The drawer that staff chose. In a shop without it, the first drawer of the list takes the money, and the choice stays. If staff
 * have never chosen one, the first drawer that is loaded becomes their choice.
 */
let choice = ''

export const drawerChoice = (): string => choice

/** The shop whose drawers were asked for last. */
let shop = ''

/** Until the drawers are loaded, “…” stands for the chosen drawer, or for the first one that this shop had last time. */
function awaitList(): void {
  const known = store.has('drawers') ? store.get('drawers').map(({ id }) => String(id)) : [choice]
  put(el('drawer_id'), option(known.includes(choice) ? choice : (known[0] ?? ''), '…'))
}

export function chooseDrawer(id: string): void {
  choice = id || choice
  const drawers = el<HTMLSelectElement>('drawer_id')
  const hasNone = !!shop && !drawers.options?.length
  if (!isListed() && !hasNone) awaitList()
  drawers.value = choice
  if (drawers.selectedIndex < 0) drawers.selectedIndex = 0
}

async function list(shop_id: string): Promise<void> {
  const reply = await service.post<{ pos_drawer_list: CashDrawer[] }>(
    'get_drawer',
    { clang: '', shop_id },
    { latest: true, unasked: true },
  )
  if (reply.lost || reply.over) return saleWork.askAgain('drawers', () => pos.get_drawer(store.get('shop_id')))
  const drawers = reply.ok ? listed(reply.pos_drawer_list) : []
  // Store the drawers: without a network, sales still need one.
  if (shop_id === store.get('shop_id')) store.set('drawers', drawers)
  // Keep the drawer that staff have just picked, even if it isn't saved yet.
  const wanted = [isListed() && el('drawer_id').value, choice]
  put(
    el('drawer_id'),
    html`${drawers.map(({ id, drawer_name }) => html`<option value="${id}">${drawer_name}</option>`)}`,
  )
  const kept = wanted.find((id) => drawers.some((drawer) => String(drawer.id) === id))
  if (kept) el('drawer_id').value = kept
  choice ||= el('drawer_id').value
}

/** The name of the drawer that takes the money. */
export const drawerName = (): string => el<HTMLSelectElement>('drawer_id').selectedOptions?.[0]?.text ?? ''

/** Whether there are drawers to choose from. Until they are loaded, “…” is selected, which may stand for another shop's drawer. */
export const isListed = (): boolean => !['', '…'].includes(drawerName())

/**
 * Loads the drawers of a shop. A payment waits for its own shop's drawers, as its money is counted in one of them, but not for
 * those of another shop, which staff only look at in the settings.
 */
export async function get_drawer(shop_id: string): Promise<void> {
  if (shop_id !== shop || !isListed()) awaitList()
  shop = shop_id
  const loaded = list(shop_id)
  await (isListed() || shop_id !== store.get('shop_id') ? loaded : saleWork.add(loaded))
}

/** The drawer that takes the money. If the list is missing because its answer was lost, it is loaded again first. */
export async function ownDrawer(): Promise<string> {
  if (!isListed()) await pos.get_drawer(store.get('shop_id'))
  return el('drawer_id').value
}

export const drawerRows: Row[] = [['change', '#setshopname', ({ value }) => pos.get_drawer(value)]]
