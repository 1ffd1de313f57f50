import { fillPair } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { sure } from '../lib/page/sure.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { hasNumber, isCalled } from '../orders/list/order-row.ts'
import { pos, type Row } from '../pos.ts'
import { board, chosenOrders, shownOrders, shownSites } from './board.ts'
import { type LockerOrder, numberOf } from './order.ts'
import { changeBoard } from './show-board.ts'

/** The ticked orders. If there are none, staff are told to tick some. */
export function chosen(): LockerOrder[] {
  const orders = chosenOrders(board)
  if (!orders.length) toast.warning(t('請選取訂單!', 'Please tick the orders first'))
  return orders
}

/** Asks before something is done with the ticked orders. It says how many there are, and names those that the search hides. */
export function sureOfChosen(orders: readonly LockerOrder[], [zh, en]: Words): Promise<boolean> {
  const shown = shownOrders(board)
  const hidden = orders.filter((order) => !shown.includes(order)).map(numberOf)
  // More than ten numbers would push the question itself out of sight.
  if (hidden.length > 10) hidden.splice(10, hidden.length, '…')
  const also = (heading: string) => (hidden.length ? `\n${[heading, ...hidden].join('\n')}` : '')
  return sure(
    `${zh}\n(${orders.length} 張)${also('包括未顯示的：')}`,
    `${en}\n(${orders.length})${also('Including these, which the search hides:')}`,
  )
}

function tick(ids: readonly string[], on: boolean): void {
  const ticked = new Set(board.ticked)
  for (const id of ids)
    if (on) ticked.add(id)
    else ticked.delete(id)
  changeBoard({ ticked })
}

/** Ticks all shown orders. If they all are ticked, unticks them. */
function tickAll(): void {
  const shown = shownOrders(board).map(({ order_id }) => order_id)
  tick(
    shown,
    shown.some((id) => !board.ticked.has(id)),
  )
}

/** Shows only one merchant's orders. A second tap shows all again. */
const filterByMerchant = ({ dataset }: HTMLElement): void =>
  changeBoard({ merchant: board.merchant === dataset.id ? '' : dataset.id!, ticked: new Set() })

/** Shows the orders whose number, place, phone, amount or order date contains a text. */
export const getsearch_orderinfo = (search: string): void => changeBoard({ search })

function search(text: string): void {
  fillPair('searchorderinfo', text)
  getsearch_orderinfo(text)
}

/** A supervisor's code may equal the last part of an order number, so only a complete number means a parcel. */
const isParcel = (code: string): boolean => code.startsWith('CO#') || board.orders.some(hasNumber(code))

/**
 * Ticks a scanned parcel in the list, so that staff can scan a whole pile. Any other code is searched like a typed
 * text.
 */
export function findScannedOrder(code: string): void {
  const text = code.trim().toUpperCase()
  if (modal.isOpen('vcodeModal') && !isParcel(text)) {
    el('vcode').value = code
    pos.on_vcode_ok_click()
    return
  }
  if (modal.stack().length) {
    // An open dialog shows the ticked orders, so don't tick more of them.
    const zh = `未選取 ${code}。請先關閉視窗，然後再掃描。`
    toast.error(t(zh, `${code} is not ticked. Close the dialog, then scan it again.`), 4000)
    return
  }
  const order = board.orders.find(isCalled(text))
  if (!order) {
    const found = { ...board, search: code.trim() }
    if (shownOrders(found).length || shownSites(found).length) search(found.search)
    else toast.error(t(`畫面上沒有 ${code}`, `${code} is not on the screen`), 3000)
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
