import type { Fields, Value } from '../form.ts'
import { memberOfId } from '../members/members.ts'
import { stockRecord } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'
import { findOrder, soldAs, standing } from './order-book.ts'
import { appliedCoupons, isUsedBySale, linesOf, ordersOfSale, parsed, record, taken } from './orders.ts'

interface Offered {
  fields: Fields
  shop: Shop
  /** The cart that the sale's orders are made from, if the shop has seen it. */
  whole: Value | undefined
}

/** Unlike the page's own `cents`, this gives NaN for a wrong text instead of 0, so that the order is refused. */
const cents = (value: unknown): number => Math.round(Number(value) * 100)
const sum = (numbers: number[]): number => numbers.reduce((all, one) => all + one, 0)
const total = (lines: Value | undefined, field: string): number =>
  sum(linesOf(lines).map(([, line]) => cents(line[field] ?? 0)))

/** Each order of a sale has the total of the whole sale, but only one has the discounts and fees. */
function addsUp({ fields, shop, whole }: Offered): boolean {
  const { checkoutprice, cart_list, cs_id } = fields
  const orders = [fields, ...ordersOfSale(shop, fields).map((order) => order.fields)]
  if (orders.some((order) => order.checkoutprice !== checkoutprice)) return false
  const off = orders.map(
    ({ discount_info_array, coupon_discount_info_array, discard_floor_val, other_fee = 0 }) =>
      total(discount_info_array, 'discount_amount') +
      total(coupon_discount_info_array, 'coupon_discount_amount') +
      cents(discard_floor_val) -
      cents(other_fee),
  )
  const worth = total(whole ?? cart_list, 'item_subtotal') - sum(off)
  // The total may be rounded to ten cents.
  const [low, high] = [cents(checkoutprice) - 5, cents(checkoutprice) + 5]
  const ordered = new Set(orders.flatMap((order) => linesOf(order.cart_list).map(([key]) => key)))
  const isLast = whole ? linesOf(whole).every(([key]) => ordered.has(key)) : cs_id === '0'
  return !isLast || (worth <= high && (worth >= low || !whole))
}

/** Of each sale type, no more is taken off than its goods cost. */
const takesTooMuchOff = ({ fields, whole }: Offered): boolean =>
  linesOf(fields.discount_info_array).some(([type, { discount_amount }]) => {
    const sold = linesOf(whole).filter(([, line]) => line.itemtype === type && Number(line.item_subtotal) > 0)
    const coupon = linesOf(fields.coupon_discount_info_array).find(([other]) => other === type)?.[1]
    const off = cents(discount_amount) + cents(coupon?.coupon_discount_amount ?? 0)
    return !!whole && off > total(Object.fromEntries(sold) as never, 'item_subtotal')
  })

function isValid(
  { fields, shop }: Offered,
  type: string,
  { coupon_id, coupon_code, coupon_discount_type, coupon_disval, with_sale }: Record<string, string>,
): boolean {
  const coupon = shop.kept.coupons.find((one) => one.coupon_id === coupon_id && one.coupon_code === coupon_code)
  const isUsedUp = Number(coupon?.total_coupon_time) >= Number(coupon?.coupon_time)
  if (!coupon || (isUsedUp && !isUsedBySale(shop, fields, coupon_id))) return false
  const terms = [coupon.order_type, coupon.coupon_type, coupon.coupon_val, coupon.with_sale].join()
  return (
    ['0', fields.mem_id].includes(String(coupon.user_id)) &&
    terms === [type, coupon_discount_type, coupon_disval, with_sale].join()
  )
}

/** The reasons to refuse an order, in the order in which they are checked. */
export const objections: [against: (offered: Offered) => boolean, zh: string, en: string][] = [
  [({ fields }) => !linesOf(fields.cart_list).length, '訂單沒有商品', 'The order has no goods'],
  [
    ({ fields, shop }) => [...taken(fields.cart_list).keys()].some((id) => !stockRecord(shop, id)),
    '訂單有未知商品',
    'The order has goods that the shop does not know',
  ],
  [
    ({ fields, shop }) => !['', '0'].includes(String(fields.mem_id)) && !memberOfId(shop, fields.mem_id),
    '沒有此會員',
    'The shop does not know this member',
  ],
  [
    ({ fields }) =>
      linesOf(fields.cart_list).some(
        ([, { item_price, item_qty, item_subtotal }]) =>
          !Number(item_qty) || cents(item_price) * Number(item_qty) !== cents(item_subtotal),
      ),
    '商品小計不正確',
    'A line does not add up',
  ],
  [
    ({ fields, shop, whole }) => {
      const returns = linesOf(whole ?? fields.cart_list).some(([, { item_qty }]) => Number(item_qty) < 0)
      const isKnown = !!findOrder(shop, fields.return_order_id)
      // Every order of an exchange names the order that goods come back from, even if it has no returned goods itself.
      return returns ? !isKnown : isKnown && !!whole
    },
    '沒有退貨的訂單',
    'The returned goods belong to no order',
  ],
  [
    ({ fields, shop }) => {
      const order = findOrder(shop, fields.return_order_id)
      const back = linesOf(fields.cart_list).filter(([, { item_qty }]) => Number(item_qty) < 0)
      return back.some(([key, returned]) => {
        const { item_qty, item_price } = returned
        const [sold, line] = soldAs(order!, key, returned) ?? []
        const left = Number(line?.item_qty) - (standing(order!).returned[sold!] ?? 0)
        // Sales screens without `other_fee` refund what was paid for the goods, which may be less than their price.
        const isPrice = cents(item_price) === cents(line?.item_price)
        const isLess = fields.other_fee === undefined && cents(item_price) < cents(line?.item_price)
        return !line || -Number(item_qty) > left || !(isPrice || isLess)
      })
    },
    '退貨與訂單不符',
    'The returned goods are not what was sold',
  ],
  [takesTooMuchOff, '折扣多於商品金額', 'More is taken off than the goods cost'],
  [(offered) => !addsUp(offered), '訂單總額不正確', 'The total does not add up'],
  [
    ({ fields: { pay_array, checkoutprice } }) => {
      const paid = record(pay_array)
      const more = sum(Object.values(paid).map(cents)) - cents(checkoutprice)
      // More than the total may be paid on the terminal, if staff agreed, and by credit, which some screens can't refund.
      const most = cents(paid.澳門通支付平台 ?? 0) + cents(paid.現金購物禮券 ?? 0)
      return !linesOf(pay_array).length || !(more >= 0 && more <= most)
    },
    '付款與訂單總額不符',
    'The payments do not add up to the total',
  ],
  [
    ({ fields: { pay_array, voucher_array, setrand }, shop }) => {
      const payments = Object.entries(parsed(voucher_array))
      const known = payments.every(([number, amount]) => {
        const credit = shop.kept.credits[number]
        return credit && cents(credit.amount) === cents(amount) && [undefined, setrand].includes(credit.spent)
      })
      const paid = sum(payments.map(([, amount]) => cents(amount)))
      return !known || paid !== cents(record(pay_array).現金購物禮券 ?? 0)
    },
    '購物金付款不正確',
    'The payment by stored credit is not known',
  ],
  [
    ({ fields: { pay_array, use_macaupass_ecr_payment_array, offline_val } }) => {
      // An uploaded order doesn't tell what the terminal did.
      if (offline_val === '1') return false
      const payments = Object.values(parsed(use_macaupass_ecr_payment_array)).flatMap((list) => Object.values(list))
      return sum(payments.map(cents)) !== cents(record(pay_array).澳門通支付平台 ?? 0)
    },
    '終端機付款不正確',
    'The payments by terminal do not add up',
  ],
  [
    (offered) => appliedCoupons(offered.fields).some(([type, coupon]) => !isValid(offered, type, coupon)),
    '優惠券無效',
    'A coupon is not valid',
  ],
  [
    ({ fields, whole }) => !!whole && total(whole, 'item_ptu_total') !== cents(fields.order_pt_use),
    '使用積分不正確',
    'The points spent do not add up',
  ],
  [
    // The sale's first order has spent the points for all its orders.
    ({ fields, shop }) =>
      !ordersOfSale(shop, fields).length &&
      Number(fields.order_pt_use) > (memberOfId(shop, fields.mem_id)?.points ?? 0),
    '會員積分不足',
    'The member has too few points',
  ],
]

/** Why an order can't be taken. */
export function objection(offered: Offered): string | undefined {
  const found = objections.find(([against]) => against(offered))
  return found && `${found[1]}\n${found[2]}`
}
