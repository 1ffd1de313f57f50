import { dialog } from '../lib/dialog.ts'
import { el } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { op, pos, run } from '../pos.ts'
import { items } from '../products/items.ts'
import type { PriceList } from '../products/prices.ts'
import { hasMember } from '../sale/points.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { GiftRule, SaleTypeAmounts, StockRecord } from '../sale/types.ts'
import { itemUnits, reprice, type Tier } from './reprice.ts'
import { stockUnits } from './stock.ts'

interface Prices {
  shop_item_wholesale_price_list: Tier[]
  store_product_stock_list: StockRecord[]
  store_discount_product_list: GiftRule[]
}

/** The attached member's discounts, and nothing for a walk-in customer. */
function memberLevel(): Partial<SaleTypeAmounts> | undefined {
  if (!hasMember()) return undefined
  return JSON.parse(el('lv_off').getAttribute('lv_off') || '{}')
}

async function price(): Promise<void> {
  const cart = store.get('show_cart_data')
  const asked = taps.next()
  const reply = await service.post<Prices>(
    'update_cart',
    {
      item_id_qty: itemUnits(cart),
      stock_id_qty: stockUnits(cart, true),
      package_val: Object.values(cart).some(({ package_val }) => Number(package_val) === 1) ? 1 : 0,
      store_id: store.get('store_id'),
      user_id: el('mem_id').value,
    },
    { busy: true, latest: true },
  )
  // Another sale may have begun meanwhile.
  if (!taps.counts(asked)) return
  if (reply.ok) pos.update_cart_reply(reply)
  else if (reply.status)
    dialog.alert(
      reply.message ||
        t('未能更新購物車的價格，請再試一次。', 'The prices in the cart could not be updated. Please try again.'),
    )
}

/** Asks for the prices, the stock and the gifts that the cart as a whole comes to. */
export async function update_cart(): Promise<void> {
  if (store.has('show_cart_data')) await saleWork.add(price())
}

export function update_cart_reply(reply: Reply<Prices>): void {
  const pricing = {
    list: el('setshop').value as PriceList,
    tiers: reply.shop_item_wholesale_price_list ?? [],
    member: memberLevel(),
    wholeDollars: ['2', '3'].includes(el('discard_floor').value),
  }
  store.set('show_cart_data', reprice(store.get('show_cart_data'), items.main, pricing))
  // Draws the cart, and with it the sums that some gift rules measure.
  pos.check_stock_id(reply.store_product_stock_list ?? [])
  store.set('discount_product_list', {})
  const reached = (reply.store_discount_product_list ?? []).filter((rule) => pos.update_cart_reply_each_gift_rule(rule))
  pos.show_discount_product_html(reached)
  run([op.updateAmount])
}
