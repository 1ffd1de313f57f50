import { type Html, html, putChanged } from '../lib/page/html.ts'
import { el, reveal } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { levelRate, sale } from '../sale/sale.ts'
import { clearDiscount, discountSlots, saleTypes } from '../sale/slots.ts'
import type { SaleType } from '../sale/types.ts'
import { levelLabels } from './member-panel.ts'

/** Sets the level discount of a sale type, such as pre-sale. Without a member, there is none. */
export function giveLevel(type: SaleType): void {
  const { member } = sale
  if (!member) {
    clearDiscount(type)
    return
  }
  const rate = member[`lv_off${type}`]
  const values = { 'discount-percent': rate, discount_type: 3, discount_status: 1 }
  discountSlots.write(type, values, ...levelLabels(member, rate))
}

/** The level discount that a typed one replaces; undefined if there is none. */
export function replacedLevel(type: SaleType): Html | undefined {
  if (!sale.member || !levelRate(type)) return undefined
  const [name, rate] = levelLabels(sale.member, levelRate(type))
  return html`${both('取代', 'instead of')} ${name} (${rate})`
}

/** Whether staff have typed the discount themselves. A typed 0 only counts for a member: it replaces the level discount. */
export function isTyped(type: SaleType): boolean {
  const { discount_type, 'discount-percent': value } = discountSlots.read(type)
  return ['0', '1'].includes(discount_type) && (!!sale.member || Number(value) > 0)
}

/** Gives the discounts of the member's level as it is now. Those that staff have typed stay. */
export function renewLevel(): void {
  for (const type of saleTypes) if (!isTyped(type)) giveLevel(type)
}

/** Removes the level discount. One that staff have typed stays. */
export function removeLevelDiscount(type: SaleType): void {
  if (!isTyped(type)) clearDiscount(type)
}

/** Shows beside a typed discount which level discount it replaces, and the button to remove it. */
export function showReplaced(type: SaleType): void {
  const isOwn = isTyped(type)
  reveal(el(`discount_area_${type}`).querySelector('.remove_discount'), isOwn)
  putChanged(el(`discount_replaced_${type}`), html`${isOwn && replacedLevel(type)}`)
}
