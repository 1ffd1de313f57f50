import { openSecondScreen } from '../../display/second-screen.ts'
import { index_v10 } from '../../index_v10.ts'
import { store } from '../../lib/store/store.ts'
import type { Screen } from '../../pos.ts'
import { controls, laterThanSecond } from '../classic/later.ts'
import { print_order_receipts } from '../classic/receipts.ts'
import { fourth } from '../fourth/index.ts'
import { arrangeStyles, inOnePlace } from './catalogue.ts'
import { holdOlderCarts, on_save_cart_click, opensetcart } from './held-carts.ts'
import { keepInApp, keptProducts } from './kept-products.ts'
import { addmyidfn, get_cart_type_total, show_discount_html } from './one-discount.ts'
import { order_requests } from './order.ts'
import { beginWithProcessing, on_order_history_btn_click } from './orders.ts'
import { answer_on_device, read, requests, unread } from './service.ts'

const { clean_meminfo, setstaffsale } = index_v10.operations

/** The second generation: products have styles, the cart has one discount, and the service has words of its own. */
export const second = {
  ...fourth,
  service: { ...fourth.service, request: requests(unread), read },
  without: controls(laterThanSecond),
  operations: {
    ...fourth.operations,
    catalogue_worker: () => new Worker(new URL('./styles.worker.ts', import.meta.url), { type: 'module' }),
    arrange_catalogue: (answer) => arrangeStyles(answer),
    ...keptProducts,
    answer_on_device: () => answer_on_device(),
    get_cart_type_total,
    show_discount_html,
    addmyidfn,
    // When the member is removed, any discount goes.
    clean_meminfo,
    // The earliest services can't say which goods may be sold beyond their stock, so no tap warns.
    note_stock: () => {},
    setstaffsale: () => setstaffsale(Number(store.get('total_mystaff')) === 0),
    order_requests,
    opensetcart,
    on_save_cart_click,
    on_order_history_btn_click,
    // The current screen doesn't do this on computers.
    show_display_on_second_screen: openSecondScreen,
    print_order_receipts: (reply, _, order) => print_order_receipts(reply, 1, order),
  },
  load: [
    beginWithProcessing,
    () => store.set('warehouse_id', '0'),
    () => store.set('vela_shop', inOnePlace(store.get('vela_shop'))),
    // The page's head has started a worker that can't read this catalogue.
    () => globalThis.earlyReader?.terminate(),
    keepInApp,
    ...fourth.load,
    holdOlderCarts,
  ],
} satisfies Screen
