import { enterApp } from '../../devices/bridge.ts'
import { service } from '../../lib/service/service.ts'
import { start } from '../../pos.ts'
import type { StockRecord } from '../../sale/types.ts'
import { controls } from '../classic/later.ts'
import { earlier, earlierLacks } from '../second/earlier.ts'
import { answer_on_device } from '../styles/service.ts'
import { follow_cart, update_cart } from './cart.ts'
import { checkout, order_requests } from './checkout.ts'
import { on_save_cart_click, opensetcart } from './held-carts.ts'

await enterApp()
const { operations } = earlier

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
    catalogueprices: '.reset_product_price',
    memberSearch: '#member_search_input',
    refunds: '#refundpayment',
  }),
  operations: {
    ...operations,
    answer_on_device: () =>
      answer_on_device({
        checkout,
        // The lists of carts and words stay on the device.
        upload_tmp: () => ({}),
        download_tmp: () => ({}),
        order_order_status_pos2: (own) => service.post('order_order_status_pos', own, { quiet: true }),
      }),
    update_cart,
    cart_changed() {
      operations.cart_changed()
      follow_cart()
    },
    cleancart(type) {
      operations.cleancart(type)
      update_cart()
    },
    order_requests,
    on_save_cart_click,
    opensetcart,
  },
})
