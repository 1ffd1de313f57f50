/*
 * Checks a sale's order against the shop's records and then enters it there. `objection` goes
 * through a fixed list of checks and changes nothing; `take` then lowers the stock, counts the
 * coupons, settles points and stored credits, and appends the order to `shop.kept.orders`. `take`
 * repeats none of the checks and relies on the coupons and credits being found, so `objection` has
 * to come first and give no reason. Several orders can belong to one sale and then share its
 * `setrand`, which keeps points and credits from counting twice.
 */
import { changeStock, stockRecord } from './catalogue.ts'
import { text } from './command.ts'
import type { Fields, Value } from './form.ts'
import type { Member } from './members.ts'
import type { Shop } from './shop.ts'

export interface Order {
  order_no: string
  order_date: string
  /** What was sent, except who sent it. */
  fields: Fields
}

/**
 * A missing value or a plain string becomes an empty record, so a lookup gives undefined and a
 * loop does nothing.
 */
const record = (value: Value | undefined) => (value && typeof value === 'object' ? value : {}) as Record<string, Value>
const parsed = (value: Value | undefined): Record<string, string> => JSON.parse(text(value) || '{}')
/**
 * Amounts are compared as whole cents, since fractions don't multiply exactly: 19.99 * 100 falls
 * just short of 1999, and rounding mends it.
 */
const cents = (value: unknown): number => Math.round(Number(value) * 100)
const sum = (numbers: number[]): number => numbers.reduce((all, one) => all + one, 0)

/** The lines of a cart, with their keys. */
export const linesOf = (cart: Value | undefined): [key: string, line: Record<string, string>][] =>
  Object.entries(record(cart)) as never

/** What a cart takes from each stock: its lines, and the parts of its packages. */
export function taken(cart: Value | undefined): Map<string, number> {
  // Lines with the same stock add up, so the stock is judged by the whole quantity and not line by
  // line.
  const stocks = new Map<string, number>()
  const take = (id = '', quantity = 0) => stocks.set(id, (stocks.get(id) ?? 0) + quantity)
  for (const [, line] of linesOf(cart)) {
    take(line.stock_id, Number(line.item_qty))
    // A part's quantity is for one package: 2 packages with 3 of a part each take 6 of that part,
    // besides 2 of the package's own stock.
    for (const [id, part] of linesOf(line.package_items)) take(id, Number(part.item_qty) * Number(line.item_qty))
  }
  return stocks
}

const memberOf = (shop: Shop, { mem_id }: Fields): Member | undefined =>
  shop.kept.members.find(({ id }) => id === mem_id)

/**
 * A discount without a code is no coupon to check or count as used, though `worth` still subtracts
 * it.
 */
const appliedCoupons = ({ coupon_discount_info_array }: Fields) =>
  linesOf(coupon_discount_info_array).filter(([, { coupon_code }]) => coupon_code)

/** What the whole sale comes to by its own account. The discounts travel with the shop's own goods alone. */
function worth(cart: Value | undefined, fields: Fields): number {
  const off = (name: string, amount: string) => sum(linesOf(fields[name]).map(([, one]) => cents(one[amount])))
  return (
    sum(linesOf(cart).map(([, line]) => cents(line.item_subtotal))) -
    off('discount_info_array', 'discount_amount') -
    off('coupon_discount_info_array', 'coupon_discount_amount') +
    cents(fields.other_fee) -
    cents(fields.discard_floor_val)
  )
}

/** What speaks against an order, in the order in which it's looked at. */
const objections: [
  against: (fields: Fields, shop: Shop, whole: Value | undefined) => boolean,
  zh: string,
  en: string,
][] = [
  [({ cart_list }) => !linesOf(cart_list).length, '訂單沒有商品', 'The order has no goods'],
  [
    ({ cart_list }, shop) => [...taken(cart_list).keys()].some((id) => !stockRecord(shop, id)),
    '訂單有未知商品',
    'The order has goods that the shop does not know',
  ],
  [
    ({ cart_list }) =>
      linesOf(cart_list).some(
        ([, { item_price, item_qty, item_subtotal }]) =>
          !Number(item_qty) || cents(item_price) * Number(item_qty) !== cents(item_subtotal),
      ),
    '商品小計不正確',
    'A line does not add up',
  ],
  [
    (fields, _, whole) => fields.cs_id === '0' && Math.abs(worth(whole, fields) - cents(fields.checkoutprice)) >= 10,
    '訂單總額不正確',
    'The total does not add up',
  ],
  [
    ({ pay_array, checkoutprice }) =>
      !linesOf(pay_array).length || sum(Object.values(record(pay_array)).map(cents)) !== cents(checkoutprice),
    '付款與訂單總額不符',
    'The payments do not add up to the total',
  ],
  [
    ({ pay_array, voucher_array, setrand }, shop) => {
      const payments = Object.entries(parsed(voucher_array))
      const known = payments.every(([number, amount]) => {
        // A credit already spent by this same sale still passes, because a second order of the
        // sale may name it again after `take` has marked it.
        const credit = shop.kept.credits[number]
        return credit && cents(credit.amount) === cents(amount) && [undefined, setrand].includes(credit.spent)
      })
      const paid = sum(payments.map(([, amount]) => cents(amount)))
      // This holds both ways: credits without a matching payment are refused, and so is such a
      // payment without credits.
      return !known || paid !== cents(record(pay_array).現金購物禮券 ?? 0)
    },
    '購物金付款不正確',
    'The payment by stored credit is not known',
  ],
  [
    ({ pay_array, use_macaupass_ecr_payment_array }) => {
      // The amounts lie two levels deep: {"a": {"x": "10"}, "b": {"y": "5"}} comes to 15.
      const payments = Object.values(parsed(use_macaupass_ecr_payment_array)).flatMap((list) => Object.values(list))
      return sum(payments.map(cents)) !== cents(record(pay_array).澳門通支付平台 ?? 0)
    },
    '終端機付款不正確',
    'The payments by terminal do not add up',
  ],
  [
    (fields, shop) =>
      appliedCoupons(fields).some(([, { coupon_id, coupon_code }]) => {
        const coupon = shop.kept.coupons.find((one) => one.coupon_id === coupon_id && one.coupon_code === coupon_code)
        // For an unknown coupon both sides are NaN and this is false, so the test for a missing
        // coupon has to stand beside it.
        const used = Number(coupon?.total_coupon_time) >= Number(coupon?.coupon_time)
        return !coupon || used || !['0', fields.mem_id].includes(String(coupon.user_id))
      }),
    '優惠券無效',
    'A coupon is not valid',
  ],
  [
    (fields, shop) => Number(fields.order_pt_use) > (memberOf(shop, fields)?.points ?? 0),
    '會員積分不足',
    'The member has too few points',
  ],
]

/** Why an order can't be taken. `whole` is the cart that the sale's orders were made from. */
export function objection(shop: Shop, fields: Fields, whole: Value | undefined): string | undefined {
  // The search stops at the first check that fails, so the order of the list decides which reason
  // is told.
  const found = objections.find(([against]) => against(fields, shop, whole))
  return found && `${found[1]}\n${found[2]}`
}

/** Takes an order: the goods leave the stock, and what the whole sale earns and spends counts once. */
export function take(shop: Shop, fields: Fields): Order {
  const { orders, coupons, credits } = shop.kept
  for (const [id, quantity] of taken(fields.cart_list)) {
    const stock = stockRecord(shop, id)
    // Returned goods have a negative quantity and raise the stock: 5 less -1 is 6.
    if (stock) changeStock(shop, id, { item_qty: String(Number(stock.item_qty) - quantity) })
  }
  for (const [, { coupon_id }] of appliedCoupons(fields)) {
    const coupon = coupons.find((one) => one.coupon_id === coupon_id)!
    coupon.total_coupon_time = String(Number(coupon.total_coupon_time) + 1)
  }
  // This has to run before the order is added below, or the order would find its own `setrand` and
  // no sale would count its points and credits.
  if (!orders.some((order) => order.fields.setrand === fields.setrand)) {
    const member = memberOf(shop, fields)
    if (member) member.points += Number(fields.order_pt_get) - Number(fields.order_pt_use)
    for (const number in parsed(fields.voucher_array)) credits[number]!.spent = text(fields.setrand)
  }
  const { txtToken: _, ...sent } = fields
  // The number follows from how many orders are kept, 10001 for the first, so removing one from
  // the list would make a later number repeat.
  const order = { order_no: String(10001 + orders.length), order_date: new Date().toISOString(), fields: sent }
  orders.push(order)
  return order
}
