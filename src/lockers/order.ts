import { orderNumber } from '../orders/list/order-row.ts'

/** An order of an online shop that goes to a parcel locker, as the lists have it. */
export interface LockerOrder {
  order_id: string
  store_id: string
  payment_status: string
  order_date: string | null
  book_date: string | null
  ship_country_text: string | null
  ship_tel: string | null
  total_price: string | number
  /** 0: less than 48 hours in its locker. Anything else: longer. */
  tolvane_timeout: number | string
}

/** The number of an order on labels and on the screen. */
export const numberOf = ({ store_id, order_id }: LockerOrder): string => orderNumber(order_id, store_id)

/** The parts that every locker's address begins with. They are removed once each. */
const known = ['嵐格匯智能快遞櫃', '取貨', ' ', '-']

export const placeOf = ({ ship_country_text }: { ship_country_text?: string | null }): string =>
  known.reduce((text, part) => text.replace(part, ''), ship_country_text ?? '')

export const isLate = ({ tolvane_timeout }: LockerOrder): boolean => Number(tolvane_timeout) !== 0

/** The text that the search looks in. */
export const searchText = (order: LockerOrder): string =>
  [numberOf(order), placeOf(order), order.ship_tel, order.total_price, order.order_date].join(' ').toLowerCase()
