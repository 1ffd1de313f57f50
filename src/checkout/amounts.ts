import { listed } from '../lib/lists.ts'
import { cents, now_currency_price } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { type Html, html, putChanged } from '../lib/page/html.ts'
import { el, placesOf, reveal, setText, show, tellFields } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { isTyped, showReplaced } from '../members/level.ts'
import { pos, type Row } from '../pos.ts'
import { items } from '../products/items.ts'
import { productNames } from '../products/names.ts'
import { couponName } from '../promotions/coupons.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import { currentSums, pointsOfOrder } from '../sale/cart-sums.ts'
import { pointsPerLine } from '../sale/points.ts'
import { changeSale, sale } from '../sale/sale.ts'
import { saleTypeNames } from '../sale/sale-types.ts'
import { type CouponSlot, couponSlots, discountSlots, saleTypes } from '../sale/slots.ts'
import type { SaleType } from '../sale/types.ts'
import { cutsFractionsOf } from '../settings/preferences.ts'
import { type Figures, type Outcome, rules, type Totals, totals } from './totals.ts'

/** How an order marks a discount and a coupon, depending on which of them is used. */
const marks: Record<Outcome, readonly [discount: object, coupon: object]> = {
  none: [{ discount_status: 1 }, {}],
  both: [{ discount_status: 1 }, { coupon_status: 1, choice_coupon_member: 2 }],
  won: [{ discount_status: 0 }, { coupon_status: 1, choice_coupon_member: 0 }],
  lost: [{ discount_status: 1 }, { coupon_status: 0, choice_coupon_member: 1 }],
  missed: [{ discount_status: 1 }, { coupon_status: 0 }],
}

const byType = <T>(value: (type: SaleType) => T) =>
  Object.fromEntries(saleTypes.map((type) => [type, value(type)])) as Record<SaleType, T>

const currentFigures = (): Figures => ({
  subtotal: currentSums().net.subtotal,
  sums: byType((type) => ({
    total: pos.get_cart_type_total(type),
    qty: pos.get_cart_type_qty(type),
    regular: pos.get_cart_type_total(type, 'nsp'),
    regularQty: pos.get_cart_type_qty(type, 'nsp'),
  })),
  lines: Object.values(currentCart()),
  discounts: byType(discountSlots.read),
  coupons: byType(couponSlots.read),
  otherFee: sale.otherFee,
  cutsFraction: cutsFractionsOf('orders'),
})

const money = (id: string, amount: unknown) => putChanged(el(id), now_currency_price(amount))

/** What a coupon is for, if not for all goods. */
function goodsOf({ with_sale, item_id_json }: CouponSlot): string {
  if (with_sale === '0') return t('非特定商品', 'regular priced items')
  if (with_sale !== '2') return ''
  const ids = new Set(listed<{ item_id: unknown }>(item_id_json).map(({ item_id }) => String(item_id)))
  const products = [...items.main.values()].filter(({ item_id }) => ids.has(String(item_id)))
  const names = new Set(products.map((product) => t(...productNames(product))))
  // A notice has no room for more.
  return names.size && names.size <= 5 ? [...names].join(t('、', ', ')) : t('指定商品', 'selected items')
}

function whyNot(type: SaleType, { outcomes, discount }: Totals): string | Html {
  const coupon = couponSlots.read(type)
  const { coupon_buyup, coupon_buyup_type } = coupon
  const isOfOtherTypes = currentSums().sold.qty > 0 && !pos.get_cart_type_qty(type)
  const goods = isOfOtherTypes ? t(...saleTypeNames[type]!) : goodsOf(coupon)
  const only = goods && t(`只適用於${goods}`, `Only for ${goods}`)
  if (outcomes[type] === 'lost' && discount[type])
    return t('不能與會員折扣同時使用', 'Cannot be used in conjunction with member discounts')
  // If no discount was in its way, the cart lacks the goods that it is for.
  if (outcomes[type] !== 'missed' || (only && !cents(coupon_buyup))) return only
  const pieces = t(`${coupon_buyup}件`, `${coupon_buyup} pcs`)
  const figure = coupon_buyup_type === '1' ? pieces : now_currency_price(coupon_buyup)
  return html`${t('需要買滿', 'You need to buy ')}${figure}${t('才能使用優惠券', ' to use the coupon')}${only && html`<br>${only}`}`
}

function showSlots(result: Totals): void {
  // An empty cart still shows the discounts that staff gave. Hidden, they would go to the next customer.
  const isEmpty = !hasGoods(currentCart())
  for (const type of saleTypes) {
    const outcome = result.outcomes[type]
    const [discount, coupon] = marks[outcome]
    discountSlots.write(type, { ...discount, discount_val: result.discount[type] })
    couponSlots.write(type, coupon)
    money(`cart_discount_${type}`, result.discount[type])
    money(`coupon_discount_${type}`, result.coupon_discount[type])
    // A typed discount that fits nothing in the cart stays in sight: it comes off the next product that it fits.
    show(`#discount_area_${type}`, result.discounted[type] || ((isEmpty || outcome !== 'won') && isTyped(type)))
    showReplaced(type)
    const counts = outcome === 'both' || outcome === 'won'
    reveal(el(`coupon_discount_${type}`).closest('.sum'), counts || (isEmpty && outcome !== 'none'))
  }
}

/** The points that the lines earn and cost, as texts for the screen and the customer display. */
export const points = () => ({
  earned: (pointsPerLine() ? currentSums().pointsEarned : 0).toFixed(1),
  spent: currentSums().pointsSpent.toFixed(1),
})

function showPoints(): void {
  const { earned, spent } = points()
  // Points for the whole order are at the top of the cart, so the sums hide them, but the checkout shows them. Some older sales
  // screens have no points for the whole order.
  const ofOrder = !pointsPerLine() && el('order_pt_get').isConnected
  for (const [name, value, listed] of [
    ['gpt', ofOrder ? pointsOfOrder().toFixed(1) : earned, earned],
    ['upt', spent, spent],
  ] as const) {
    setText(`.a${name}_val`, Number(value) > 0 ? value : '0')
    show(`#${name}_area`, Number(listed) > 0)
  }
}

/** All totals of the current sale. Older sales screens pass their own rules. */
export const add_up = (rule = rules): Totals => totals(currentFigures(), rule)

/**
 * Works out all totals of the sale again, and shows them. With `coupon_notice_type` 1, staff are told why a coupon
 * doesn't count.
 */
export function updateAmount(coupon_notice_type: 0 | 1 = 0): Totals {
  const result = pos.add_up()
  changeSale({ totals: result })
  if (coupon_notice_type) {
    const failed = saleTypes.filter((type) => result.outcomes[type] !== 'none' && !result.coupon_discount[type])
    for (const type of failed) {
      const why = whyNot(type, result)
      // Another coupon may have just been scanned.
      const name = t(...couponName(couponSlots.read(type).coupon_code))
      if (why) dialog.toast(html`${name}${t('：', ': ')}${why}`, 4000)
    }
  }
  showSlots(result)

  money('other_fee_html', result.otherFee)
  show('#other_fee_area', result.otherFee !== 0)
  money('discard_floor_html', -Number(result.dropped))
  show('#discard_floor_area', result.dropped !== '0')
  showPoints()

  tellFields({ savegrand_total: result.grand, discard_floor_val: result.dropped })
  for (const total of placesOf('.grand-total')) putChanged(total, now_currency_price(result.grand))
  // Totals may change at any time, so a search that staff are typing stays.
  if (document.activeElement?.id !== 'search_input') el('search_input').value = ''
  pos.show_payment()
  pos.mirror_cart()
  return result
}

/** The rounding changes the prices as well as the totals. */
function on_discard_floor_change(): void {
  changeSale({ rounding: undefined })
  pos.updateAmount()
  pos.update_cart()
}

export const amountsRows: Row[] = [['change', '#discard_floor', on_discard_floor_change]]
