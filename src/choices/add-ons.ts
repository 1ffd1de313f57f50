import { amount_round, cents, now_currency_price } from '../lib/money.ts'
import { html } from '../lib/page/html.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { newest } from '../lib/still.ts'
import { pos, type Row } from '../pos.ts'
import { type AddonItem, items } from '../products/items.ts'
import { productNames } from '../products/names.ts'
import { towardsRule } from '../promotions/gift-rules.ts'
import { currentCart } from '../sale/cart.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { Cart } from '../sale/types.ts'
import { unplacedOrder } from '../sale/unplaced.ts'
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
    sellOffer(tile, { id: tile.id, price: amount_round(offer.addon_product_price), how: { asAddon: true } })
}

/** The add-ons in the cart: their cart keys and offers. */
const inCart = (): [key: string, offer: AddonItem][] =>
  Object.entries(currentCart()).flatMap(([key, { ap_id, stock_id }]) => {
    const offer = ap_id && [...items.addons.values()].find((one) => one.ap_id === ap_id && one.id === stock_id)
    return offer ? [[key, offer]] : []
  })

/** The add-ons that the cart has earned, by their cart keys. */
let earned: string[] = []

const reached = (): string[] => inCart().flatMap(([key, offer]) => (isReached(offer) ? key : []))

/** Notes the earned add-ons once the service has answered: before that, new goods lack their member prices. */
export async function noteEarned(): Promise<void> {
  const isNewest = newest('earned add-ons')
  await saleWork.answered()
  if (isNewest()) earned = reached()
}

/** The cart when its add-ons were last checked. */
let before: Cart = {}

const piecesOf = ({ ap_id }: AddonItem, cart: Cart): number =>
  Object.values(cart).reduce((pieces, line) => pieces + (line.ap_id === ap_id ? line.item_qty : 0), 0)

/** Staff may sell more than an offer allows, but the till warns them. */
function warnOfLimits(offers: readonly AddonItem[]): void {
  const pieces = (offer: AddonItem) => piecesOf(offer, currentCart())
  const passed = offers.find((one) => pieces(one) > Math.max(Number(one.max_qty), piecesOf(one, before)))
  if (!passed) return
  const [limit, count] = [passed.max_qty, pieces(passed)]
  const zh = `加購品限購${limit}件(現在${count}件)!`
  toast.error(t(zh, `Add-on items are limited to ${limit} pieces (now ${count} pieces)! `), 1000)
}

/**
 * Asks staff once whether to keep an add-on at its low price after the cart has fallen below the offer's threshold, perhaps
 * through a removed product or a new price.
 */
export async function checkAddOns(): Promise<void> {
  const lines = inCart()
  warnOfLimits(lines.map(([, offer]) => offer))
  // If an order has failed, the service may have placed a part of it, so its add-ons stay in the cart.
  const lost = unplacedOrder() ? [] : lines.filter(([key, offer]) => earned.includes(key) && !isReached(offer))
  // A new add-on whose threshold is reached counts as earned. If member prices then lower the total, staff are asked about it.
  earned = reached().filter((key) => earned.includes(key) || !(key in before))
  before = currentCart()
  if (!lost.length) return
  const names = lost.map(([, offer]) => t(...productNames(offer))).join(t('、', ', '))
  const question = t(
    `購物車已不符合加購條件：${names}。是否仍然以加購價出售？按「取消」會將其移除。`,
    `The cart is now too small for these add-ons: ${names}. Sell them at the add-on price anyway? “Cancel” removes them.`,
  )
  if (!(await agreedAllTheSame(question))) for (const [key] of lost) pos.removecart(key)
}

export const addOnsRows: Row[] = [['click', '.addtoclass_addon', on_addtoclass_addon_click]]
