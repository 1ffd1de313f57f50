import { type OrderLine, returned } from '../orders/order.ts'
import { returnKey } from '../returns/return-line.ts'
import { changed, changedValues } from '../sale/cart.ts'
import { boxesOf, sentOf, waitingOrders } from './queue.ts'

type Lines = Record<string, OrderLine>

/** The returned pieces of an order that still wait for the upload, by cart key. */
function waitingReturns(order_id: string): Record<string, number> {
  const pieces: Record<string, number> = {}
  for (const order of waitingOrders()) {
    if (String(order.return_order_id) !== order_id) continue
    const open = boxesOf(order).filter(([box]) => sentOf(order)[box] !== 'accepted')
    for (const [key, { item_qty }] of open.flatMap(([, lines]) => Object.entries(lines)))
      if (item_qty < 0) pieces[key] = (pieces[key] ?? 0) - item_qty
  }
  return pieces
}

/**
 * An order's lines, with waiting returns counted as returned. Otherwise the same goods could be refunded again before
 * the upload.
 */
export function withWaitingReturns(order_id: string, lines: Lines): Lines {
  const pieces = waitingReturns(order_id)
  return changedValues(lines, (line, key) => {
    const more = pieces[returnKey(key, line)]
    return more ? changed(line, { return_val: returned(line) + more }) : line
  })
}
