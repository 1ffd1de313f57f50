import { show_display_on_second_screen } from '../../display/second-screen.ts'
import { list } from '../../orders/list/list.ts'
import { pos, type Row, start } from '../../pos.ts'
import { adding } from '../../sale/cart-sums.ts'
import { controls, laterThanFirst } from '../classic/later.ts'
import { atFirst, several } from '../earliest/at-first.ts'
import { answer_on_device } from '../earliest/service.ts'
import { offerParcels } from '../fourth/parcels.ts'
import { keptByService, sumsOf } from './cart.ts'
import { arrange_catalogue } from './catalogue.ts'
import { checkout, order_requests, print_order_receipts } from './checkout.ts'
import { cleancart, opensetcart } from './held-carts.ts'

/** The list's filter also finds an order that isn't in the list, by its number. */
const askForMissing: Row = [
  'Enter',
  '#searchorderinfo, #searchorderinfos',
  ({ value }) => /^(CO#.*)?\d{6}$/i.test(value.trim()) && !list.shown.length && pos.find_order(value),
]

/** The first generation: its service has the cart, prices it, and makes the orders of it. */
start({
  ...atFirst,
  without: controls({
    ...laterThanFirst,
    pricesOnTiles: '.card .prices',
    saleTypes: '.chgitemtype',
    pricesOfCatalogue: '.reset_product_price',
    memberSearch: '#member_search_input',
    refunds: '#refundpayment',
    shippingLabels: '#prnt_label',
  }),
  operations: {
    ...atFirst.operations,
    answer_on_device: () =>
      answer_on_device({
        checkout,
        // Parked carts and search words stay on the device. The carts outlive a sign-out there.
        upload_tmp: () => ({ over: true }),
        download_tmp: () => ({}),
        ...several,
      }),
    catalogue_worker: () => new Worker(new URL('./unpriced.worker.ts', import.meta.url), { type: 'module' }),
    arrange_catalogue,
    ...keptByService,
    cleancart,
    order_requests,
    print_order_receipts,
    opensetcart,
    show_display_on_second_screen,
  },
  handlers: [...atFirst.handlers, askForMissing],
  // This screen has no list of parcels to receive.
  load: [() => Object.assign(adding, { sums: sumsOf }), ...atFirst.load.filter((step) => step !== offerParcels)],
})
