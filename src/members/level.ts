import { type Html, html, putChanged } from '../lib/page/html.ts'
import { el, reveal } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { levelRate, sale } from '../sale/sale.ts'
import { clearDiscount, discountSlots } from '../sale/slots.ts'
import type { SaleType } from '../sale/types.ts'
import { levelLabels } from './member-panel.ts'

/** What a sale type has while staff give no discount themselves: what the member's level takes off, if anybody's. */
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

/** The level discount that a discount of the staff's own takes the place of; nothing where there is none. */
export function replacedLevel(type: SaleType): Html | undefined {
  if (!sale.member || !levelRate(type)) return undefined
  const [name, rate] = levelLabels(sale.member, levelRate(type))
  return html`${both('取代', 'instead of')} ${name} (${rate})`
}

/** Staff have typed it themselves. */
export function isTyped(type: SaleType): boolean {
  const { discount_type, 'discount-percent': value } = discountSlots.read(type)
  return ['0', '1'].includes(discount_type) && Number(value) > 0
}

/** The level goes, and what staff gave stays. */
export function takeLevel(type: SaleType): void {
  if (!isTyped(type)) clearDiscount(type)
}

/** Beside a discount that staff gave: what it replaces, and the way to take it off again. */
export function showReplaced(type: SaleType): void {
  const isOwn = isTyped(type)
  reveal(el(`discount_area_${type}`).querySelector('.remove_discount'), isOwn)
  putChanged(el(`discount_replaced_${type}`), html`${isOwn && replacedLevel(type)}`)
}
