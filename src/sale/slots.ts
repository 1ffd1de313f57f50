import { present } from '../lib/lists.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { sale } from './sale.ts'
import type { SaleType } from './types.ts'

export const saleTypes: readonly SaleType[] = ['0', '1', '2', '3']

/**
 * Each sale type has a slot for one discount and one for a coupon. The elements that show their amounts get the same
 * values as attributes, because the customer display receives those elements as they are.
 */
function slots<Name extends string>(
  of: 'discounts' | 'coupons',
  amountId: string,
  kindId: string,
  rateId: string,
  empty: Record<Name, string>,
) {
  return {
    /** The values of a slot, with the defaults for those never written. */
    read: (type: SaleType): Record<Name, string> => ({ ...empty, ...sale[of][type] }),
    /** Writes some values, and the row's two labels: the kind, and how much it takes off. */
    write(
      type: SaleType,
      values: Partial<Record<Name, string | number>>,
      kind?: string | Html,
      rate?: string | Html,
    ): void {
      const texts = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, String(value)]))
      sale[of] = { ...sale[of], [type]: { ...sale[of][type], ...texts } }
      for (const name in texts) el(`${amountId}_${type}`).setAttribute(name, texts[name]!)
      if (kind !== undefined) put(el(`${kindId}_${type}`), html`${kind}`)
      if (rate !== undefined) put(el(`${rateId}_${type}`), html`${rate}`)
    },
  }
}

export const discountSlots = slots('discounts', 'cart_discount', 'discount_text', 'discount_valtext', {
  /**
   * 0 percent typed by staff, 1 cash typed by staff, 2 member level chosen by staff, 3 member level that came with the
   * member.
   */
  discount_type: '3',
  /** The percent; of a cash discount, the amount. */
  'discount-percent': '0',
  /** 1: a percent of the lines that aren't at a special price. */
  discount_sp: '',
  /** 0: set aside, because an exclusive coupon is worth more. */
  discount_status: '0',
  /** Its amount in the last totals. */
  discount_val: '0',
})

export const couponSlots = slots('coupons', 'coupon_discount', 'coupon_code_text', 'coupon_discount_val', {
  /** Empty: there is no coupon. */
  coupon_code: '',
  coupon_id: '0',
  /** 0 percent, 1 cash, 2 percent of each unit, rounded to whole dollars. */
  discount_type: '0',
  discount_val: '0',
  /** 1 adds to the discount; 0: only the larger of the two counts. */
  with_vip: '1',
  /**
   * The goods that it counts for: 0 those at regular prices, 2 the products of `item_id_json`, else all of the sale
   * type.
   */
  with_sale: '',
  item_id_json: '',
  order_type: '',
  /** The member who owns the coupon, or the code that finds that member; 0 or empty: anybody may use it. */
  user_id: '0',
  coupon_buyup: '0',
  /** 1: the threshold counts pieces, else money. */
  coupon_buyup_type: '0',
  /** 1: it applied in the last totals. */
  coupon_status: '0',
  /** 2 both count, 1 the coupon lost to the discount, 0 it won. */
  choice_coupon_member: '2',
})

export type DiscountSlot = ReturnType<typeof discountSlots.read>
export type CouponSlot = ReturnType<typeof couponSlots.read>

/** Whether a coupon belongs to one member. */
export const isPersonal = (user_id: unknown): boolean => present(user_id) && String(user_id) !== '0'

export function clearDiscount(type: SaleType): void {
  const none = { discount_val: 0, 'discount-percent': 0, discount_type: 0, discount_status: 0 }
  discountSlots.write(type, none, '無優惠', '0% OFF')
}

/** Empties a coupon slot. `coupon_status` may stay: it says nothing without an amount and a member. */
export function clearCoupon(type: SaleType): void {
  const none = { discount_type: 0, discount_val: 0, with_vip: 0, with_sale: 0, coupon_buyup: 0 }
  couponSlots.write(
    type,
    { ...none, coupon_code: '', coupon_id: 0, user_id: 0, choice_coupon_member: 2 },
    '',
    '0 % OFF',
  )
}

/** A coupon is for one sale type only. Removes it from all others. */
export function keepCouponFor(order_type: SaleType, coupon_id: unknown): void {
  for (const type of saleTypes) {
    if (type !== String(order_type) && couponSlots.read(type).coupon_id === String(coupon_id)) clearCoupon(type)
  }
}
