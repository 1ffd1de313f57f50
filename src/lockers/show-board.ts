/*
 * Keeps the page in step with the shared `board` object. `changeBoard` merges a change into it and
 * calls `showBoard`, which draws the title, the shop chips, the rows, the actions and the
 * counters, once `board.list` is set. `drawRows` builds the rows anew only if the list, orders,
 * sites or merchants are another object than last time; `markRows` then hides, ticks and
 * highlights the rows that stand there. So a change must bring a new array of orders, since one
 * altered in place wouldn't be drawn.
 */
import { type Html, html, icon, lines, put, putList } from '../lib/page/html.ts'
import { all, el, setText, show } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { nameOf, paymentStatus } from '../orders/statuses.ts'
import { type Board, board, chosenOrders, type Merchant, type Site, shownOrders, shownSites } from './board.ts'
import type { List } from './lists.ts'
import { isLate, type LockerOrder, numberOf, placeOf } from './order.ts'

/** Staff can tap this mark to change it. */
const mark = (order: LockerOrder): Html =>
  isLate(order)
    ? html`<button class="over48 label-C" data-id="${order.order_id}">${both('已過48小時', 'Over 48 h')}</button>`
    : html`<button class="over48 label-PA" data-id="${order.order_id}">${both('48小時內', 'Within 48 h')}</button>`

const cancel = ({ order_id }: LockerOrder): Html =>
  html`<button class="cancelbook danger" data-id="${order_id}">${both('取消預約', 'Cancel the booking')}</button>`

function orderRow(order: LockerOrder, list: List): Html {
  const { order_id, store_id, payment_status, ship_tel, total_price } = order
  const merchant = board.merchants.find((one) => one.store_id === store_id)
  // A timed list comes first: a list that is both timed and booked gets the mark, not the cancel
  // button.
  const further = list.timed ? mark(order) : list.booked ? cancel(order) : undefined
  // On a timed list, dates A and B become "A", a line break and "→ B". If either is empty, it
  // drops out together with the arrow.
  const dates = [order[list.date ?? 'order_date'], list.timed && order.book_date].filter(Boolean).join('\n→ ')
  const date = html`<span class="soft num">${lines(dates)}</span>`
  return html`<li id="oh${order_id}" class="search-result-listo" data-storeid="${store_id}">
    <button class="viewhistory" data-id="${order_id}">
      <strong>${placeOf(order)}</strong>
      <span class="num">${numberOf(order)}<i>${ship_tel}</i></span>
      <span class="soft"><b class="label label-P${payment_status}">${both(...nameOf(paymentStatus, payment_status))}</b> <b class="num">$${total_price}</b> ${merchant?.store_name}</span>
      ${!further && date}
    </button>
    ${further && html`<div class="further">${further}${date}</div>`}
    <button class="selectorderB" data-oid="${order_id}" role="checkbox" aria-checked="false" aria-label="${numberOf(order)}"><i>${icon('check')}</i></button>
  </li>`
}

/**
 * The prefix `sp` has two characters, like the `oh` of an order's row, because `markRows` cuts off
 * two to get the id.
 */
const siteRow = ({ id, name, total }: Site): Html =>
  html`<li id="sp${id}" class="search-result-listo"><button class="tolvane_postlocation" data-site="${id}"><strong>${name}</strong><b class="num">${total}</b></button></li>`

function chip({ store_id, store_name }: Merchant): Html {
  const isChosen = store_id === board.merchant
  // Counts in all loaded orders, so a search or a chosen shop doesn't change the number on a chip.
  const total = board.orders.filter((order) => order.store_id === store_id).length
  return html`<li><button class="chip select_store${isChosen && ' selected'}" data-id="${store_id}" aria-pressed="${String(isChosen)}">${store_name} (${total})</button></li>`
}

/**
 * The board as it was when the rows were last built, for comparison by identity.
 */
let drawn: Partial<Board> = {}

/** Draws every row. A tick or a search then only marks or hides rows, which is fast even in long lists. */
function drawRows(list: List): void {
  const parts = ['list', 'orders', 'sites', 'merchants'] as const
  if (parts.every((part) => drawn[part] === board[part])) return
  // This has to be a copy. `changeBoard` alters `board` itself, so a mere reference would always
  // equal it, and the rows would never be built again.
  drawn = { ...board }
  const rows = list.date ? board.orders.map((order) => orderRow(order, list)) : board.sites.map(siteRow)
  put(el('tolvane_B_list'), html`${rows}`)
}

function markRows(shown: ReadonlySet<string>): void {
  for (const row of el('tolvane_B_list').children as HTMLCollectionOf<HTMLElement>) {
    const id = row.id.slice(2)
    const isTicked = board.ticked.has(id)
    // The two are equal only if the row is in the wrong state, for example hidden (true) though it
    // is to be shown (true). Other rows aren't touched.
    if (row.hidden === shown.has(id)) row.hidden = !shown.has(id)
    row.classList.toggle('open-chat', board.opened === id)
    if (row.classList.contains('ticked') === isTicked) continue
    row.classList.toggle('ticked', isTicked)
    const box = row.querySelector('.selectorderB')!
    box.classList.toggle('selectorderok', isTicked)
    box.setAttribute('aria-checked', String(isTicked))
  }
}

function showBoard(): void {
  const { list, site, merchants, merchant, search } = board
  if (!list) return
  const [orders, chosen] = [shownOrders(board), chosenOrders(board).length]
  const rows = list.date ? orders.map(({ order_id }) => order_id) : shownSites(board).map(({ id }) => id)

  put(el('list_title'), both(...list.title))
  setText('#list_place', site?.name)
  show('#list_place', !!site)
  for (const entry of all('.menubtn')) entry.classList.toggle('active', entry.id === list.entry)
  // With a single merchant there is nothing to choose, so the chips go.
  putList(el('store_list_area'), merchants.length > 1 ? merchants.map(chip) : [])
  drawRows(list)
  markRows(new Set(rows))
  show('#clear_search', search !== '')
  show('#tolvane_B_list', rows.length > 0)
  show('#no_orders', !rows.length)
  show('#no_orders_found', search !== '' || merchant !== '')

  show('#locker_actions', list.actions.length > 0 && rows.length > 0)
  for (const button of all('#locker_actions [data-action]')) {
    // The place in `list.actions` decides the look: the first action is primary and gets order 9,
    // the second 8, so the first comes last in the row. A button that isn't listed has place -1
    // and is hidden.
    const place = (list.actions as readonly string[]).indexOf(button.id)
    button.hidden = place < 0
    button.classList.toggle('primary', place === 0)
    button.style.order = String(9 - place)
  }
  show('#pickup', !!list.takesIn)
  // Ticks stay on orders that a search hides, so only those in sight decide about the box for all:
  // none gives false, 2 of 5 mixed, 5 of 5 true. An empty list gives false too.
  const inSight = orders.filter(({ order_id }) => board.ticked.has(order_id)).length
  el('total_resultB').setAttribute('aria-checked', !inSight ? 'false' : inSight === orders.length ? 'true' : 'mixed')
  setText('.selectorder_totalB', chosen)
  setText('.total_resultB', rows.length)
  // Counts as if the search were empty, while the count above follows the search.
  setText('#list_total', shownOrders({ ...board, search: '' }).length)
}

export function changeBoard(change: Partial<Board>): void {
  Object.assign(board, change)
  showBoard()
}

/** Unticks finished orders. With `gone`, they are also removed from the list. */
export function untickDone(done: readonly Pick<LockerOrder, 'order_id'>[], gone: boolean): void {
  // Both the ticks and the orders are filtered into new objects; the new array of orders is what
  // makes `drawRows` build the rows again.
  const ids = new Set(done.map(({ order_id }) => order_id))
  changeBoard({
    ticked: new Set([...board.ticked].filter((id) => !ids.has(id))),
    ...(gone && { orders: board.orders.filter(({ order_id }) => !ids.has(order_id)) }),
  })
}
