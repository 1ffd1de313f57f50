import { html, icon, putList } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { changeCart, isGift, without } from '../sale/cart.ts'
import { paidWithPoints } from '../sale/points.ts'
import { withoutUnpaid } from '../sale/refused.ts'
import { memberId } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { GiftRule } from '../sale/types.ts'
import { type Gifts, giftLines } from './gifts.ts'

let asked = false

/** Grants a rule's gifts. The rules that a cart reaches come one after another; the last one's gifts come with all. */
export function add_store_discount_product(rule: GiftRule, sets: number): void {
  store.set('discount_product_list', { ...store.get('discount_product_list'), [rule.id]: sets })
  if (asked) return
  asked = true
  queueMicrotask(() => {
    asked = false
    add_discount_product()
  })
}

/** Asks what the granted rules give, each as many times as `sets` says. */
export const ask_for_gifts = (sets: Record<string, number>): Promise<Reply<Gifts>> =>
  service.post<Gifts>('add_store_discount_product', {
    now_domain: location.hostname,
    discount_product_list: sets,
    user_id: memberId(),
    store_id: store.get('store_id'),
  })

/** An answer counts while nobody has asked anew or taken the gifts back. */
let wanted = 0

async function renew(): Promise<void> {
  const mine = ++wanted
  const sets = store.get('discount_product_list')
  const reply = await pos.ask_for_gifts(sets)
  if (mine !== wanted) return
  if (reply.lost) pos.ask_prices_again()
  changeCart((cart) => {
    const goods = without(cart, isGift)
    // Without an answer there are no gifts: nobody knows whether the old ones are still earned.
    const gifts = reply.ok ? giftLines(reply as Gifts, sets, pos.warehouse_cart_qty(goods)) : {}
    const next = Object.keys(gifts).length ? { ...goods, ...gifts } : goods
    return JSON.stringify(next) === JSON.stringify(cart) ? cart : next
  })
}

/** Puts the granted gifts in the place of those that the cart holds. */
export const add_discount_product = (): Promise<void> => saleWork.add(renew())

/** Takes the gifts out of the cart; type 1 the lines paid with points too. */
export function remove_discount_product(type: 0 | 1 = 0): void {
  wanted++
  changeCart((cart) => withoutUnpaid(cart, (line) => isGift(line) || (type === 1 && paidWithPoints(line))))
}

/**
 * Offers other gifts for each rule that heads a group. Where no rule is reached, there are no gifts. An open choice
 * counts on what the cart came to before.
 */
export function show_discount_product_html(rules?: readonly GiftRule[] | null): void {
  modal.close('discount_product_list')
  const chip = ({ id, title }: GiftRule) =>
    html`<button class="chip change_discount_product" data-parents_id="${id}">${icon('gift')}${title} ${both('更換贈送', 'Change gift')}</button>`
  const heads = (rules || []).filter(({ parents_id }) => Number(parents_id) === 1)
  putList(el('show_discount_product_html'), heads.map(chip))
  if (!rules?.length) pos.remove_discount_product()
}
