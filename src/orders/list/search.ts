import { fillPair } from '../../lib/page/fields.ts'
import { modal } from '../../lib/page/modal.ts'
import { el } from '../../lib/page/page.ts'
import { panels } from '../../lib/page/panels.ts'
import { plainCode } from '../../lib/plain-code.ts'
import { still } from '../../lib/still.ts'
import { store } from '../../lib/store/store.ts'
import { op, pos, type Row } from '../../pos.ts'
import { getshoporderlist, list, openOrder } from './list.ts'
import { isCalled } from './order-row.ts'

/** The lists that have a button of their own. */
const lists: Record<string, number> = {
  todaylist: 1,
  reloadlist: 0,
  comfirmlist: -1,
  actforpickup: 88,
  getshoporderlist: 200,
}

/**
 * Finds an order by its number. If there is none, staff may have typed the shop's number before it, so that is taken off for a
 * second search.
 */
export async function find_order(typed: string): Promise<void> {
  const [number, shop] = [plainCode(typed), store.get('store_id')]
  const isHere = still(() => document.body.dataset.panel)
  const again = () => pos.find_order(typed)
  const isUnknown = await getshoporderlist(number, -2, again)
  const rest = number.startsWith(shop) && number.slice(shop.length)
  if (isUnknown && rest && isHere()) await getshoporderlist(rest, -2, again)
}

/** Opens the order of a scanned receipt. If the current list has the order, the list and its ticks stay. */
export function open_scanned_order(code: string): void {
  // The code stands in the filter, in place of its text. Put that back.
  fillPair('searchorderinfo', list.text)
  const listed = list.entries.map(({ order }) => order).find(isCalled(plainCode(code).toUpperCase()))
  if (listed) return void openOrder(listed)
  // If there is no such number, the list says so.
  if (panels.isOpen('orderdetail')) panels.open('orderlist')
  pos.find_order(code)
}

const typedNumber = () => pos.find_order(el('order_input').value || el('order_inputs').value)

function on_order_member_pick_click(): void {
  getshoporderlist(0, 89)
  // Empty the field for the next customer. The request has its text already.
  el('order_member_input').value = ''
}

/**
 * Lists the orders that the member of the scanned code can pick up. Enter, the button and leaving the field all come here: the
 * first empties the field, and the others do nothing.
 */
export function on_order_member_qrcode_click(): void {
  if (!el('order_member_qrcode_input').value) return
  getshoporderlist(0, 90)
  el('order_member_qrcode_input').value = ''
  pos.set_scan_target('search_input')
}

/** Lists the orders that the sale's member can pick up. */
function on_ship_status_e_order_click({ dataset }: HTMLElement): void {
  el('order_member_input').value = dataset.info_tel ?? ''
  panels.open('orderlist')
  on_order_member_pick_click()
}

/** Lists all orders of a member. */
function on_search_member_click({ dataset }: HTMLElement): void {
  modal.close('member_search_area')
  panels.open('orderlist')
  getshoporderlist(dataset.id, 100)
}

export const searchRows: Row[] = [
  [
    'click',
    Object.keys(lists)
      .map((id) => `#${id}`)
      .join(', '),
    ({ id }) => getshoporderlist(0, lists[id]),
  ],
  ['click', '#order_search_btn', () => pos.set_scan_target('order_input')],
  ['click', '#order_inputbtn', typedNumber],
  ['change', '#order_input', ({ value }) => value && pos.find_order(value)],
  ['Enter', '#order_inputs', ({ value }) => value && pos.find_order(value)],
  ['click', '#order_member_pick', on_order_member_pick_click],
  ['Enter', '#order_member_input', on_order_member_pick_click],
  ['click', '#order_member_qrcode', op.on_order_member_qrcode_click],
  ['Enter change', '#order_member_qrcode_input', op.on_order_member_qrcode_click],
  ['click', '.ship_status_e_order', on_ship_status_e_order_click],
  ['click', '.search_member', on_search_member_click],
]
