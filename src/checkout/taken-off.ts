import { cents } from '../lib/money.ts'
import { isRegular } from '../sale/cart-sums.ts'
import { sale } from '../sale/sale.ts'
import { sharing } from '../sale/shares.ts'
import { couponSlots, discountSlots, saleTypes } from '../sale/slots.ts'
import type { Cart, CartLine, SaleType } from '../sale/types.ts'
import { isForRegular, listedGoods } from './totals.ts'

/** The goods that a coupon takes something off. */
function goodsOfCoupon(type: SaleType, goods: readonly CartLine[], sold: readonly CartLine[]): readonly CartLine[] {
  const coupon = couponSlots.read(type)
  if (coupon.discount_type === '2') return sold
  if (coupon.with_sale === '2') return listedGoods(coupon, sold)
  return coupon.with_sale === '0' ? goods.filter(isRegular) : goods
}

/**
 * How many cents are taken off each line of the current sale: its share of the discounts that count for it, and of the
 * cents that are cut off the total. The fee of a return is a charge on returned goods.
 */
export function takenOff(cart: Cart): Record<string, number> {
  const { discount, coupon_discount, grand, otherFee } = sale.totals!
  const lines = Object.values(cart)
  const sold = lines.filter(({ item_qty }) => item_qty > 0)
  const { paid, worth, takeOff } = sharing(lines)
  for (const type of saleTypes) {
    const goods = sold.filter(({ itemtype }) => String(itemtype) === type)
    takeOff(cents(discount[type]), isForRegular(discountSlots.read(type)) ? goods.filter(isRegular) : goods)
    takeOff(cents(coupon_discount[type]), goodsOfCoupon(type, goods, sold))
  }
  const returned = lines.find(({ item_qty }) => item_qty < 0)
  if (returned) paid.set(returned, paid.get(returned)! + cents(otherFee))
  takeOff(worth(lines) - cents(grand), sold)
  return Object.fromEntries(
    Object.entries(cart).map(([key, line]) => [key, cents(line.item_subtotal) - paid.get(line)!]),
  )
}
