/*
 * Assembles the fourth generation's screen by spreading the classic one and replacing what
 * differs. A request passes through `requests()`, which leaves out the fields named in `unread`
 * and turns some into older forms; an answer passes through the reader for its command. The
 * functions in `load` adjust objects shared with other modules, such as `chosen` and `levelWords`.
 * They stand before those of `classic.load`, except for `offerParcels`, which comes last.
 */
import { index_v10 } from '../../index_v10.ts'
import { agreed } from '../../lib/page/sure.ts'
import { reword, t } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import { linking } from '../../orders/detail/order-line.ts'
import { lasting } from '../../orders/statuses.ts'
import { op, type Screen } from '../../pos.ts'
import { searchWhileTyping } from '../../products/search.ts'
import { chosen } from '../../products/tile.ts'
import { giving } from '../../sale/points.ts'
import { classic } from '../classic/index.ts'
import { controls, laterThanFourth } from '../classic/later.ts'
import { holdOlderLines, ofFifth, shortLines } from '../classic/lines.ts'
import { readOrder } from '../classic/order-texts.ts'
import { requestWithout, unreadBeforeSixth, type written } from '../classic/requests.ts'
import { publish_to_display } from '../display-words.ts'
import { cleancart } from './fresh-stock.ts'
import { nameDiscounts } from './level-words.ts'
import { find_order, listOfMonth, readList, set_order_dates } from './monthly-orders.ts'
import { order_requests } from './order.ts'
import { offerParcels, parcelsRow } from './parcels.ts'
import { show_payment_methods } from './payment-ways.ts'
import { rules } from './prices.ts'
import { readReport } from './report.ts'
import { show_buyer } from './walk-in.ts'

/**
 * The wrappers in `operations` have the same names as these constants. Inside an arrow function
 * there, `price_cart` means the constant and not the property, so the wrapper doesn't call itself.
 */
const { note_stock, price_cart, show_keywords, viewhistory } = index_v10.operations

/** What the fourth generation's services don't read of a request, by its command. */
const unread: Record<string, string> = {
  ...unreadBeforeSixth,
  upload_tmp: `${unreadBeforeSixth.upload_tmp} sync_stock item_col`,
  checkout_pos_v4: `${unreadBeforeSixth.checkout_pos_v4} return_order_id`,
}

/** `more` names further fields that a service doesn't read, `words` those that it takes in another form. */
export const requests = (more = {}, words: typeof written = {}) =>
  requestWithout({ ...unread, ...more }, { ...words, ...shortLines(ofFifth), getshoporderlist: listOfMonth })

/**
 * Readers by command. An answer to a command that isn't here goes to the classic reader.
 */
const readers: Record<string, (answer: object) => object> = {
  getreport2: readReport,
  getshoporder: readOrder,
  getshoporderlist: readList,
}

/** The fourth generation sells products one by one: it knows neither packages nor options, and takes nothing back. */
export const fourth = {
  ...classic,
  service: {
    ...classic.service,
    request: requests(),
    // Looked up anew for each answer: `getreport2` goes to `readReport`, while `checkout_pos_v4`
    // has no entry and falls back to `classic.service.read`.
    read: (answer: object, todo: string) => (readers[todo] ?? classic.service.read)(answer),
  },
  without: controls(laterThanFourth),
  handlers: [...classic.handlers, searchWhileTyping, parcelsRow],
  operations: {
    ...classic.operations,
    // The third argument carries this generation's rules: with them, a member price is 0 for an
    // `item_type` of 100, and infinite otherwise.
    price_cart: (cart, tiers) => price_cart(cart, tiers, rules),
    note_stock,
    cleancart,
    order_requests,
    show_buyer,
    publish_to_display,
    set_order_dates,
    find_order,
    // An `id` of '20260012345' is looked up as '012345'. One of six characters or fewer stays
    // whole.
    viewhistory: (id) => viewhistory(id.slice(-6)),
    show_payment_methods,
    // The question names what the customer pays, not the credit that it buys.
    agree_to_recharge: ({ price }) =>
      agreed(t(`你是否確認充值金額為$${price}的購物金嗎？`, `Sell the voucher recharge for $${price}?`)),
    // Passes an empty list, whatever the caller hands over.
    show_keywords: () => show_keywords([]),
  },
  load: [
    () => Object.assign(chosen, { parts: false, options: false }),
    () => Object.assign(giving, { exact: true }),
    () => Object.assign(lasting, { statuses: ['X'] }),
    () => reword({ 'This product is out of stock': '庫存不足' }),
    () => Object.assign(linking, { host: store.get('store_url') }),
    nameDiscounts,
    op.show_buyer,
    holdOlderLines,
    ...classic.load,
    offerParcels,
  ],
} satisfies Screen
