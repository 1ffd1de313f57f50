import { numeric } from '../../lib/money.ts'
import type { StockRecord } from '../../sale/types.ts'
import { arrangeStyles } from '../earliest/catalogue.ts'

/** What a product costs and earns is the service's to say, once it is in the cart. */
const unpriced = (item: StockRecord): StockRecord => ({
  ...item,
  item_type: 0,
  pt_get: 0,
  now_price: numeric(item.now_price) || 0,
})

export const arrange_catalogue = (answer: object): ReturnType<typeof arrangeStyles> => arrangeStyles(answer, unpriced)
