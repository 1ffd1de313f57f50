import type { Order } from '../orders/orders.ts'

/**
 * Where an order for a parcel locker is: its merchant brings it or has it fetched, it waits in the warehouse, lies in the
 * locker, and is picked up there or taken back.
 */
export type ParcelState =
  'bringing' | 'booked' | 'stored' | 'in_locker' | 'taken_back' | 'picked_up' | 'handed_back' | 'cancelled'

export interface Parcel {
  order_id: string
  store_id: string
  site: string
  state: ParcelState
  payment_status: string
  order_date: string
  book_date: string
  tel: string
  lines: { item_code: string; item_qty: number }[]
  over48: boolean
  /** Made by `orderOf` when it is first needed. */
  order?: Order
}

export interface Merchant {
  store_id: string
  store_name: string
  store_url: string
  /** In Credits, which pay for the lockers. */
  credit: number
  /** The days on which goods are fetched from the merchant. Each day is charged once. */
  fetched: string[]
}

export interface Lockers {
  parcels: Parcel[]
  merchants: Merchant[]
}

export const sites: Record<string, string> = {
  '11': '氹仔花城公園 地下大堂',
  '12': '新口岸宋玉生廣場 停車場入口',
  '13': '黑沙環看台街 12-14號',
  '14': '石排灣業興大廈 平台',
  '15': '路環市區 街市旁',
}

export const goods: Record<
  string,
  { item_thumb: string; item_name: string; item_style: string; item_price: string; arr_date?: string }
> = {
  C1001: { item_thumb: 'cookie-6.svg', item_name: '手工杏仁餅', item_style: '（原味 12件）', item_price: '58' },
  C1002: { item_thumb: 'cookie-7.svg', item_name: '鳳凰卷', item_style: '（肉鬆）', item_price: '42.5' },
  T2001: {
    item_thumb: 'leaf-0.svg',
    item_name: '凍頂烏龍茶包',
    item_style: '（20入）',
    item_price: '88',
    arr_date: '2027-01-08',
  },
  T2002: { item_thumb: 'cup-1.svg', item_name: '青瓷茶杯', item_style: '（一對）', item_price: '120' },
  S3001: { item_thumb: 'gift-3.svg', item_name: '貓咪貼紙 <限定版>', item_style: '（A5）', item_price: '19.9' },
  S3002: { item_thumb: 'card-5.svg', item_name: '方格筆記簿', item_style: '（灰）', item_price: '33.3' },
  S3003: { item_thumb: 'bottle-4.svg', item_name: '水性筆', item_style: '（黑 0.38）', item_price: '9.9' },
}

export const totalOf = ({ lines }: Parcel): string =>
  lines.reduce((sum, { item_code, item_qty }) => sum + Number(goods[item_code]!.item_price) * item_qty, 0).toFixed(1)

/** The order that a parcel belongs to, from its merchant's online shop. The lists of the shop's own orders don't have it. */
export function orderOf(parcel: Parcel): Order {
  const { order_id, store_id, site, payment_status, order_date, tel, lines } = parcel
  const isPaid = payment_status === 'C'
  const total = totalOf(parcel)
  parcel.order ??= {
    order_no: order_id,
    order_date: new Date(order_date).toISOString(),
    fields: {
      shop_id: '1',
      mem_tel: tel,
      checkoutprice: total,
      pay_array: { [isPaid ? '信用卡' : '貨到支付']: total },
      cart_list: Object.fromEntries(
        lines.map(({ item_code, item_qty }) => {
          const { item_name, item_style, item_thumb, item_price } = goods[item_code]!
          const item_subtotal = (Number(item_price) * item_qty).toFixed(1)
          return [
            `A-${item_code}`,
            {
              ...{ itemtype: '0', item_id: item_code, stock_id: item_code, item_name, sub_name: item_style },
              ...{ item_img: item_thumb, item_price, item_qty: String(item_qty), item_subtotal },
            },
          ]
        }),
      ),
    },
    about: {
      ...{ store_id, online: true, order_status: 'A', ship_status: 'A', payment_status: isPaid ? 'C' : 'A' },
      ...{ ship_type: 'tolvane_location', ship_text: `嵐格匯智能快遞櫃 取貨-${sites[site]}` },
      ...(!isPaid && { pay_way: 'dona', paydate: '' }),
    },
  }
  return parcel.order
}

const merchants: Merchant[] = [
  { store_id: '1536', store_name: '雨前茶莊', store_url: 'shop.test', credit: 250, fetched: [] },
  { store_id: '2002', store_name: '花城餅家', store_url: 'bakery.test', credit: 35.5, fetched: [] },
  { store_id: '2417', store_name: '海港文具', store_url: 'paper.test', credit: 1200, fetched: [] },
]
const shelves: Record<string, string[]> = {
  '1536': ['T2001', 'T2002'],
  '2002': ['C1001', 'C1002'],
  '2417': ['S3001', 'S3002', 'S3003'],
}

/** How many sample orders there are in each state. */
const beginnings: Partial<Record<ParcelState, number>> = {
  bringing: 9,
  booked: 7,
  stored: 12,
  in_locker: 10,
  taken_back: 4,
}

const day = (hoursAgo: number) => new Date(Date.now() - hoursAgo * 3_600_000).toLocaleString('sv').slice(0, 16)

export function sampleLockers(): Lockers {
  const states = Object.entries(beginnings).flatMap(([state, count]) => Array<ParcelState>(count).fill(state as never))
  const parcels = states.map((state, i): Parcel => {
    const { store_id } = merchants[i % merchants.length]!
    const shelf = shelves[store_id]!
    const lines = shelf
      .slice(0, 1 + (i % shelf.length))
      .map((item_code, k) => ({ item_code, item_qty: 1 + ((i + k) % 3) }))
    return {
      // Numbers of five digits, as old orders have them, and of six.
      order_id: String(i < 4 ? 98_711 + 7 * i : 100_020 + 13 * i),
      store_id,
      site: Object.keys(sites)[(i + (i >> 2)) % 4]!,
      state,
      payment_status: i % 8 === 5 ? 'A' : 'C',
      order_date: day(20 + 5 * i),
      book_date: state === 'bringing' ? '' : day(-24 + i).slice(0, 10),
      tel: `6${String(2_880_113 + 71_317 * i).slice(-7)}`,
      lines,
      over48: state === 'taken_back' || i % 4 === 1,
    }
  })
  return { parcels, merchants: structuredClone(merchants) }
}
