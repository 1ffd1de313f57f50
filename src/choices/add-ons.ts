import { cents, now_currency_price } from '../lib/money.ts'
import { html } from '../lib/page/html.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { type AddonItem, items } from '../products/items.ts'
import { productNames } from '../products/names.ts'
import { towardsRule } from '../promotions/gift-rules.ts'
import { currentCart } from '../sale/cart.ts'
import { sellOffer } from './choices.ts'

/** Whether the cart has reached the threshold of an offer. */
const isReached = ({ set_type, buyup, item_id_json, offer_item_type: item_type }: AddonItem): boolean =>
  cents(towardsRule({ set_type, item_type, item_id_json }, currentCart())) >= cents(buyup)

/**
 * Sells an add-on. If the cart hasn't reached the offer's threshold, staff are asked whether to sell it all the same.
 */
export async function on_addtoclass_addon_click(tile: HTMLElement): Promise<void> {
  const offer = items.addons.get(tile.id.replace('ap_', ''))!
  const threshold = Number(offer.set_type) < 3 ? now_currency_price(offer.buyup) : offer.buyup
  const warning = html`${t('注意,未達到加購條件', 'Note that the additional purchase conditions ')}[${threshold}]${t('', ' have not been met')}`
  const question = t('是否要繼續加購？', 'Do you want to continue to purchase more')
  if (isReached(offer) || (await agreedAllTheSame(warning, question)))
    sellOffer(tile, { id: tile.id, price: offer.addon_product_price, how: { asAddon: true } })
}

/** The add-ons in the cart that it has reached the threshold for: their cart keys and offers. */
const earned = (): [key: string, offer: AddonItem][] =>
  Object.entries(currentCart()).flatMap(([key, { ap_id, stock_id }]) => {
    const offer = ap_id && [...items.addons.values()].find((one) => one.ap_id === ap_id && one.id === stock_id)
    return offer && isReached(offer) ? [[key, offer]] : []
  })

/**
 * Changes what the cart holds. If add-ons have lost the goods that earned them, staff are asked once whether these are
 * still sold at their low price.
 */
export async function changeGoods(change: () => void): Promise<void> {
  const before = earned()
  change()
  const lost = before.filter(([key, offer]) => key in currentCart() && !isReached(offer))
  if (!lost.length) return
  const names = lost.map(([, offer]) => t(...productNames(offer))).join(t('、', ', '))
  const question = t(
    `購物車已不符合加購條件：${names}。是否仍然以加購價出售？按「取消」會將其移除。`,
    `The cart is now too small for these add-ons: ${names}. Sell them at the add-on price anyway? “Cancel” removes them.`,
  )
  if (!(await agreedAllTheSame(question))) for (const [key] of lost) pos.removecart(key)
}

export const addOnsRows: Row[] = [['click', '.addtoclass_addon', on_addtoclass_addon_click]]
