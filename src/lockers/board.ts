import type { List } from './lists.ts'
import { type LockerOrder, searchText } from './order.ts'

export interface Site {
  id: string
  name: string
  /** Orders that go there. */
  total: number | string
}

export interface Merchant {
  store_id: string
  store_name: string
}

/** What the console shows, and what of it is ticked. */
export interface Board {
  /** None until the first one has come. */
  list?: List
  /** Whose orders are listed, where it is one site's. */
  site?: Site | undefined
  sites: readonly Site[]
  orders: readonly LockerOrder[]
  merchants: readonly Merchant[]
  /** Only this merchant's orders are shown; empty: everybody's. */
  merchant: string
  search: string
  ticked: ReadonlySet<string>
  /** The order that was looked into last. */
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

/** Word by word: many write a phone as 6288 0113. */
const holds = (text: string, search: string) =>
  search
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.toLowerCase().includes(word))

/** The orders that pass both filters. */
export const shownOrders = ({ orders, merchant, search }: Board): LockerOrder[] =>
  orders.filter((order) => (!merchant || order.store_id === merchant) && holds(searchText(order), search))

export const shownSites = ({ sites, search }: Board): Site[] => sites.filter(({ name }) => holds(name, search))

/** What an action is for: an order that nobody sees is never changed. */
export const chosenOrders = (board: Board): LockerOrder[] =>
  shownOrders(board).filter(({ order_id }) => board.ticked.has(order_id))
