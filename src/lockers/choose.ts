import { fillPair } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pos, type Row } from '../pos.ts'
import { board, chosenOrders, shownOrders, shownSites } from './board.ts'
import { type LockerOrder, numberOf } from './order.ts'
import { changeBoard } from './show-board.ts'

/** The orders that an action is for; without any, staff are told how to get on. */
export function chosen(): LockerOrder[] {
  const orders = chosenOrders(board)
  if (!orders.length) toast.warning(t('請選取訂單!', 'Please tick the orders first'))
  return orders
}

function tick(ids: readonly string[], on: boolean): void {
  const ticked = new Set(board.ticked)
  for (const id of ids)
    if (on) ticked.add(id)
    else ticked.delete(id)
  changeBoard({ ticked })
}

/** Ticks all orders in sight, or unticks them if they all are. */
function tickAll(): void {
  const shown = shownOrders(board)
  tick(
    shown.map(({ order_id }) => order_id),
    chosenOrders(board).length < shown.length,
  )
}

/** One merchant's orders alone; tapped once more, everybody's. */
const filterByMerchant = ({ dataset }: HTMLElement): void =>
  changeBoard({ merchant: board.merchant === dataset.id ? '' : dataset.id!, ticked: new Set() })

/** Shows what holds the text anywhere in its number, place, phone, amount or date. */
export const getsearch_orderinfo = (search: string): void => changeBoard({ search })

function search(text: string): void {
  fillPair('searchorderinfo', text)
  getsearch_orderinfo(text)
}

const hasNumber = (code: string) => (order: LockerOrder) => [numberOf(order), numberOf(order).slice(3)].includes(code)

/** What a label's code may hold: the whole number, or the order's own part of it. */
const isCalled = (code: string) => (order: LockerOrder) => hasNumber(code)(order) || order.order_id === code

/** A supervisor's code is short, and may well be the last part of some order's number. */
const isParcel = (code: string): boolean => code.startsWith('CO#') || board.orders.some(hasNumber(code))

/**
 * A scanned parcel is ticked in its list, so that a pile is dealt with one scan after another. Any other code is looked
 * for like a typed text.
 */
export function findScannedOrder(code: string): void {
  const text = code.trim().toUpperCase()
  if (modal.isOpen('vcodeModal') && !isParcel(text)) {
    el('vcode').value = code
    pos.on_vcode_ok_click()
    return
  }
  if (modal.stack().length) {
    // What a dialog sums up stays as it was.
    const zh = `未選取 ${code}。請先關閉視窗，然後再掃描。`
    toast.error(t(zh, `${code} is not ticked. Close the dialog, then scan it again.`), 4000)
    return
  }
  const order = board.orders.find(isCalled(text))
  if (!order) {
    const found = { ...board, search: code.trim() }
    if (shownOrders(found).length || shownSites(found).length) search(found.search)
    else toast.error(t(`此列表沒有 ${code}`, `${code} is not in this list`), 3000)
    return
  }
  if (board.search) search('')
  if (board.merchant && board.merchant !== order.store_id) changeBoard({ merchant: '' })
  tick([order.order_id], true)
  el(`oh${order.order_id}`).scrollIntoView({ block: 'center' })
  const count = chosenOrders(board).length
  toast.success(t(`已選取 ${numberOf(order)}（共 ${count} 張）`, `${numberOf(order)} is ticked (${count} in all)`))
}

export const chooseRows: Row[] = [
  ['click', '.selectorderB', ({ dataset }) => tick([dataset.oid!], !board.ticked.has(dataset.oid!))],
  ['click', '#total_resultB', tickAll],
  ['click', '.select_store', filterByMerchant],
  ['input change', '#searchorderinfo, #searchorderinfos', ({ value }) => getsearch_orderinfo(value)],
  ['click', '#clear_search', () => search('')],
]
