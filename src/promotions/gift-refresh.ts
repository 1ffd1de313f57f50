import { mentionOldPrices } from '../cart/update-cart.ts'
import { html, icon, putList } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { newest } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { productNames } from '../products/names.ts'
import { changeCart, currentCart, isGift, without } from '../sale/cart.ts'
import { paidWithPoints } from '../sale/points.ts'
import { memberId } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { GiftRule } from '../sale/types.ts'
import { withoutUnpaid } from '../sale/unplaced.ts'
import { type Gifts, giftLines } from './gifts.ts'

let asked = false

/** Stores a rule that the cart has reached. A moment later, one request asks for the gifts of all reached rules. */
export function add_store_discount_product(rule: GiftRule, sets: number): void {
  store.set('discount_product_list', { ...store.get('discount_product_list'), [rule.id]: sets })
  if (asked) return
  asked = true
  queueMicrotask(() => {
    asked = false
    add_discount_product()
  })
}

/** Asks for the gifts of the reached rules. `sets` tells how many times each rule was reached. */
export const ask_for_gifts = (sets: Record<string, number>): Promise<Reply<Gifts>> =>
  service.post<Gifts>(
    'add_store_discount_product',
    {
      now_domain: location.hostname,
      discount_product_list: sets,
      user_id: memberId(),
      store_id: store.get('store_id'),
    },
    { quiet: true },
  )

/** Names the chosen gifts that didn't come, as the shop has too few of them. */
function tellMissing(reply: Gifts, sets: Record<string, number>): void {
  const chosen = Object.entries(giftLines({ ...reply, evenShort: true }, sets, {}))
  const missing = chosen.flatMap(([key, gift]) => (key in currentCart() ? [] : t(...productNames(gift))))
  const names = missing.join(t('、', ', '))
  if (names) toast.warning(t(`贈品庫存不足：${names}`, `Not enough of this gift in stock: ${names}`), 5000)
}

async function renew(isChosen: boolean): Promise<void> {
  const isNewest = newest('gifts')
  const sets = store.get('discount_product_list')
  const reply = await pos.ask_for_gifts(sets)
  if (!isNewest()) return
  if (reply.lost) {
    pos.ask_prices_again()
    mentionOldPrices()
  }
  changeCart((cart) => {
    const goods = without(cart, isGift)
    // Without an answer, there are no gifts: the old ones may no longer be earned.
    const gifts = reply.ok ? giftLines(reply as Gifts, sets, pos.warehouse_cart_qty(goods)) : {}
    const next = Object.keys(gifts).length ? { ...goods, ...gifts } : goods
    return JSON.stringify(next) === JSON.stringify(cart) ? cart : next
  })
  if (isChosen && reply.ok) tellMissing(reply as Gifts, sets)
}

/** Replaces the gifts in the cart by those that it has earned now, or that staff have chosen. */
export const add_discount_product = (isChosen = false): Promise<void> => saleWork.add(renew(isChosen))

/** Removes the gifts. With type 1, lines paid with points go as well, and staff are told which. */
export function remove_discount_product(type: 0 | 1 = 0): void {
  // Gifts that are still asked for must not come any more.
  newest('gifts')
  const before = currentCart()
  changeCart((cart) => withoutUnpaid(cart, (line) => isGift(line) || (type === 1 && paidWithPoints(line))))
  const gone = Object.keys(before).filter((key) => !isGift(before[key]!) && !(key in currentCart()))
  if (!gone.length) return
  const names = gone.map((key) => t(...productNames(before[key]!))).join(t('、', ', '))
  toast.warning(
    t(`以積分換購的商品已移除：${names}`, `Removed, as a member pays for them with points: ${names}`),
    10_000,
  )
}

/**
 * Shows a button to change the gifts for each group of reached rules. If no rule is reached, removes all gifts. An open
 * dialog is closed, since it counts with the cart as it was.
 */
export function show_discount_product_html(rules?: readonly GiftRule[] | null): void {
  modal.close('discount_product_list')
  const chip = ({ id, title }: GiftRule) =>
    html`<button class="chip change_discount_product" data-parents_id="${id}">${icon('gift')}${title} ${both('更換贈送', 'Change gift')}</button>`
  const heads = (rules || []).filter(({ parents_id }) => Number(parents_id) === 1)
  putList(el('show_discount_product_html'), heads.map(chip))
  if (!rules?.length) pos.remove_discount_product()
}
