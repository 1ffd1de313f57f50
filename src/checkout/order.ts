import { amount, cents } from '../lib/money.ts'
import { el } from '../lib/page.ts'
import type { Fields } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { couponSlots, discountSlots, saleTypes } from '../sale/slots.ts'
import type { Cart, CartLine, SaleType } from '../sale/types.ts'

const textOf = (id: string): string => el(id).textContent ?? ''
const fieldOf = (id: string): string => el(id).value
/** Money taken elsewhere travels as the text of its record, and as an empty one when there is none. */
const record = (value: object): string => (Object.keys(value).length ? JSON.stringify(value) : '')
const byType = (value: (type: SaleType) => object) => Object.fromEntries(saleTypes.map((type) => [type, value(type)]))

function discountInfo(type: SaleType): object {
  const slot = discountSlots.read(type)
  if (slot.discount_status !== '1') return { discount_amount: 0, discount_type: '', disval: 0 }
  return { discount_amount: slot.discount_val, discount_type: slot.discount_type, disval: slot['discount-percent'] }
}

function couponInfo(type: SaleType): object {
  const slot = couponSlots.read(type)
  const counts = slot.coupon_status === '1'
  return {
    coupon_code: counts ? slot.coupon_code : '',
    coupon_discount_amount: store.get('coupon_discount')[type],
    coupon_id: counts ? slot.coupon_id : '',
    choice_coupon_member: counts ? slot.choice_coupon_member : 2,
    coupon_discount_type: counts ? slot.discount_type : '',
    coupon_disval: counts ? slot.discount_val : '',
    with_sale: counts ? slot.with_sale : '',
  }
}

/** The fields of an order as the sale on the page gives them, in their order; `cart_list` and `cs_id` are each group's own. */
export function readOrder(setrand: string): Fields {
  const returns = Object.values(store.get('show_cart_data')).some(({ item_qty }) => item_qty < 0)
  return {
    shop_id: store.get('shop_id'),
    setshop: fieldOf('setshop'),
    checkoutprice: textOf('checkoutprice'),
    discard_floor_val: fieldOf('discard_floor_val'),
    discard_floor: fieldOf('discard_floor'),
    pay_array: store.get('pay_array'),
    voucher_array: record(store.get('voucher_array')),
    use_macaupass_ecr_payment_array: record(store.get('use_macaupass_ecr_payment_array')),
    cart_list: {},
    subdomain: 'pos',
    setrand,
    staffmail: store.get('my_email'),
    mem_id: fieldOf('mem_id'),
    mem_name: textOf('mem_name'),
    mem_email: fieldOf('mememail'),
    mem_tel: textOf('mem_tel'),
    lv_name: textOf('lv_name'),
    lv_off: textOf('lv_off'),
    sel_eco: fieldOf('sel_eco'),
    setshiptel: textOf('setshiptel'),
    warehouse_id: store.get('warehouse_id'),
    discount_info_array: byType(discountInfo),
    coupon_discount_info_array: byType(couponInfo),
    return_order_id: returns ? fieldOf('return_order_id') : '0',
    order_pt_get: fieldOf('order_pt_get_val'),
    order_pt_use: fieldOf('order_pt_use_val'),
    other_fee: fieldOf('other_fee_val'),
    drawer_id: fieldOf('drawer_id'),
    cs_id: '0',
    payment_cost: fieldOf('payment_cost'),
  }
}

/** Each consignor's lines, the shop's own (0) first. */
export function groupByConsignor(cart: Cart): [cs_id: string, lines: Cart][] {
  const lines = Object.entries(cart).map(([key, line]) => ({ key, line, cs_id: Number(line.cs_id) || 0 }))
  const consignors = [...new Set(lines.map(({ cs_id }) => cs_id))].sort((a, b) => a - b)
  return consignors.map((id) => [
    String(id),
    Object.fromEntries(lines.filter(({ cs_id }) => cs_id === id).map(({ key, line }) => [key, line])),
  ])
}

/** The order of one consignor's lines. Each carries the whole sale's amounts and payments; the shop's own has the discounts. */
export const buildCheckout = (order: Fields, cs_id: string, cart_list: Cart): Fields => ({
  ...order,
  cart_list,
  cs_id,
  ...(cs_id !== '0' && { lv_name: '', lv_off: '', discount_info_array: {}, coupon_discount_info_array: {} }),
})

/** The line with fewer pieces, and its share of the amounts and points. */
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

/** What a cart holds beyond the lines sold: a code may have been scanned while their order was on its way. */
export function withoutSold(cart: Cart, sold: Cart): Cart {
  const left: Cart = {}
  for (const [key, line] of Object.entries(cart)) {
    const item_qty = line.item_qty - (sold[key]?.item_qty ?? 0)
    if (!(key in sold)) left[key] = line
    else if (item_qty) left[key] = reduced(line, item_qty)
  }
  return left
}
