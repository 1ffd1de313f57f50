import { enterApp } from '../../devices/bridge.ts'
import { service } from '../../lib/service/service.ts'
import { start } from '../../pos.ts'
import { adding } from '../../sale/cart-sums.ts'
import type { StockRecord } from '../../sale/types.ts'
import { controls } from '../classic/later.ts'
import { earlier, earlierLacks } from '../second/earlier.ts'
import { answer_on_device } from '../styles/service.ts'
import { keptByService, sumsOf } from './cart.ts'
import { checkout, order_requests } from './checkout.ts'
import { on_save_cart_click, opensetcart } from './held-carts.ts'

await enterApp()

/** What a product costs and earns is the service's to say, once it is in the cart. */
const unpriced = (item: StockRecord): StockRecord => ({
  ...item,
  item_type: 0,
  pt_get: 0,
  now_price: Math.max(0, Number(item.now_price)),
})

function read(answer: object, todo: string): object {
  const now = earlier.service.read(answer, todo) as { product_list: StockRecord[] }
  return todo === 'search_product2' ? { ...now, product_list: now.product_list.map(unpriced) } : now
}

/** The first generation: its service has the cart, prices it, and makes the orders of it. */
start({
  ...earlier,
  service: { ...earlier.service, read },
  without: controls({
    ...earlierLacks,
    pricesOnTiles: '.card .prices',
    saleTypes: '.chgitemtype',
    pricesOfCatalogue: '.reset_product_price',
    memberSearch: '#member_search_input',
    refunds: '#refundpayment',
  }),
  operations: {
    ...earlier.operations,
    answer_on_device: () =>
      answer_on_device({
        checkout,
        // The lists of carts and words stay on the device, and outlive a sign-out there.
        upload_tmp: () => ({ over: true }),
        download_tmp: () => ({}),
        order_order_status_pos2: (own) => service.post('order_order_status_pos', own, { quiet: true }),
      }),
    ...keptByService,
    order_requests,
    on_save_cart_click,
    opensetcart,
  },
  load: [() => Object.assign(adding, { sums: sumsOf }), ...earlier.load],
})
