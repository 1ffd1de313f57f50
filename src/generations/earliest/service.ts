import { type Fields, type Reply, service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { items } from '../../products/items.ts'
import { currentCart } from '../../sale/cart.ts'
import { paidWithPoints } from '../../sale/points.ts'
import { thisSale } from '../../sale/reset.ts'
import { readOrder } from '../classic/order-texts.ts'
import { readAnswer } from '../classic/receipts.ts'
import { requestWithout, unreadBeforeSixth, type written } from '../classic/requests.ts'
import { listOfMonth, readList } from '../fourth/monthly-orders.ts'
import { readReport } from '../fourth/report.ts'
import { namesAreKnown } from './held-carts.ts'

/** What the earliest services don't read of a request, by its command. */
export const unread: Record<string, string> = {
  ...unreadBeforeSixth,
  upload_tmp: 'warehouse_id print_qty sync_stock item_col discard_floor drawer_id tmp_cart_auto_clean pos_lang',
  download_tmp: 'warehouse_id',
  search_product2: 'warehouse_id myToken',
  get_wholesale_price: 'stock_id chk_package_item warehouse_id',
  update_item_qty: 'id my_id',
  update_item_sku: 'id',
  order_order_status_pos: 'sale_shop updatepayway',
}

/**
 * Names a product and its style. Only the first generation asks without an id, when staff sell more than there is: then the
 * fields name them already.
 */
const style = ({ id }: Fields): Fields => {
  const item = items.main.get(String(id))
  return item ? { item_id: item.item_id, style_name: item.sub_name } : {}
}

/** The fields that the earliest services take in another form. */
const words: typeof written = {
  update_item_qty: style,
  update_item_sku: style,
  getshoporderlist: listOfMonth,
  // Without a choice of staff, a report is about the one who asks.
  getreport2: ({ staff_mail }) => ({ staff_mail: staff_mail || store.get('my_email') }),
}

/** Writes requests without the `unread` fields, for the earliest services. */
export const requests = (unread: Record<string, string>) => requestWithout(unread, words)

/** Turn the earliest services' answers into those that the current screen reads. */
const readers: Record<string, (answer: never) => object> = {
  /** A level's discount is the same for all sale types. */
  nqrc_myid: ({ lv_off, ...answer }: Record<string, unknown>) => ({
    total_sum: '0.00',
    ...answer,
    ...Object.fromEntries(['0', '1', '2', '3'].map((type) => [`lv_off${type}`, lv_off])),
  }),
  getshoporder: readOrder,
  getshoporderlist: readList,
  getreport2: ({ totalqty, ...answer }: { totalqty: string }) => ({
    ...readReport(answer),
    total_offline_payment_list: totalqty,
  }),
}

export const read = (answer: object, todo: string): object => (readers[todo] ?? readAnswer)(answer as never)

/** Asks what one piece of a product costs if the cart holds so many. 0 means the list price. */
async function price(item_id: string, qty: number): Promise<Reply> {
  const reply = await service.post<{ getprice: string }>('get_wholesale_price', { item_id, qty }, { quiet: true })
  return { ...reply, tier: { item_id, min_qty: 0, dc_type: 0, dc_val: reply.getprice } }
}

/** What the products in the cart cost, by the sale, the product and its pieces. */
let known = new Map<string, Reply>()

/** These services price one product at a time, so only what has changed in the cart is asked about. */
async function prices({ item_id_qty }: Fields): Promise<object> {
  const redeemed = Object.values(currentCart()).filter(paidWithPoints)
  const sold = Object.entries(item_id_qty as object).filter(([id]) => !redeemed.some(({ item_id }) => item_id === id))
  const told = await Promise.all(
    sold.map(async ([id, qty]) => {
      const key = [thisSale(), id, qty].join()
      return [key, known.get(key) ?? (await price(id, qty))] as const
    }),
  )
  known = new Map(told.filter(([, { ok }]) => ok))
  const replies = told.map(([, reply]) => reply)
  const tiers = replies.filter(({ getprice }) => Number(getprice) > 0).map(({ tier }) => tier)
  return replies.find(({ ok }) => !ok) ?? { shop_item_wholesale_price_list: tiers }
}

type Answers = Record<string, (own: Fields) => object | undefined | Promise<object>>

/** Answers questions that these services don't know, from the catalogue or by asking them something else. */
const answers: Answers = {
  // Only `price` asks without a stock id. Then the service itself answers.
  get_wholesale_price({ stock_id }) {
    // A product that has left the catalogue is known by its line in the cart alone.
    const line = Object.values(currentCart()).find((one) => one.stock_id === stock_id)
    const item = items.main.get(String(stock_id)) ?? line
    return item && { store_product_stock_list: [item] }
  },
  update_cart: prices,
  // `over` stops the order: without the catalogue, its lines can't be named.
  check_stock: () => ({ over: !namesAreKnown() }),
}

export function answer_on_device(more: Answers = {}): void {
  const all = { ...answers, ...more }
  service.onDevice = (todo, own) => all[todo]?.(own)
}
