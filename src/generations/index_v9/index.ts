import { pairAnew } from '../../display/link.ts'
import { index_v10 } from '../../index_v10.ts'
import { pos, start } from '../../pos.ts'
import { giving } from '../../sale/points.ts'
import { cuts } from '../../settings/preferences.ts'
import { classic } from '../classic/index.ts'
import { controls, later } from '../classic/later.ts'
import { ofNinth, shortLines } from '../classic/lines.ts'
import { asText } from '../classic/order-texts.ts'
import { requestWithout, unreadByNinth, written } from '../classic/requests.ts'
import * as gifts from './gifts.ts'
import { rules, sums, webPrice, withWebPrice } from './prices.ts'

const { operations } = index_v10
const { cutFractions, joiningPointsPlan, buyingAgain, discountsOnRegularPrices, returnFees, ...lacks } = later

/** The ninth generation, the first that gave gifts, charged fees for a return and sold a past order again. */
start({
  ...classic,
  service: {
    ...classic.service,
    request: requestWithout(unreadByNinth, { ...written, ...shortLines(ofNinth, withWebPrice) }),
    read: (answer: object, todo: string) =>
      todo === 'getshoporder' ? asText('shiptype')(answer) : classic.service.read(answer),
  },
  without: `${controls(lacks)}, #discard_floor [value="2"], #discard_floor [value="3"]`,
  operations: {
    ...classic.operations,
    ...gifts,
    update_cart_reply: operations.update_cart_reply,
    price_cart: (cart, tiers) => operations.price_cart(cart, tiers, rules),
    add_up: () => operations.add_up(sums),
    // This screen shows prices on the display of a network printer, and on no other.
    star_display: operations.star_display,
    show_on_customer_display: (name, price) =>
      pos.getplatform() === 'browser' && operations.show_on_customer_display(name, price),
  },
  load: [
    pairAnew,
    // Fractions can be cut off orders, but not off goods, whatever staff have chosen on the current screen.
    () => Object.assign(cuts, { orders: ['1'], goods: [] }),
    () => Object.assign(giving, { priceOf: webPrice }),
    ...classic.load,
  ],
})
