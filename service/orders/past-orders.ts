/*
 * Builds a list of eighteen invented orders, dated back from the moment it runs, in the shape that
 * `Order` asks for. Goods become cart lines with prices from the catalogue, then `add` works out
 * discount, total and points at the member's level, and `sent` turns the numbers into texts. What
 * an order's state is comes from `about`, which is passed on as given. Nothing here moves stock,
 * gives points or books a payment: the list is only returned. The order of the `add` calls
 * matters, since an order's number follows from its place in the list.
 */
import type { Fields } from '../form.ts'
import { levels, memberOfId } from '../members/members.ts'
import { stockRecord } from '../products/catalogue.ts'
import { packages } from '../products/shelves.ts'
import type { Shop } from '../shop.ts'
import type { Standing } from './order-book.ts'
import type { Order } from './orders.ts'

/** A line as the sales screen sends it. */
function line(shop: Shop, id: string, item_qty: number, more: Record<string, unknown> = {}): Record<string, unknown> {
  // The id must be in the catalogue: without a record, the next lines throw, and no sample order
  // is made at all.
  const stock = stockRecord(shop, id)!
  // A price in `more` goes before the shop's price, and subtotal and points follow it.
  // `item_o_price` and `item_subototal` stay at the shop's price.
  const price = Number(more.item_price ?? stock.shop_price0)
  // `more` is spread last, so what it holds replaces the values above it, as `package_val: 1` does
  // for a package. Points are a tenth of the subtotal, cut off: 2 at 38 make 76, which gives 7.
  return {
    itemtype: stock.item_type,
    item_id: stock.item_id,
    stock_id: id,
    sub_sku: stock.sub_sku,
    sub_barcode: stock.sub_barcode,
    item_name: stock.item_name,
    item_name_en: stock.item_name_en,
    sub_name: stock.sub_name,
    sub_name_en: stock.sub_name_en,
    item_img: stock.main_photo,
    item_o_price: stock.shop_price0,
    item_price: price,
    item_qty,
    item_subtotal: price * item_qty,
    item_subototal: Number(stock.shop_price0) * item_qty,
    item_pt: Math.trunc((price * item_qty) / 10),
    item_pt_total: Math.trunc((price * item_qty) / 10),
    item_ptu: 0,
    item_ptu_total: 0,
    super_price: stock.super_shopprice0,
    super_option_total: 0,
    super_option_val: 0,
    super_option_text: '',
    super_option_json: '',
    package_val: 0,
    cs_id: stock.cs_id,
    ...more,
  }
}

/**
 * A package as one cart line. Item '301' with parts 12011 and 12021 has the stock id 13011 and the
 * key `A-13011_12011_12021`, so the same package with other parts gets a line of its own.
 */
function packageLine(shop: Shop, item: string, parts: string[]): [string, Record<string, unknown>] {
  const key = `A-1${item}1_${parts.join('_')}`
  // The parts are keyed by stock id, so an id given twice would leave one entry.
  const package_items = Object.fromEntries(
    parts.map((id, at) => {
      const { item_name, item_name_en, sub_name, sub_name_en } = stockRecord(shop, id)!
      // The quantity is found by position: `parts` must stand in the order of the package's own
      // entries, and may not be longer than they are.
      const item_qty = packages[item]![at]![1]
      return [id, { item_qty, item_name, item_name_en, item_subname: sub_name, item_subname_en: sub_name_en }]
    }),
  )
  return [key, line(shop, `1${item}1`, 1, { package_val: 1, package_items, package_items_chk: key })]
}

/** "11011x2 12021" as lines of a cart. */
const plain = (shop: Shop, text: string) =>
  text.split(' ').map((one): [string, Record<string, unknown>] => {
    // Without an 'x', the quantity is 1: '12021' gives one piece, '11011x2' two.
    const [id = '', quantity = '1'] = one.split('x')
    return [`A-${id}`, line(shop, id, Number(quantity))]
  })

/** As a till sends an order: all its values are texts. */
const sent = (fields: object): Fields =>
  JSON.parse(JSON.stringify(fields), (_, value) => (typeof value === 'number' ? String(value) : value))

/**
 * Meant to be spread into an order's state. What follows the spread wins, as where order KV120
 * sets `order_status` to 'B'.
 */
const kavo = (place: string, ship_text: string): Partial<Standing> => ({
  online: true,
  ship_type: `kavo${place}`,
  ship_text,
  order_status: 'A',
  ship_status: 'A',
  kavo_is_api: 1,
  shipping_fee: 20,
})
const waiting: Partial<Standing> = { order_status: 'B', payment_status: 'C', ship_status: 'H', online: true }
/**
 * The same three values that `unpaid` in orders.ts sets when nothing has been paid yet.
 */
const onDelivery: Partial<Standing> = { payment_status: 'A', pay_way: 'dona', paydate: '' }

/** What was ordered before the shop opened: at least one order of every kind that staff meet. */
export function samplePast(shop: Shop): Order[] {
  const orders: Order[] = []
  // Read once, so that all orders count their days back from the same moment.
  const now = new Date()
  // `days` counts back from today, an empty `member` is a walk-in customer, and `about` holds only
  // what differs from goods paid for and taken along.
  const add = (
    days: number,
    time: string,
    member: string,
    goods: string | [string, Record<string, unknown>][],
    about: Partial<Standing> = {},
  ) => {
    const [hour = 0, minute] = time.split(':').map(Number)
    // Local midnight. A day below 1 runs back into the month before: on the 5th, 6 days ago is day
    // -1, the last day but one of that month.
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() - days)
    // Today's orders aren't later than now. But even just after midnight, they don't become yesterday's.
    const at = Math.min(new Date(midnight).setHours(hour, minute), now.getTime() - 60_000)
    // At 08:00, an order for 09:05 is dated 07:59. At 00:00:30, a minute earlier would be
    // yesterday, so midnight is taken.
    const order_date = new Date(Math.max(at, midnight.getTime())).toISOString()
    const buyer = memberOfId(shop, member)
    const level = levels[buyer?.level ?? 'none']
    const lines = typeof goods === 'string' ? plain(shop, goods) : goods
    const regular = lines.reduce((total, [, one]) => total + Number(one.item_subtotal), 0)
    // `off[0]` is a percentage. Rounding before dividing keeps whole cents: 5 percent of 199 is
    // 995 / 100, so 9.95.
    const off = Math.round(regular * level.off[0]) / 100
    // Any other way to pay, or none, counts as cash.
    const method = { dona: '貨到支付', tt: '銀行轉賬' }[about.pay_way ?? ''] ?? '現金支付'
    // The delivery fee is in the total and the payment, but earns no points. `paid` replaces the
    // payment only, so the total still shows what is owed. As the cart is keyed by line, an id
    // must not stand twice in `goods`: the sum would count both lines, the cart keep one.
    const fields = {
      shop_id: '1',
      warehouse_id: '11',
      staffmail: 'cashier@shop.test',
      mem_id: member,
      mem_name: buyer?.name ?? 'Walk in',
      mem_email: buyer?.email ?? '',
      mem_tel: buyer?.tel ?? '',
      lv_name: level.name,
      lv_off: level.off[0],
      cart_list: Object.fromEntries(lines),
      discount_info_array: off ? { 0: { discount_amount: off, discount_type: 3, disval: level.off[0] } } : {},
      checkoutprice: regular - off + (about.shipping_fee ?? 0),
      pay_array: { [method]: about.paid ?? regular - off + (about.shipping_fee ?? 0) },
      return_order_id: '0',
      order_pt_get: Math.trunc((regular - off) / 10),
      order_pt_use: 0,
      other_fee: 0,
      cs_id: '0',
    }
    // The number is read before the push, so the first order is 109001. `about` keeps its numbers
    // as numbers; only the fields become texts.
    orders.push({ order_no: String(109001 + orders.length), order_date, fields: sent(fields), about })
  }

  add(60, '11:20', '', '11111 12021x2', { legacy: true })
  add(58, '16:05', '204', '11221', { legacy: true, order_status: 'A', ship_status: 'A', ...onDelivery })
  add(35, '15:41', '305', '12061', {
    online: true,
    ship_type: 'mango_pickup',
    ship_text: '悅市自取點',
  })
  add(20, '12:30', '', '15011x4', { order_status: 'C', payment_status: 'D', ship_status: 'E' })
  // Returns are counted by cart key, here one of the three pieces on the line that `plain` keyed
  // `A-11011`.
  add(12, '18:12', '128', '11011x3 12011 15011x2', { returned: { 'A-11011': 1 } })
  add(9, '10:02', '512', '12111', {
    order_status: 'B',
    payment_status: 'P',
    ship_status: 'A',
    paid: 300,
  })
  add(6, '09:15', '204', '11121 11411', {
    ...kavo('12', 'Kavo 高士德站'),
    order_status: 'B',
    ship_status: 'B',
    kavo_id: 'KV120',
  })
  add(5, '21:40', '406', '13041', {
    order_status: 'B',
    ship_status: 'G',
    online: true,
    ship_type: 'tolvane_location',
    ship_text: '格仔櫃 新口岸站 A12',
  })
  add(4, '13:26', '128', '15031 15041', { ...waiting, ship_type: 'shop_pickup', ship_text: '門市自取' })
  add(4, '19:03', '305', '15021x2', {
    online: true,
    order_status: 'A',
    payment_status: 'C',
    ship_status: 'A',
    ship_type: 'jay_home',
    ship_text: '雀林速遞',
    ship_address: '澳門提督馬路 1 號',
  })
  add(3, '08:55', '128', '11331', { ...waiting, ship_type: 'shop_pickup', ship_text: '門市自取' })
  // The twelfth order, so its number is 109012, as in the slip's file name. An order added or
  // removed above it would part the two.
  add(3, '14:10', '204', '11161 15051x2', {
    online: true,
    order_status: 'A',
    ship_status: 'A',
    payment_status: 'A',
    pay_way: 'tt',
    paydate: '',
    slip: 'slip-109012.svg',
    shipping_fee: 35,
    ship_type: 'mem_address',
    ship_text: '送貨上門',
    ship_address: '澳門新馬路 123 號\n海景大廈 4 樓 B 座',
    comment: '請在下午六時後送貨，謝謝 <3',
    messages: [
      { send_date: '14:12', sms_text: '已轉賬，請查收。', sender: 'customer', staff_name: '張三', sms_img: '' },
      { send_date: '14:30', sms_text: '多謝！\n明天為你送出。', sender: 'store', staff_name: '李小玲', sms_img: '' },
    ],
  })
  add(2, '11:11', '204', '11051x2', { ...kavo('12', 'Kavo 高士德站'), ...onDelivery })
  add(2, '20:47', '204', '11451 11421', kavo('12', 'Kavo 高士德站'))
  add(1, '10:30', '305', '12061', { ...kavo('15', 'Kavo 氹仔站'), ...onDelivery })
  add(1, '17:22', '', '15061', { ...kavo('12', 'Kavo 高士德站'), ship_name: '陳小姐', ship_tel: '' })
  // Paid, and fetched later. Without it, an order that a test confirms may be the only one of its month, and open by itself.
  add(0, '09:05', '', '15011 15071x2', { order_status: 'B', ship_status: 'A' })
  // Options and packages don't fit the short text form, so these lines are handed over ready made.
  add(0, '09:30', '128', [
    ['A-14031:00:11', line(shop, '14031', 2, { super_option_val: 1, super_option_text: '珍珠, 半糖' })],
    packageLine(shop, '301', ['12011', '12021']),
  ])
  return orders
}
