// @vitest-environment node
import { beforeEach, expect, it, vi } from 'vitest'
import type { Fields } from '../form.ts'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'
import { linesFor } from '../stock-take/stock-take.ts'
import { allOrders, standing, written } from './order-book.ts'
import { summary } from './order-view.ts'

let shop: Shop
let token: string

const assams = { stock_id: '11011', itemtype: '0', item_qty: '2', item_price: '68', item_subtotal: '136' }
/**
 * Sale type 1 is handed over later, and its type keeps its price apart from the Assam's when
 * discounts are checked.
 */
const pot = { stock_id: '12011', itemtype: '1', item_qty: '1', item_price: '220', item_subtotal: '220' }
const coupon = {
  coupon_code: 'TEA10',
  coupon_id: '801',
  coupon_discount_type: '0',
  coupon_disval: '10',
  with_sale: '1',
}

/** Two tins of Assam for member 128, less 10 %. */
const order = (changes: Fields = {}): Fields => ({
  todo: 'checkout_pos_v4',
  txtToken: token,
  ...Object.fromEntries(
    'shop_id setshop discard_floor_val discard_floor voucher_array use_macaupass_ecr_payment_array subdomain staffmail mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id return_order_id order_pt_get order_pt_use other_fee drawer_id payment_cost'
      .split(' ')
      .map((name) => [name, '']),
  ),
  shop_id: '1',
  warehouse_id: '11',
  staffmail: 'cashier@shop.test',
  checkoutprice: '122.40',
  pay_array: { 現金支付: '122.4' },
  cart_list: { 'A-11011': assams },
  discount_info_array: { '0': { discount_amount: '13.6' } },
  setrand: 'abc123',
  mem_id: '128',
  cs_id: '0',
  ...changes,
})
/**
 * Undefined until something has changed the stock of this tin, so that a refused order can be told
 * from one that was booked.
 */
const assam = () => shop.kept.stock['11011']?.item_qty

// Tests change the shop in place, so each one gets its own, with a token from a login to it.
beforeEach(() => {
  shop = new Shop()
  token = String(
    answer(shop, {
      todo: 'poslogin',
      txtUName: 'cashier@shop.test',
      txtUPass: 'demo',
      devicetoken: '',
      devicePlatform: '',
    }).getToken,
  )
})

it.each(['00:00:00', '08:00:00', '09:20:00', '23:59:59'])('has had the same two orders today at %s', (time) => {
  // Only the date is faked, so real timers go on working. The time has no zone and is read as
  // local, which is also how `written` shows it.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`2027-03-01T${time}`) })
  // The sample orders are made when a shop is first asked for its orders, so the shop has to be
  // new and be asked while the clock is faked.
  const orders = allOrders(new Shop()).map(({ order_no, order_date }) => [order_no, written(new Date(order_date))])
  vi.useRealTimers()
  // The texts sort like the moments they stand for. At 00:00:00 the range is one written moment,
  // and `allOrders` puts the later of equal ones first.
  const today = orders.filter(([, at = '']) => at >= '2027-03-01' && at <= `2027-03-01 ${time}`)
  expect(today.map(([order_no]) => order_no)).toEqual(['109018', '109017'])
  // Nothing may come before today's two, so an order dated later than now would fail here.
  expect(orders.slice(0, 2)).toEqual(today)
})

it('takes a sale once that is sent twice, and refuses another one with the same code', () => {
  shop.kept.members[0]!.points = 1280.1
  const first = answer(shop, order({ order_pt_get: '12.1' }))
  expect(first).toMatchObject({ status: 300, print_xprinter: { 110001: expect.stringContaining('Total') } })
  expect(answer(shop, order({ order_pt_get: '12.1' }))).toEqual(first)
  // Two tins, one order and 12.1 points are booked once, although the order came twice. The
  // comparison is exact, so a points sum with a binary rounding tail would fail.
  expect([shop.kept.orders.length, assam(), shop.kept.members[0]!.points]).toEqual([1, '40', 1292.2])
  // The same `setrand` with another total is not a repeat, and the refusal names the order that
  // has the code already.
  expect(answer(shop, order({ checkoutprice: '120.00' })).msg).toContain('110001')

  // With this off, the very same order is booked again: a second order, and stock down from 40 to
  // 38.
  shop.knowsRepeats = false
  answer(shop, order())
  expect([shop.kept.orders.length, assam()]).toEqual([2, '38'])
})

it('gives an order the total that was paid, which the till has rounded to tenths', () => {
  // Three at 12.45 make 37.35, less 3.70 is 33.65, and the till asks 33.70. That is within the
  // five cents that `addsUp` allows and the tenth within which `amounts` takes the asked total.
  const odd = { ...assams, item_qty: '3', item_price: '12.45', item_subtotal: '37.35' }
  const discount_info_array = { '0': { discount_amount: '3.7' } }
  const paid = { checkoutprice: '33.70', pay_array: { 現金支付: '33.7' } }
  answer(shop, order({ ...paid, cart_list: { 'A-11011': odd }, discount_info_array }))
  expect(summary(shop.kept.orders[0]!).total_price).toBe('33.70')
})

it.each<[string, pay_array: Fields, before: string, at: [string, number][], after: [string, number][]]>([
  ['all of it', { 貨到支付: '122.4' }, 'A', [], [['現金支付', 122.4]]],
  [
    'the rest',
    { 信用卡: '22.4', 貨到支付: '100' },
    'P',
    [['信用卡', 22.4]],
    [
      ['信用卡', 22.4],
      ['現金支付', 100],
    ],
  ],
])('books what is paid on delivery once it is taken: %s', (_, pay_array, before, at, after) => {
  answer(shop, order({ pay_array }))
  const [taken] = shop.kept.orders
  // Read anew at each call, since taking the payment adds to the list. The amounts are kept in
  // cents.
  const booked = () =>
    shop.kept
      .takings!.filter(({ order_no }) => order_no === taken!.order_no)
      .map(({ pay_name, cents }) => [pay_name, cents / 100])
  expect([standing(taken!).payment_status, booked()]).toEqual([before, at])
  const by = { staff_email: 'cashier@shop.test', sale_shop: '1', my_id: '101' }
  const take = { todo: 'chgpayway2', txtToken: token, order_id: taken!.order_no, updatepayway: '現金支付', ...by }
  expect(answer(shop, take).status).toBe(300)
  // The part that was due is booked under the method it was taken by, not as 貨到支付, and the earlier
  // card payment stays as it was.
  expect([standing(taken!).payment_status, booked()]).toEqual(['C', after])
})

// The table is built before `beforeEach` has run, so it holds only changes, and `order` adds the
// token later. Some rows break several rules; the reason expected is the first that applies in
// `objections`. Goods 9, for instance, would also fail the total. 1281 points are one more than
// the member has.
it.each<[string, Fields]>([
  ['no goods', { cart_list: {} }],
  ['does not know', { cart_list: { 'A-9': { stock_id: '9', item_qty: '1', item_price: '1', item_subtotal: '1' } } }],
  ['A line', { cart_list: { 'A-1': { stock_id: '11011', item_qty: '2', item_price: '68', item_subtotal: '130' } } }],
  ['The total', { discount_info_array: {} }],
  ['The payments', { pay_array: { 現金支付: '100' } }],
  ['The payments', { pay_array: { 現金支付: 'abc' } }],
  ['stored credit', { pay_array: { 現金購物禮券: '22.4', 現金支付: '100' }, voucher_array: '{"V1":"22.4"}' }],
  ['coupon', { coupon_discount_info_array: { '0': { ...coupon, coupon_code: 'GONE', coupon_id: '808' } } }],
  ['coupon', { coupon_discount_info_array: { '0': { ...coupon, coupon_disval: '20' } } }],
  ['too few points', { order_pt_use: '1281' }],
  ['this member', { mem_id: '999' }],
  ['belong to no order', { cart_list: { 'B-11011': { ...assams, item_qty: '-2', item_subtotal: '-136' } } }],
])('refuses an order with a fault: %s', (reason, changes) => {
  expect(answer(shop, order(changes))).toMatchObject({ status: 400, msg: expect.stringContaining(reason) })
  // A refusal must leave no trace, neither an order nor a change of stock.
  expect([shop.kept.orders, assam()]).toEqual([[], undefined])
})

it('refuses an order from the warehouse of another shop', () => {
  expect(answer(shop, order({ warehouse_id: '12' })).msg).toContain('warehouse')
})

it('never runs out of drinks, so nobody counts them', () => {
  // Priced like the two tins, so that the discount, total and payment from `order` still fit.
  const drink = { stock_id: '14011', itemtype: '0', item_qty: '2', item_price: '68', item_subtotal: '136' }
  expect(answer(shop, order({ cart_list: { 'A-14011': drink } })).status).toBe(300)
  expect(linesFor(shop, '11', { category: 'c4' })).toEqual({})
})

it('tells how many orders a member can pick up now', () => {
  const waiting = () => answer(shop, { todo: 'nqrc_myid', txtToken: token, search: '128' }).total_vela_order
  // Compared with the count before, so the test doesn't depend on how many sample orders wait. It
  // does need 109009 to be one that member 128 can pick up.
  const before = Number(waiting())
  const by = { txtToken: token, staff_email: 'cashier@shop.test', sale_shop: '1', my_id: '101' }
  answer(shop, { todo: 'order_order_status_pos', order_id: '109009', value: 'E', ...by })
  expect(waiting()).toBe(before - 1)
})

it('takes back what was given in exchange for the same goods', () => {
  // The exchange, order 110002, returns one tin of 110001 and sells the same one, so it comes to
  // 0. The refund then returns the tin that 110002 sold. Both lines of 110002 match the key
  // `B-11011`, and the returned one comes first, so this passes only because `soldAs` skips lines
  // with a negative quantity.
  const tin = { ...assams, item_qty: '1', item_subtotal: '68' }
  const back = { ...assams, item_qty: '-1', item_subtotal: '-68' }
  const free = { checkoutprice: '0.00', pay_array: { 現金支付: '0' }, discount_info_array: {} }
  answer(shop, order())
  const exchange = {
    ...free,
    cart_list: { 'B-11011': back, 'A-11011': tin },
    return_order_id: '110001',
    setrand: 'back01',
  }
  expect(answer(shop, order(exchange)).status).toBe(300)
  const refund = {
    checkoutprice: '-68.00',
    pay_array: { 現金支付: '-68' },
    return_order_id: '110002',
    setrand: 'back02',
  }
  expect(answer(shop, order({ ...free, ...refund, cart_list: { 'B-11011': back } })).msg).toBeUndefined()
})

it('checks each order of a sale against the whole cart, once the stock check has sent it', () => {
  // The cart is worth 136 + 220 = 356, less 13.60 is 342.40. Both orders of the sale carry that
  // whole total, the whole payment and all 1000 points, but only the first has the discount.
  const show_cart_data = { 'A-11011': { ...assams, item_ptu_total: '1000' }, 'A-12011': pot }
  const check = (cart: Fields) => answer(shop, { todo: 'check_stock', txtToken: token, show_cart_data: cart })
  const sale = { checkoutprice: '342.40', pay_array: { 現金支付: '342.4' }, order_pt_use: '1000' }
  const own = order({ ...sale, cart_list: { 'A-11011': show_cart_data['A-11011'] } })
  const consigned = order({ ...sale, cart_list: { 'A-12011': pot }, cs_id: '7', discount_info_array: {} })

  check(show_cart_data)
  expect(answer(shop, { ...own, order_pt_use: '0' }).msg).toContain('points spent')
  // 140 is more than the 136 that goods of type 0 cost, though less than the whole cart. The total
  // of 216 fits 356 - 140, so only the rule for each sale type is broken.
  const tooMuch = { discount_info_array: { '0': { discount_amount: '140' } }, checkoutprice: '216.00' }
  expect(answer(shop, { ...own, ...tooMuch, pay_array: { 現金支付: '216' } }).msg).toContain('More is taken off')
  expect(answer(shop, own).status).toBe(300)
  // All orders of a sale must name the same total, and the first one said 342.40.
  expect(answer(shop, { ...consigned, checkoutprice: '300.00' }).msg).toContain('The total')
  // The first order has spent the points for both.
  expect(answer(shop, consigned).status).toBe(300)
  expect(shop.kept.members[0]!.points).toBe(280)

  const cancel = (order_id: string) => {
    const by = { txtToken: token, staff_email: 'cashier@shop.test', sale_shop: '1', my_id: '101' }
    expect(answer(shop, { todo: 'order_order_status_pos', order_id, value: 'C', ...by }).status).toBe(300)
    return shop.kept.members[0]!.points
  }
  // The second order is cancelled first and gives back nothing, as it spent nothing. The 1000
  // points return with the first order, which spent them.
  expect([cancel('110002'), cancel('110001')]).toEqual([280, 1280])
})

it('wants the discounts of a sale from one of its orders, and counts its coupon once', () => {
  const show_cart_data = { 'A-11011': assams, 'A-12011': pot }
  answer(shop, { todo: 'check_stock', txtToken: token, show_cart_data })
  const coupons = { '0': { ...coupon, coupon_discount_amount: '13.6' } }
  const part = (cs_id: string, cart_list: Fields, coupon_discount_info_array: Fields) =>
    answer(
      shop,
      order({
        ...{ checkoutprice: '342.40', pay_array: { 現金支付: '342.4' }, discount_info_array: {} },
        ...{ cs_id, cart_list, coupon_discount_info_array },
      }),
    )
  // One use is all that is left, so the second order passes only because its own sale has used the
  // coupon.
  shop.kept.coupons.find(({ coupon_id }) => coupon_id === '801')!.coupon_time = '1'
  expect(part('7', { 'A-11011': assams }, coupons).status).toBe(300)
  // The discount would count twice: 356 - 27.20 is 328.80, too far below 342.40. The first order
  // passed without this check because the pot was still to come.
  expect(part('8', { 'A-12011': pot }, coupons).msg).toContain('The total')
  const free = { '0': { ...coupon, coupon_discount_amount: '0' } }
  // Naming the coupon again with 0 off is accepted, and it still counts as one use.
  expect(part('8', { 'A-12011': pot }, free).status).toBe(300)
  expect(shop.kept.coupons.find(({ coupon_id }) => coupon_id === '801')!.total_coupon_time).toBe('1')

  // This cart replaces the earlier one, and the new `setrand` starts another sale. A `cs_id` of 7
  // alone would not mark the order as the last of its sale, but its one line completes the known
  // cart, so 220 is checked against 200.
  answer(shop, { todo: 'check_stock', txtToken: token, show_cart_data: { 'A-12011': pot } })
  const alone = { checkoutprice: '200.00', pay_array: { 現金支付: '200' }, discount_info_array: {}, setrand: 'def456' }
  expect(answer(shop, order({ ...alone, cs_id: '7', cart_list: { 'A-12011': pot } })).msg).toContain('The total')
})
