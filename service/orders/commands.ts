/*
 * Answers requests about orders that the shop has already taken: lists and details, payments,
 * refunds, cancellations and reprints. What changes after the sale is read with `standing` and
 * written with `change`, while the payments themselves are rewritten in `order.fields.pay_array`.
 * `payRest` and `giveBack` work out an amount, update the order and book the money to a drawer, so
 * the order and the takings move together. Handlers wrapped in `about` get an order that was
 * found; the others look it up themselves. Refusals come before the changes, so a refused request
 * leaves the order as it was.
 */
import { amount, cents } from '../../src/lib/money.ts'
import { type Answer, type Call, type Commands, command, refusal, text } from '../command.ts'
import type { Fields } from '../form.ts'
import { findByCode, givePoints, memberOfId } from '../members/members.ts'
import { stockRecord } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'
import { supervisorCode } from '../staff/staff.ts'
import { book, cash, drawerOf, onDelivery, rename, transfer } from '../takings/takings.ts'
import {
  allOrders,
  amountDue,
  amounts,
  change,
  findOrder,
  type Standing,
  standing,
  sum,
  written,
} from './order-book.ts'
import { detail, summary } from './order-view.ts'
import { linesOf, moveStock, type Order, ordersOfSale, record } from './orders.ts'
import { receipts } from './receipt.ts'

const unknown: Answer = { status: 400, message: '沒有此訂單 No such order' }
const refused = (message: string): Answer => ({ status: 400, message })

/** A command about one order, which the shop must know. */
const about = (needs: string, run: (order: Order, call: Call) => Answer) =>
  command(`txtToken order_id ${needs}`, (call) => {
    // The lookup happens once here, so `run` needs no check of its own for a missing order.
    const order = findOrder(call.shop, call.fields.order_id)
    return order ? run(order, call) : unknown
  })

/** 2024-3-05 and 2024-03-5 are the same day. */
const day = (date: string) =>
  date
    .split('-')
    .map(Number)
    .reduce((sum, part) => sum * 100 + part, 0)

function within(order: Order, { start_date, end_date }: Fields): boolean {
  // Days compare as numbers: 2024-3-05 becomes 202403 and then 20240305. Both ends of the range
  // belong to it, and an end that is missing or empty sets no limit.
  const at = day(written(new Date(order.order_date)).slice(0, 10))
  return (!start_date || at >= day(text(start_date))) && (!end_date || at <= day(text(end_date)))
}

/** The kinds of list, by the number that asks for them. */
const lists: Record<string, (order: Order, fields: Fields, shop: Shop) => boolean> = {
  '1': (order) => written(new Date(order.order_date)).slice(0, 10) === written(new Date()).slice(0, 10),
  '0': (order) => standing(order).order_status === 'A',
  '-1': (order) => standing(order).order_status === 'B',
  '88': (order) => standing(order).ship_status === 'H',
  '89': (order, { ship_tel }) => standing(order).ship_status === 'H' && standing(order).ship_tel === ship_tel,
  '90': (order, { qrcode }, shop) => {
    const member = findByCode(shop, qrcode)
    // A code that belongs to nobody gives an empty list instead of failing at `member.id`.
    return !!member && standing(order).ship_status === 'H' && order.fields.mem_id === member.id
  },
  '100': (order, { orderid }) => !!orderid && [order.fields.mem_tel, standing(order).ship_tel].includes(orderid!),
  '200': (order, fields) =>
    within(order, fields) && (!fields.order_status || standing(order).order_status === fields.order_status),
}

/** Takes what is still due for an order. Earlier payments stay as they were. */
function payRest(order: Order, { shop, by }: Call, method: string): void {
  const { paid, pay_way } = standing(order)
  const pay_name = method || (pay_way === 'tt' ? transfer : cash)
  // If something was paid, the earlier payments stay, apart from the entry for payment on
  // delivery, which the real payment replaces. If nothing was paid, the old entries are dropped
  // altogether, or they would count beside the new one.
  const { [onDelivery]: _, ...before } = paid ? record(order.fields.pay_array) : {}
  // The amount due is worked out before the next lines rewrite the payments and the standing.
  const due = amountDue(order)
  // With 30 paid in cash before and 70 due, paying in cash gives one entry of 100; another method
  // gets its own entry of 70 beside the 30.
  order.fields.pay_array = { ...before, [pay_name]: String(amount(cents(due) + cents(before[pay_name]))) }
  const drawer_id = drawerOf(shop, by.email, order.fields.shop_id)
  // The drawer gets just the 70 that came in now, not the 100 of the joined entry.
  book(shop, { order_no: order.order_no, drawer_id, staff: by.email, pay_name, cents: cents(due) })
  const paydate = written(new Date()).slice(0, 10)
  change(order, { payment_status: 'C', pay_way: 'pos', paydate, paid: undefined })
}

const pointsOfGoods = ({ fields: { cart_list } }: Order) =>
  sum(cart_list, 'item_pt_total') - sum(cart_list, 'item_ptu_total')

/** What an order earned less what it spent. Each order of a sale names the points of the whole sale. */
function pointsOf(shop: Shop, order: Order): number {
  // The first order bears the points of the whole sale less those of the later orders' goods, so
  // the shares add up to the total. If a sale brought 10 points and its second order 4 of them,
  // cancelling the second takes back 4 and cancelling the first takes 6.
  const [, ...later] = ordersOfSale(shop, order.fields)
  if (later.includes(order)) return pointsOfGoods(order)
  const { order_pt_get, order_pt_use } = order.fields
  return later.reduce((rest, one) => rest - pointsOfGoods(one), Number(order_pt_get) - Number(order_pt_use))
}

/** Puts the goods of a cancelled order back into stock, and takes its points back, except for goods that came back before. */
function undo(shop: Shop, order: Order): void {
  // `returned` holds, under the key of each cart line, how many pieces came back earlier; a line
  // without an entry had none.
  const { returned } = standing(order)
  let points = pointsOf(shop, order)
  const left = linesOf(order.fields.cart_list).map(([key, line]) => {
    const [sold, back] = [Number(line.item_qty), returned[key] ?? 0]
    // Points for pieces that came back are left out here. Of 3 pieces that earned 10 points, 1
    // came back: 10 * 1 / 3 is cut to 3, so 7 remain to be taken. Points spent on that piece count
    // the other way.
    const earned = Math.trunc((Number(line.item_pt_total ?? 0) * back) / sold)
    points -= earned - Number(line.item_ptu ?? 0) * back
    // Just the pieces still out go back into stock: 3 sold less 1 returned leaves 2.
    return [key, { ...line, item_qty: String(sold - back) }]
  })
  moveStock(shop, Object.fromEntries(left), 1)
  const member = memberOfId(shop, order.fields.mem_id)
  // The sign turns round: points earned are taken away, and points spent are given back.
  if (member) givePoints(member, -points)
}

/**
 * Both an empty choice and '0' mean that no way to pay was chosen.
 */
const isMethod = (fields: Fields) => !!text(fields.updatepayway) && fields.updatepayway !== '0'

function setStatus(order: Order, call: Call): Answer {
  const { fields, shop, by } = call
  const method = isMethod(fields) ? text(fields.updatepayway) : ''
  const value = text(fields.value)
  const now = standing(order)
  if (fields.staff_email !== by.email) return refusal('Somebody else is signed in.')
  if (!/^[ABCDEY]$/.test(value)) return refusal(`No order can be "${value}".`)
  // C and X are final. This also keeps a second cancellation from putting the same goods into
  // stock again.
  if (['C', 'X'].includes(now.order_status)) return refused('訂單已取消或關閉，不能再更改。')
  // From role 7 on, staff need a supervisor's code for every change, all others only to close an order.
  if (by.role_id >= 7 || value === 'Y') {
    // A missing code has its own status, 500, so that it can be told from a wrong one, which is
    // refused with 400.
    if (!('vcode' in fields)) return { status: 500 }
    if (fields.vcode !== supervisorCode) return refused('授權驗證碼不正確')
  }
  const unpaid = 'ABP'.includes(now.payment_status)
  // An unpaid order with `dona` needs another way to pay before it can be completed. A request
  // that carries a `vcode` passes even so, and `payRest` then falls back to cash.
  if (value === 'E' && unpaid && now.pay_way === 'dona' && !method && !('vcode' in fields)) {
    return refused('請先更改支付方式')
  }
  if (value === 'E') {
    change(order, { ship_status: 'D' })
    // `unpaid` was read before the changes began. An order already paid in full is skipped, so its
    // money isn't booked twice.
    if (unpaid) payRest(order, call, method)
  }
  if (value === 'C') {
    // Cancelling moves goods and points but no money; what was paid goes back through a refund
    // command of its own.
    undo(shop, order)
    change(order, { ship_status: 'E' })
  }
  // Two of the requested values are stored under another letter, E as D and Y as X. The rest are
  // stored as they came.
  change(order, { order_status: ({ E: 'D', Y: 'X' }[value] ?? value) as Standing['order_status'] })
  return { status: 300 }
}

/** Takes what is still due for an order, or corrects how it was paid. */
function pay(order: Order, call: Call, now: boolean): Answer {
  // `now` tells the two commands apart: with it, an unpaid order is paid on the spot; without it,
  // just an order that is already paid can have its method corrected.
  const { payment_status } = standing(order)
  const method = text(call.fields.updatepayway)
  if (!isMethod(call.fields)) return refused('請選擇支付方式')
  if ('DE'.includes(payment_status)) return refused('訂單已退款')
  if (payment_status !== 'C') {
    if (!now) return refused('此訂單尚未付款')
    payRest(order, call, method)
  } else {
    // The correction puts the whole total under one method, so 30 and 70 paid in two ways become a
    // single 100. Nothing new is booked; `rename` passes the new method on to the takings.
    order.fields.pay_array = { [method]: String(amounts(order).total_price) }
    rename(call.shop, order, method)
  }
  return { status: 300 }
}

/**
 * A total of zero or less, as an exchange may have, leaves nothing to refund.
 */
const isRefundable = (order: Order) => 'CP'.includes(standing(order).payment_status) && amounts(order).total_price > 0

/** Refunds what was paid for an order, out of a drawer. */
function giveBack(shop: Shop, order: Order, pay_name: string, staff: string, drawer?: string): number {
  const drawer_id = drawer || drawerOf(shop, staff, order.fields.shop_id)
  // What was paid is the total less what is still due: of 100 with 30 due, 70 goes back. It is
  // worked out before the status changes.
  const paid = amount(cents(amounts(order).total_price) - cents(amountDue(order)))
  // With status D the order is no longer refundable, so a repeated request is refused before it
  // gets here.
  change(order, { payment_status: 'D' })
  book(shop, { order_no: order.order_no, drawer_id, staff, pay_name, cents: -cents(paid) })
  return paid
}

const chooses = 'updatepayway staff_email sale_shop my_id'

export const orders: Commands = {
  getshoporderlist: command(
    'txtToken orderid gettype order_status start_date end_date ship_tel qrcode store_id',
    ({ fields, shop }) => {
      const kind = text(fields.gettype)
      // Kind -2 asks for a single order by its number and has no entry in `lists`.
      const one = kind === '-2' && findOrder(shop, fields.orderid)
      const wanted = lists[kind]
      if (!wanted && kind !== '-2') return refusal(`There is no list "${kind}".`)
      // If kind -2 finds no order, `wanted` is undefined and the filter lets nothing through, so
      // the answer is an empty list and not an error.
      const found = one ? [one] : allOrders(shop).filter((order) => wanted?.(order, fields, shop))
      return {
        status: 200,
        total_vela_order: found.length,
        vela_order_list: found.length ? found.map(summary) : null,
        shiptype: found.map((order) => standing(order).ship_text),
        store_id: one ? Number(standing(one).store_id) : 1536,
      }
    },
  ),

  getshoporder: command('txtToken order_id', ({ fields, shop }) => {
    const order = findOrder(shop, fields.order_id)
    // A request that names a store doesn't find orders of the older layout.
    const isFound = order && !(standing(order).legacy && 'store_id' in fields)
    // Here 300 means that nothing was found, while many other commands answer 300 when they
    // succeed.
    return isFound ? { status: 200, ...detail(shop, order) } : { status: 300 }
  }),

  chgpayday: about('paydate', (order, { fields }) => {
    const paydate = text(fields.paydate)
    if (!/^\d{4}-\d\d-\d\d$/.test(paydate)) return refused('日期格式錯誤 (YYYY-MM-DD)')
    change(order, { paydate })
    return { status: 300 }
  }),

  update_sd_to_cus: about('sms_text sms_img my_id', (order, { fields, by }) => {
    // Breaks become line ends before the check, so a message of nothing but breaks counts as
    // empty.
    const sms_text = text(fields.sms_text).replaceAll('<br/>', '\n')
    if (!sms_text.trim()) return refused('沒有內容')
    const message = { sms_text, sms_img: text(fields.sms_img), sender: 'store' as const, staff_name: by.name }
    const messages = [...standing(order).messages, { ...message, send_date: written(new Date()).slice(0, 16) }]
    change(order, { messages })
    return { status: 200 }
  }),

  get_member_order_history: command('txtToken memid', ({ fields, shop }) => {
    const member = memberOfId(shop, fields.memid)
    if (!member) return refused('沒有此會員')
    const own = allOrders(shop).filter((order) => order.fields.mem_id === member.id)
    const total = (days: number) => {
      // The spans are counted back from this moment in days, not calendar months: 91 days stand
      // for three months, and 36,500, nearly a hundred years, for everything.
      const since = Date.now() - days * 86_400_000
      const recent = own.filter(({ order_date }) => Date.parse(order_date) > since)
      return recent.reduce((sum, order) => sum + amounts(order).total_price, 0).toFixed(2)
    }
    return {
      status: 300,
      email: member.email,
      showname: member.name,
      total_vela_order: own.length,
      order_date: own[0] ? written(new Date(own[0].order_date)).slice(0, 10) : null,
      totalprice: total(36_500),
      stotalprice: { 3: total(91), 6: total(182), 12: total(365) },
      orderdetail: own.map((order) => ({
        id: Number(order.order_no),
        orderday: written(new Date(order.order_date)).slice(0, 10),
        totalprice: amounts(order).total_price.toFixed(2),
      })),
    }
  }),

  chgpayway: about(chooses, (order, call) => pay(order, call, false)),
  chgpayway2: about(chooses, (order, call) => pay(order, call, true)),

  refundpayway: about(`${chooses} shop_name drawer_id staffmail shop_id`, (order, { fields, shop, by }) => {
    if (!isMethod(fields)) return refused('請選擇支付方式')
    if (!isRefundable(order)) return refused('此訂單沒有可退的款項')
    // An empty `drawer_id` makes `giveBack` use the drawer that `drawerOf` finds for the staff
    // member.
    giveBack(shop, order, text(fields.updatepayway), by.email, text(fields.drawer_id))
    return { status: 300 }
  }),

  refund_voucher: about(
    'my_id shop_id shop_name staffmail staff_email sale_shop sms_status email_status',
    (order, { shop, by }) => {
      const member = memberOfId(shop, order.fields.mem_id)
      // The member is checked before any money moves, or the refund would be booked with nobody to
      // receive the credit.
      if (!member) return refused('訂單沒有會員')
      if (!isRefundable(order)) return refused('此訂單沒有可退的款項')
      // `giveBack` returns the refunded sum as an amount, not in cents, and the member's credit
      // grows by the same sum that leaves the drawer.
      member.credit += giveBack(shop, order, '現金購物禮券', by.email)
      return { status: 300 }
    },
  ),

  get_transfer_order: command('getToken clang order_id', ({ fields, shop }) => {
    // This request comes with `getToken` in place of `txtToken`, which `about` would ask for, so
    // the order is looked up here.
    const order = findOrder(shop, fields.order_id)
    if (!order) return unknown
    const { slip } = standing(order)
    return {
      status: 300,
      total_vela_order_payment: slip ? 1 : 0,
      vela_order_payment_list: slip ? { fotolink: slip } : null,
    }
  }),

  /** A package can be bought again if it is still sold as one. Options always have to be chosen anew. */
  check_change_product: command('txtToken order_product order_date store_id', ({ fields, shop }) => ({
    status: 300,
    order_product: Object.fromEntries(
      linesOf(fields.order_product).map(([key, line]) => {
        const stock = stockRecord(shop, line.stock_id ?? '')
        // A line that is no package gets an empty text, a package still sold as one gets 1, and
        // any other package gets 0, also when its stock is gone. Options are passed with 0 as the
        // second value, so a line with options gets 0.
        const status = (is: unknown, sold: unknown) => (Number(is) === 1 ? Number(Number(sold) === 1) : '')
        const package_status = status(line.package_val, stock?.package_val)
        return [key, { ...line, package_status, super_option_status: status(line.super_option_val, 0) }]
      }),
    ),
  })),

  order_order_status_pos: about('value my_id staff_email', (order, call) =>
    'sale_shop' in call.fields || 'vcode' in call.fields
      ? setStatus(order, call)
      : refusal('Neither a shop nor a code.'),
  ),
  order_order_status_pos2: about(`value ${chooses}`, setStatus),

  reprint_receipt: about('subdomain', (order, { shop }) => {
    const printed = receipts(shop, order)
    // Joins the texts of a receipt into one; a part that the receipt doesn't have counts as an
    // empty text.
    const only = (texts = {}) => Object.values(texts).join('')
    return {
      status: 300,
      print_mpos: only(printed.print_mpos_head) + only(printed.print_mpos),
      print_xprinter: only(printed.print_xprinter),
      print_other: only(printed.print_other),
    }
  }),
}
