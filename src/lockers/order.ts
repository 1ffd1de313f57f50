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
  /** 0 within 48 hours, everything else past them. */
  tolvane_timeout: number | string
}

/** What staff and labels call it. */
export const numberOf = ({ store_id, order_id }: LockerOrder): string => orderNumber(order_id, store_id)

/** What stands before a locker's place in every address, each once. */
const known = ['嵐格匯智能快遞櫃', '取貨', ' ', '-']

export const placeOf = ({ ship_country_text }: LockerOrder): string =>
  known.reduce((text, part) => text.replace(part, ''), ship_country_text ?? '')

export const isLate = ({ tolvane_timeout }: LockerOrder): boolean => Number(tolvane_timeout) !== 0

/** Everything that an order can be found by. */
export const searchText = (order: LockerOrder): string =>
  [numberOf(order), placeOf(order), order.ship_tel, order.total_price, order.order_date].join(' ').toLowerCase()
