import { plainPhone } from '../lib/plain-code.ts'
import type { List } from './lists.ts'
import { type LockerOrder, searchText } from './order.ts'

export interface Site {
  id: string
  name: string
  /** How many orders go to this locker site. */
  total: number | string
}

export interface Merchant {
  store_id: string
  store_name: string
}

/** The state of the page: its list, filters and ticks. */
export interface Board {
  /** The list on the screen; undefined until the first one is loaded. */
  list?: List
  /** The locker site, if only its orders are listed. */
  site?: Site | undefined
  sites: readonly Site[]
  orders: readonly LockerOrder[]
  merchants: readonly Merchant[]
  /** Shows only this merchant's orders; empty: all. */
  merchant: string
  search: string
  ticked: ReadonlySet<string>
  /** The order that was opened last. */
  opened: string
}

export const emptyBoard = (): Board => ({
  sites: [],
  orders: [],
  merchants: [],
  merchant: '',
  search: '',
  ticked: new Set(),
  opened: '',
})

export const board = emptyBoard()

/** Whether a text contains all words of a search, so that “6288 0113” finds the phone 62880113. */
const holds = (text: string, search: string) =>
  search
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.toLowerCase().includes(word))

/** The orders that match both filters. */
export function shownOrders({ orders, merchant, search }: Board): LockerOrder[] {
  const holding = (wanted: string) =>
    orders.filter((order) => (!merchant || order.store_id === merchant) && holds(searchText(order), wanted))
  const found = holding(search)
  return found.length ? found : holding(plainPhone(search))
}

export const shownSites = ({ sites, search }: Board): Site[] => sites.filter(({ name }) => holds(name, search))

/** The ticked orders, also those that the search hides: staff look for several one by one. */
export const chosenOrders = ({ orders, ticked }: Board): LockerOrder[] =>
  orders.filter(({ order_id }) => ticked.has(order_id))
