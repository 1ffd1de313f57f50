import { cartIsPaidInto } from '../charges/ledger.ts'
import { isOn, listed } from '../lib/lists.ts'
import { afterFrame } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos } from '../pos.ts'
import { itemOf } from '../products/items.ts'
import { changeCart, changedValues, currentCart, together } from '../sale/cart.ts'
import { pointRules } from '../sale/points.ts'
import { priceList } from '../sale/price-list.ts'
import { levelRate, memberId, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { Cart, GiftRule, StockRecord } from '../sale/types.ts'
import { cutsFractionsOf } from '../settings/preferences.ts'
import { itemUnits, priceRules, reprice, type Tier } from './reprice.ts'
import { stockUnits } from './stock.ts'

interface Prices {
  shop_item_wholesale_price_list: Tier[]
  store_product_stock_list: StockRecord[]
  store_discount_product_list: GiftRule[]
}

async function price(): Promise<void> {
  const cart = currentCart()
  if (!Object.keys(cart).length) return
  const item_id_qty = itemUnits(cart)
  // Returned goods keep their prices, so the service has nothing to say of them.
  if (!Object.keys(item_id_qty).length) return pos.update_cart_reply({ ok: true, status: 200 })
  const asked = taps.next()
  const reply = await service.post<Prices>(
    'update_cart',
    {
      item_id_qty,
      stock_id_qty: stockUnits(cart, true),
      package_val: Object.values(cart).some(({ package_val }) => isOn(package_val)) ? 1 : 0,
      store_id: store.get('store_id'),
      user_id: memberId(),
    },
    { busy: true, latest: true, quiet: true },
  )
  // Another sale may have begun meanwhile.
  if (!taps.counts(asked)) return
  if (reply.ok) return pos.update_cart_reply(reply)
  if (reply.over) return
  pos.ask_prices_again()
  mentionOldPrices()
}

/** The cart is right, and only its prices may be old. If a box asked staff to try again, they would add the same piece twice. */
export function mentionOldPrices(): void {
  const en = 'The prices may be old. The till asks for them again before the order.'
  toast.warning(t('價格可能不是最新，落單前會再次查詢。', en), 4000)
}

/** Asks for the prices again before the sale is paid. */
export const ask_prices_again = (): void => saleWork.askAgain('prices', op.update_cart)

let next: Promise<void> | undefined

/**
 * Asks for the prices, the stock and the gifts of the whole cart. First the page shows what staff have changed; then
 * one request asks about all changes since the last one.
 */
export async function update_cart(): Promise<void> {
  next ??= afterFrame().then(() => {
    next = undefined
    return price()
  })
  await saleWork.add(next)
}

/** The cart at this customer's prices, by the rules of this screen. Only the service knows the quantity prices, `tiers`. */
export const price_cart = (cart: Cart, tiers: readonly Tier[] = [], rules = priceRules): Cart =>
  reprice(
    cart,
    { get: itemOf },
    {
      list: priceList(),
      tiers,
      levelRate: sale.member && levelRate,
      wholeDollars: cutsFractionsOf('goods'),
      points: pointRules(),
    },
    rules,
  )

export function update_cart_reply(reply: Reply<Prices>): void {
  const kept = cartIsPaidInto() ? sale.keptPrices : []
  const tiers = listed(reply.shop_item_wholesale_price_list)
  together(() => {
    changeCart((cart) =>
      changedValues(pos.price_cart(cart, tiers), (line, key) => (kept.includes(key) ? cart[key]! : line)),
    )
    pos.check_stock_id(listed(reply.store_product_stock_list))
    store.set('discount_product_list', {})
    const reached = listed(reply.store_discount_product_list).filter((rule) =>
      pos.update_cart_reply_each_gift_rule(rule),
    )
    pos.show_discount_product_html(reached)
  })
}
