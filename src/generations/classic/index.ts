import { getreport } from '../../backoffice/report.ts'
import { index_v10 } from '../../index_v10.ts'
import { reword } from '../../lib/page/texts.ts'
import { removeLevelDiscount } from '../../members/level.ts'
import { thread } from '../../orders/detail/messages.ts'
import type { Screen } from '../../pos.ts'
import { open_drawer } from '../one-paper.ts'
import { place } from '../place.ts'
import { useOlderStar } from '../star-link.ts'
import { storedPlatform } from '../stored-platform.ts'
import { readCoupons } from './coupons.ts'
import { controls, later } from './later.ts'
import { dateOlderCarts, keepAgreedPrices } from './lines.ts'
import { offerMail } from './mails.ts'
import { rechargeNext } from './next-recharge.ts'
import { order_requests } from './order.ts'
import { show_payment_methods } from './payment-ways.ts'
import { markByList, rules } from './prices.ts'
import { print_order_receipts, print_voucher_receipts, readAnswer } from './receipts.ts'
import { requestWithout, unread } from './requests.ts'
import { add_up } from './totals.ts'

const { operations, handlers, load } = index_v10
const nothing = async () => {}
const words = {
  '🌐 Network connection failed\nPlease check your network connection!': '網絡連接失敗\n請檢查您的網絡連接！',
  'Voucher balance': '餘下購物券金額',
}

/** What the sales screens up to the ninth share: the current one without its later features, on the older services. */
export const classic = {
  ...index_v10,
  ...place,
  service: {
    ...place.service,
    request: requestWithout(unread),
    read: (answer: object) => readCoupons(readAnswer(answer)),
  },
  without: controls(later),
  operations: {
    ...operations,
    getplatform: storedPlatform,
    sunmi_dom_ready: nothing,
    connect_terminal: nothing,
    get_drawer: nothing,
    on_reportlist_click: () => getreport(),
    show_paid_back: () => getreport(),
    keep_catalogue: nothing,
    show_version: () => {},
    // Type 4 would choose a code page. Type 0 leaves the printer's own.
    jspm_print: (text, type, list) => operations.jspm_print(text, type === 4 ? 0 : type, list),
    star_display: () => {},
    show_on_customer_display: () => {},
    // These screens give no gifts, though their services may send rules for them.
    update_cart_reply: (reply) => operations.update_cart_reply({ ...reply, store_discount_product_list: [] }),
    price_cart: (cart, tiers) => operations.price_cart(cart, tiers, rules),
    // Staff are warned when the whole cart has more than the stock, not only when one tap adds more.
    note_stock: (stock) => operations.note_stock(stock, operations.warehouse_cart_qty()[stock.id]!),
    // A discount that staff have typed stays when the member leaves.
    clean_meminfo: (type) => operations.clean_meminfo(type, removeLevelDiscount),
    // The chosen credit package stays for the next member.
    forget_recharge: () => {},
    // The older services know a member's code as it was scanned.
    code_to_recharge: (scanned) => scanned.replace(/\s/g, ''),
    add_up,
    order_requests,
    open_drawer,
    print_order_receipts,
    print_voucher_receipts,
    show_payment_methods,
  },
  // The customer display asks for a member only if staff tap its button, not whenever a member's code may be scanned.
  handlers: handlers.filter(([, selector]) => selector !== '#nowinput'),
  load: [
    () => reword(words),
    () => Object.assign(thread, { shopOnRight: true }),
    markByList,
    useOlderStar,
    offerMail,
    dateOlderCarts,
    keepAgreedPrices,
    rechargeNext,
    ...load,
  ],
} satisfies Screen
