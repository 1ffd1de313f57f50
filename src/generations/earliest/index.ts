import { index_v10 } from '../../index_v10.ts'
import { store } from '../../lib/store/store.ts'
import { op, type Screen } from '../../pos.ts'
import { giving } from '../../sale/points.ts'
import { classic } from '../classic/index.ts'
import { controls, laterThanFourth } from '../classic/later.ts'
import { print_order_receipts } from '../classic/receipts.ts'
import { publish_to_display } from '../display-words.ts'
import { cleancart } from '../fresh-stock.ts'
import { find_order, set_order_dates } from '../monthly-orders.ts'
import { show_buyer } from '../walk-in.ts'
import { arrangeStyles } from './catalogue.ts'
import { addmyidfn, get_cart_type_total, show_discount_html } from './one-discount.ts'
import { order_requests } from './order.ts'
import { answer_on_device, read, requests, unread } from './service.ts'

const { clean_meminfo, show_keywords } = index_v10.operations

/** What came after the second generation. */
export const lacks = {
  ...laterThanFourth,
  coupons: '#count_coupon',
  discountsForAPart: '.discount_item_type_area, .use_lv_off',
  saleOfCredit: '.voucher_modal',
  expensesGivenBack: '[data-dialog=return_pay]',
  severalReceipts: '#receipt_qty, #receipt_title0, #receipt_title1, #receipt_title2, #upload_print_qty',
}

/** Products have styles, the cart has one discount, and the service has the words of its time. */
export const second = {
  ...classic,
  service: { ...classic.service, request: requests(unread), read },
  without: controls(lacks),
  operations: {
    ...classic.operations,
    catalogue_worker: () => new Worker(new URL('./styles.worker.ts', import.meta.url), { type: 'module' }),
    arrange_catalogue: (answer) => arrangeStyles(answer),
    answer_on_device: () => answer_on_device(),
    cleancart,
    get_cart_type_total,
    show_discount_html,
    addmyidfn,
    // With the member any discount leaves.
    clean_meminfo,
    show_buyer,
    order_requests,
    publish_to_display,
    print_order_receipts: (reply, _, order) => print_order_receipts(reply, 1, order),
    set_order_dates,
    find_order,
    // There are no packages and options to be found.
    show_keywords: () => show_keywords([]),
  },
  load: [
    () => store.set('warehouse_id', '0'),
    () => Object.assign(giving, { exact: true }),
    () => globalThis.earlyReader?.terminate(),
    op.show_buyer,
    ...classic.load,
  ],
} satisfies Screen
