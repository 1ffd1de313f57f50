import { unedited } from '../cart/cart-line.ts'
import { amount, cents, sumAmounts } from '../lib/money.ts'
import { el } from '../lib/page/page.ts'
import type { Fields } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { items } from '../products/items.ts'
import { hasGoods } from '../sale/cart.ts'
import { currentSums, pointsOfOrder } from '../sale/cart-sums.ts'
import { priceList } from '../sale/price-list.ts'
import { levelName, memberId, type Sale, sale } from '../sale/sale.ts'
import { couponSlots, discountSlots, saleTypes } from '../sale/slots.ts'
import type { Cart, CartLine, SaleType } from '../sale/types.ts'
import { rounding } from '../settings/preferences.ts'
import { sumPayments } from '../terminal/replies.ts'
import { credit, giftCertificate, isUnknown, terminal } from './payment.ts'

const fieldOf = (id: string): string => el(id).value
/** Credit and terminal payments are sent as JSON text, or as an empty text if there are none. */
const record = (value: object): string => (Object.keys(value).length ? JSON.stringify(value) : '')
const byType = (value: (type: SaleType) => object) => Object.fromEntries(saleTypes.map((type) => [type, value(type)]))

function discountInfo(type: SaleType): object {
  const slot = discountSlots.read(type)
  if (slot.discount_status !== '1') return { discount_amount: 0, discount_type: '', disval: 0 }
  return { discount_amount: slot.discount_val, discount_type: slot.discount_type, disval: slot['discount-percent'] }
}

function couponInfo(type: SaleType): object {
  const slot = couponSlots.read(type)
  const coupon_discount_amount = sale.totals?.coupon_discount[type] ?? 0
  // A coupon that takes nothing off must not be used up.
  const counts = slot.coupon_status === '1' && coupon_discount_amount > 0
  return {
    coupon_code: counts ? slot.coupon_code : '',
    coupon_discount_amount,
    coupon_id: counts ? slot.coupon_id : '',
    choice_coupon_member: counts ? slot.choice_coupon_member : 2,
    coupon_discount_type: counts ? slot.discount_type : '',
    coupon_disval: counts ? slot.discount_val : '',
    with_sale: counts ? slot.with_sale : '',
  }
}

const buyer = ({ member, takeAway }: Sale) => ({
  mem_id: memberId(),
  mem_name: member ? (member.info_name ?? '') : takeAway ? '外賣' : 'Walk in',
  mem_email: member?.email ?? '',
  mem_tel: member?.username ?? '',
  lv_name: member ? levelName(member) : '客戶',
  lv_off: String(member?.lv_off0 ?? 0),
})

/**
 * How the sale is paid. Credit whose payment number is unknown is sent as a gift certificate. A coupon from the terminal is
 * sent at its full value, even if the goods cost less.
 */
function payments(): Fields {
  const atTerminal = sumPayments(store.get('use_macaupass_ecr_payment_array'))
  const pay_array: Record<string, string> = {
    ...store.get('pay_array'),
    ...(atTerminal && { [terminal]: String(atTerminal) }),
  }
  const credits = Object.entries(store.get('voucher_array'))
  const known = credits.filter(([number]) => !isUnknown(number))
  const unknown = credits.filter(([number]) => isUnknown(number))
  const voucher_array = record(Object.fromEntries(known))
  if (!unknown.length) return { pay_array, voucher_array }
  const sum = (payments: typeof credits) => sumAmounts(payments.map(([, paid]) => paid))
  const { [credit]: _, [giftCertificate]: certificates, ...others } = pay_array
  const rest = { [giftCertificate]: String(sumAmounts([certificates, sum(unknown)])), ...others }
  return { pay_array: known.length ? { [credit]: String(sum(known)), ...rest } : rest, voucher_array }
}

/** The fields of an order, in the sequence in which they are sent. `cart_list` and `cs_id` are filled in for each consignor. */
export const orderFields = (setrand: string): Fields => ({
  shop_id: store.get('shop_id'),
  setshop: priceList(),
  checkoutprice: Number(sale.totals?.grand).toFixed(2),
  discard_floor_val: sale.totals?.dropped,
  discard_floor: rounding(),
  ...payments(),
  use_macaupass_ecr_payment_array: record(store.get('use_macaupass_ecr_payment_array')),
  cart_list: {},
  subdomain: 'pos',
  setrand,
  staffmail: store.get('my_email'),
  ...buyer(sale),
  sel_eco: fieldOf('sel_eco'),
  setshiptel: sale.pickupPhone,
  warehouse_id: store.get('warehouse_id'),
  discount_info_array: byType(discountInfo),
  coupon_discount_info_array: byType(couponInfo),
  return_order_id: currentSums().returns ? sale.returnOf : '0',
  order_pt_get: pointsOfOrder(),
  order_pt_use: currentSums().pointsUsed,
  other_fee: sale.otherFee,
  drawer_id: fieldOf('drawer_id'),
  cs_id: '0',
  payment_cost: fieldOf('payment_cost'),
})

/**
 * Groups the lines by consignor, or by the consignor's box in the shop. The shop's own goods (0) come first, and a group of
 * gifts last: the first order has the discounts, and gifts have no price to take them off.
 */
export function groupLines(cart: Cart, by: 'cs_id' | 'box_id'): [number: string, lines: Cart][] {
  const lines = Object.entries(cart).map(([key, line]) => ({ key, line, number: Number(line[by]) || 0 }))
  const numbers = [...new Set(lines.map(({ number }) => number))].sort((a, b) => a - b)
  const groups = numbers.map((one): [string, Cart] => [
    String(one),
    Object.fromEntries(lines.filter(({ number }) => number === one).map(({ key, line }) => [key, line])),
  ])
  return groups.sort(([, one], [, other]) => Number(hasGoods(other)) - Number(hasGoods(one)))
}

/** What an order is known by while staff look for it: its place changes once another one is found. */
export const goodsIn = (lines: Cart): string => Object.keys(lines).join(' ')

/** Only the first order of a sale has its discounts, coupons and fee. The other orders have these empty values. */
const once = {
  ...{ lv_name: '', lv_off: '', discount_info_array: {}, coupon_discount_info_array: {} },
  ...{ other_fee: '0', discard_floor_val: '0' },
}

/** The order for one consignor's goods, with the total and payments of the whole sale. Only the first order has the discounts. */
export const partOf = (order: Fields, at: number): Fields => (at ? { ...order, ...once } : order)

/** The line with fewer pieces, and the amounts and points for them. */
function reduced(line: CartLine, item_qty: number): CartLine {
  const item_pt_total = Math.trunc((line.item_pt_total * item_qty) / line.item_qty)
  return {
    ...line,
    item_qty,
    item_subtotal: amount(cents(line.item_price) * item_qty),
    item_subototal: amount(cents(line.item_o_price) * item_qty),
    item_ptu_total: amount(cents(line.item_ptu) * item_qty),
    item_pt: item_pt_total,
    item_pt_total,
  }
}

/**
 * The cart without the goods that were sold. Pieces that were scanned while the order was on its way are for the next
 * customer, without the price or remark that staff typed for the last one.
 */
export function withoutSold(cart: Cart, sold: Cart): Cart {
  const left: Record<string, CartLine> = {}
  for (const [key, line] of Object.entries(cart)) {
    const item_qty = line.item_qty - (sold[key]?.item_qty ?? 0)
    if (!(key in sold)) left[key] = line
    // The rest stays if it has the line's sign: returned goods count below 0, and a gift may have shrunk since it was ordered.
    else if (item_qty * line.item_qty > 0) {
      const own = key.startsWith('A-') ? unedited(line, items.main.get(line.stock_id)) : line
      left[key] = { ...reduced(own, item_qty), arr_date: sale.arrivals[key] ?? line.arr_date }
    }
  }
  return left
}
