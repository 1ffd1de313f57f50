import { levels, memberOfId } from '../members/members.ts'
import type { Shop } from '../shop.ts'
import { saleTypes, shops } from '../store.ts'
import { amounts } from './order-book.ts'
import { linesOf, type Order } from './orders.ts'

/** How a kind of printer is told what to do. */
interface Printer {
  left: string
  centre: string
  bold: string
  plain: string
  tall: string
  normal: string
  end: string
}

/** `end` cuts the paper. */
const escPos: Printer = {
  left: '\x1ba\x00',
  centre: '\x1ba\x01',
  bold: '\x1bE\x01',
  plain: '\x1bE\x00',
  tall: '\x1d!\x01',
  normal: '\x1d!\x00',
  end: '\n\n\x1dVB\x1e',
}

/** The page adds the command that cuts the paper. */
const star: Printer = {
  left: '\x1b\x1da\x00',
  centre: '\x1b\x1da\x01',
  bold: '\x1bE',
  plain: '\x1bF',
  tall: '\x1bi\x01\x00',
  normal: '\x1bi\x00\x00',
  end: '\n\n',
}

/** Characters on a line of 80 mm paper. Chinese ones take two places. */
const width = 48
const places = (text: string) => [...text].reduce((sum, sign) => sum + (sign > '\u2e7f' ? 2 : 1), 0)
const clean = (text: unknown) => String(text ?? '').replace(/\p{Cc}+/gu, ' ')
const money = (amount: unknown) => `$${Number(amount).toFixed(2)}`.replace('$-', '-$')
const rule = `${'-'.repeat(width)}\n`

/** A text at the left and an amount at the right, on two lines when they don't fit on one. */
function row(name: string, amount: string): string {
  const gap = width - places(name) - places(amount)
  return gap > 0 ? `${name}${' '.repeat(gap)}${amount}\n` : `${name}\n${' '.repeat(width - places(amount))}${amount}\n`
}

function goods(order: Order): string {
  return linesOf(order.fields.cart_list)
    .map(([, line]) => {
      const type = line.itemtype === '0' ? '' : `[${saleTypes[Number(line.itemtype)]?.[0] ?? ''}] `
      const gift = line.discount_product === '1' ? '[贈品 Gift] ' : ''
      const parts = linesOf(line.package_items).map(
        ([, part]) => `    ${clean(part.item_name)} ${clean(part.item_subname)} x ${part.item_qty}\n`,
      )
      const options = line.super_option_text ? `    ${clean(line.super_option_text.replace(/<[^>]*>/g, ' '))}\n` : ''
      return [
        `${type}${gift}${clean(line.item_name)} ${clean(line.sub_name)}\n`,
        line.item_name_en && `  ${clean(line.item_name_en)} ${clean(line.sub_name_en)}\n`,
        ...parts,
        options,
        row(`  ${money(line.item_price)} x ${line.item_qty}`, money(line.item_subtotal)),
      ].join('')
    })
    .join('')
}

/** What stands between the goods and the total, without amounts of 0. */
function changes({ fields, about }: Order): [name: string, amount: number][] {
  const off = (name: string, amount: string, label: string): [string, number][] =>
    linesOf(fields[name]).map(([, one]) => [`${label} ${clean(one.coupon_code)}`, -Number(one[amount])])
  const all: [string, number][] = [
    ...off('discount_info_array', 'discount_amount', '折扣 Discount'),
    ...off('coupon_discount_info_array', 'coupon_discount_amount', '優惠券 Coupon'),
    ['其它費用 Other fee', Number(fields.other_fee)],
    ['配送費用 Delivery', about?.shipping_fee ?? 0],
    ['調整 Adjustment', -Number(fields.discard_floor_val)],
  ]
  return all.filter(([, amount]) => amount)
}

function compose(shop: Shop, order: Order, p: Printer): { head: string; body: string } {
  const { fields } = order
  const place = shops.find(({ shop_id }) => shop_id === fields.shop_id)
  const member = memberOfId(shop, fields.mem_id)
  const payments = Object.entries(fields.pay_array ?? {})
  const subtotal = linesOf(fields.cart_list).reduce((sum, [, line]) => sum + Number(line.item_subtotal), 0)
  // Consigned goods have receipts of their own, and one payment covers them all.
  const alone = amounts(order).total_price === Number(fields.checkoutprice)
  const head = `${p.centre}${p.tall}${p.bold}雨前茶莊\n${p.plain}${p.normal}${place?.shop_name} ${place?.shop_name_en}\n`
  const body = [
    `\n${p.normal}${p.left}`,
    row(`單號 Order ${order.order_no}`, new Date(order.order_date).toLocaleString('sv').slice(0, 16)),
    `店員 Staff ${clean(fields.staffmail)}\n`,
    member && `會員 Member ${clean(member.name)} ${levels[member.level].name}\n`,
    fields.setshiptel && `取貨電話 Pickup ${clean(fields.setshiptel)}\n`,
    rule,
    goods(order),
    rule,
    row('小計 Subtotal', money(subtotal)),
    ...changes(order).map(([name, amount]) => row(name, money(amount))),
    `${p.bold}${row(alone ? '總計 Total' : '全單總計 Whole sale', money(fields.checkoutprice))}${p.plain}`,
    ...payments.map(([method, amount]) => row(clean(method), money(amount))),
    member && row('積分 Points', String(member.points)),
    `${rule}${p.centre}謝謝惠顧 Thank you\n${p.left}${p.end}`,
  ]
  return { head, body: body.filter(Boolean).join('') }
}

/** The receipt of an order for every kind of printer. */
export function receipts(shop: Shop, order: Order): Record<string, Record<string, string>> {
  const [usb, network] = [compose(shop, order, escPos), compose(shop, order, star)]
  // On USB printers, the till prints the copy's title above this text, and not between head and body.
  const text = `\n${usb.head}${usb.body}`
  return {
    print_xprinter: { [order.order_no]: text },
    print_other: { [order.order_no]: text },
    print_mpos_head: { [order.order_no]: network.head },
    print_mpos: { [order.order_no]: network.body },
  }
}

/** A slip of names and values, for Star printers and for all others. */
export function slips(shop_id: unknown, title: string, rows: readonly [name: string, value: string][]) {
  const place = shops.find((shop) => shop.shop_id === shop_id)
  return [star, escPos].map((p) =>
    [
      `\n${p.centre}${p.tall}${p.bold}雨前茶莊\n${p.plain}${p.normal}${place?.shop_name} ${place?.shop_name_en}\n`,
      `${title}\n${p.left}${rule}`,
      ...rows.map(([name, value]) => row(clean(name), clean(value))),
      `${rule}${p.end}`,
    ].join(''),
  ) as [string, string]
}

/** The member's and the shop's receipt for a change of stored credit, for every kind of printer. */
export function creditReceipts(shop_id: unknown, rows: readonly [name: string, value: string][]) {
  const [print_mpos, print_mpos3] = slips(shop_id, '會員存根 Member copy', rows)
  const [print_mpos2, print_mpos4] = slips(shop_id, '商戶存根 Shop copy', rows)
  return { print_mpos, print_mpos2, print_mpos3, print_mpos4 }
}

/** The customer's and the shop's paper about what was done on the payment terminal. */
export function terminalSlips(shop_id: unknown, rows: readonly [name: string, value: string][]) {
  const [print_mpos, print_xprinter1] = slips(shop_id, '顧客存根 Customer copy', rows)
  const [print_mpos2, print_xprinter2] = slips(shop_id, '商戶存根 Shop copy', rows)
  const usb = { print_xprinter1, print_xprinter2, print_other1: print_xprinter1, print_other2: print_xprinter2 }
  return { ...usb, print_mpos, print_mpos2 }
}
