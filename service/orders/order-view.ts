/*
 * Turns an order into what a sales screen shows: a flat summary, and a detailed view with its
 * lines, sums and ready-made payment controls. Both combine the fields that were sent with the
 * sale, the order's current state from `standing` and the sums from `amounts`. `detail` takes the
 * date and the sale type from `summary`, so the two agree. The controls depend on the payment
 * status and on `amountDue`, and the layout of the lines on whether the order is a legacy one.
 */
import { levels, type Member, memberOfId } from '../members/members.ts'
import { stockRecord, warehouseOf } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'
import { staff } from '../staff/staff.ts'
import { profile } from '../store.ts'
import { amountDue, amounts, shownNumber, standing, written } from './order-book.ts'
import { linesOf, type Order, record } from './orders.ts'

/** Makes a text safe for the markup that the service writes. */
const safe = (text: unknown) => String(text ?? '').replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * The Chinese text is what shows at first; both languages go along as attributes. The texts are
 * put in as they are, so pass only ones without markup signs. `more` follows the last attribute
 * directly and has to begin with a space.
 */
const both = (tag: string, zh: string, en: string, more = '') =>
  `<${tag} class="clang_text" data-lang="${zh}" data-lang_en="${en}"${more}>${zh}</${tag}>`

/**
 * Read once, when the module loads, from the profile of the first member of staff. So the list
 * must not be empty, and the choices are the same for all orders.
 */
const methods = Object.keys(profile(staff[0]!).payout_way as object)

/**
 * An order paid in two ways gives both names, such as "信用卡 + 貨到支付".
 */
const payments = ({ fields }: Order) => Object.keys(record(fields.pay_array)).join(' + ')

/**
 * `checkout_price` is what is paid so far if the order's state has that, even if it is 0, and
 * otherwise the total that was asked. `order_type` is that of the first line alone, and 0 for an
 * empty cart.
 */
export function summary(order: Order) {
  const { fields } = order
  const now = standing(order)
  const { total_price } = amounts(order)
  return {
    // Services write ids as numbers, and amounts as texts.
    order_id: Number(order.order_no),
    order_status: now.order_status,
    payment_status: now.payment_status,
    ship_status: now.ship_status,
    order_date: written(new Date(order.order_date)),
    ship_type: now.ship_type,
    ship_name: now.ship_name,
    ship_phone: now.ship_tel,
    ship_tel: now.ship_tel,
    ship_address: now.ship_address,
    ship_country_text: now.online ? '澳門' : '',
    user_email: fields.mem_email || null,
    pay_way: now.pay_way,
    pay_way_text: payments(order),
    pay_array: JSON.stringify(fields.pay_array ?? null),
    checkout_price: now.paid ?? fields.checkoutprice,
    total_price: total_price.toFixed(2),
    order_type: Number(linesOf(fields.cart_list)[0]?.[1].itemtype) || 0,
    sale_type: now.online ? 'online' : 'pos',
    ver: now.legacy ? 2 : 3,
    kavo_id: now.kavo_id,
    kavo_is_api: now.kavo_is_api,
  }
}

/** What a past order tells of a line as it was sold: of names, the Chinese ones alone. */
const toldOfLine = [
  ...['item_name', 'item_qty', 'item_price', 'item_subtotal', 'item_o_price', 'item_subototal', 'item_pt', 'item_ptu'],
  ...['item_pt_total', 'item_ptu_total', 'item_id', 'stock_id', 'sub_sku', 'sub_barcode', 'super_option_text'],
  ...['super_option_total', 'super_option_val', 'super_option_json', 'super_price', 'package_val', 'package_items_chk'],
  ...['discount_product', 'addon_product', 'cs_id', 'arr_date'],
]

function orderLine(shop: Shop, order: Order, key: string, line: Record<string, string>) {
  // Stock figures are read when the order is shown, while the rest of the line is as it was sold.
  // Goods without a stock record get empty ids and zeros instead of failing.
  const stock = stockRecord(shop, line.stock_id!)
  return {
    ...Object.fromEntries(toldOfLine.flatMap((name) => (name in line ? [[name, line[name]]] : []))),
    package_items: Object.fromEntries(
      linesOf(line.package_items).map(([id, { item_qty, item_name, item_subname }]) => [
        id,
        { item_qty, item_name, item_subname },
      ]),
    ),
    item_code: line.item_id,
    item_subname: line.sub_name,
    item_thumb: line.item_img,
    item_type: line.itemtype,
    itemsub_skucode: line.sub_sku,
    sub_id: stock?.sub_id ?? '',
    item_subid: stock?.sub_id ?? '',
    stock_qty: stock?.item_qty ?? 0,
    oversale: stock?.oversale ?? 0,
    warehouse_id: warehouseOf(line.stock_id),
    return_val: standing(order).returned[key] ?? null,
    return_record: null,
  }
}

/**
 * The older layout has fewer fields under other names, and `detail` sends these lines as a plain
 * list, without the keys that newer ones have.
 */
const legacyLine = (line: Record<string, string>) => ({
  item_name: line.item_name,
  item_style: line.sub_name,
  sku: line.sub_sku,
  sku2: '',
  item_code: line.item_id,
  item_thumb: line.item_img,
  arr_date: '',
  item_price: line.item_price,
  item_qty: line.item_qty,
})

/** How an order may be paid, changed and refunded, with the controls for it. */
function paymentMarkup(order: Order): string {
  const { payment_status, slip } = standing(order)
  const now = payments(order)
  // The whole text is compared, so for an order paid in two ways neither of the two is selected.
  const options = methods.map((name) => `<option value="${name}"${name === now ? ' selected' : ''}>${name}</option>`)
  const choice = `<select id="updatepayway">${options.join('')}</select>`
  const button = (id: string, zh: string, en: string, more = '') =>
    `<input type="button" id="${id}" value="${zh}" class="clang_text" data-lang="${zh}" data-lang_en="${en}"${more}>`
  // What is due is 0 unless the status is A, B or P. For example, an order of 122.40 with status P
  // and 22.40 paid has 100 due: `open` and `some` hold, `paid` doesn't, so staff can take the rest
  // or refund. With status C nothing is due, but the method can still be changed.
  const due = amountDue(order)
  const open = due > 0
  const paid = payment_status === 'C'
  const some = paid || payment_status === 'P'
  return [
    open && both('b', `尚欠 $${due.toFixed(2)}`, `Due: $${due.toFixed(2)}`),
    (open || paid) && choice,
    open && button('chgpayment2', '收款並更改支付方式', 'Take the payment'),
    paid && button('chgpayment', '更改支付方式', 'Change payment method'),
    some && button('refundpayment', '退款', 'Refund'),
    payment_status === 'D' && button('refundpayment', '退款', 'Refund', ' disabled'),
    some && order.fields.mem_id && button('refund_voucher_modal', '購物金全額退款', 'Refund to voucher'),
    slip &&
      `<a class="get_transfer_order clang_text" data-order_id="${order.order_no}" data-lang="查看轉賬單" data-lang_en="View transfer statement">查看轉賬單</a>`,
  ]
    .filter(Boolean)
    .join(' ')
}

/**
 * The keys are the letters of `Standing`. A letter that is added there needs a text here as well:
 * the loose type doesn't make the compiler ask for it, and `detail` would send no text.
 */
const named: Record<string, Record<string, string>> = {
  order: { A: '處理中', B: '已確認', C: '已取消', D: '已完成', X: '已關閉' },
  payment: { A: '未付款', B: '付款待確認', C: '已付款', D: '已退款', E: '待退款', P: '部分付款' },
  ship: {
    ...{ A: '備貨中', B: '已發貨', C: '已到達', D: '已取貨' },
    ...{ E: '已退貨', F: '準備發送', G: '已投櫃', H: '可取貨' },
  },
}

/** What kind of customer it was. Those without a level of the shop are members of the platform. */
function kindOf(member: Member | undefined): string {
  if (!member) return '[非會員]'
  // The member's level must have an entry in `levels`, even if its name is empty, or this line
  // throws.
  const { name } = levels[member.level]
  return name ? `<a class="viewmemhistory" id="mh${member.id}">${safe(name)}</a>` : '[VELA會員]'
}

export function detail(shop: Shop, order: Order) {
  const { fields } = order
  const now = standing(order)
  // These sums are spread into `vela_order_list` last, as texts with two decimals. Whatever is
  // added to `amounts` therefore appears there by itself, has to be a number, and replaces a field
  // of the same name.
  const sums = amounts(order)
  const lines = linesOf(fields.cart_list)
  // The view has room for one code, so the first entry that has one is taken.
  const coupon = linesOf(fields.coupon_discount_info_array).find(([, { coupon_code }]) => coupon_code)?.[1]
  const view = summary(order)
  return {
    orderid_text: shownNumber(order),
    order_date: view.order_date,
    paydate: now.paydate,
    getstaff: fields.staffmail ?? null,
    order_status: now.order_status,
    order_status_text: named.order![now.order_status],
    payment_status: now.payment_status,
    payment_status_text: named.payment![now.payment_status],
    ship_status: now.ship_status,
    ship_status_text: named.ship![now.ship_status],
    mustdonapay: now.pay_way === 'dona' && amountDue(order) > 0 ? '1' : 0,
    usertypetext: kindOf(memberOfId(shop, fields.mem_id)),
    cus_name: fields.mem_name ?? '',
    cus_email: fields.mem_email || null,
    comment: now.comment || null,
    pay_way_text: safe(payments(order)),
    payhtml: paymentMarkup(order),
    shiptype: now.ship_text,
    shipaddress: [now.ship_name, now.ship_tel, now.ship_address].filter(Boolean).join('\n'),
    order_product: now.legacy
      ? lines.map(([, line]) => legacyLine(line))
      : Object.fromEntries(lines.map(([key, line]) => [key, orderLine(shop, order, key, line)])),
    vela_order_list: {
      order_date: view.order_date,
      order_status: now.order_status,
      ship_type: now.ship_type,
      sale_type: view.sale_type,
      kavo_id: now.kavo_id,
      kavo_is_api: String(now.kavo_is_api),
      user_id: Number(fields.mem_id) || 0,
      vip_lvname: fields.lv_name ?? '',
      vip_offer: sums.vip_discount ? fields.lv_off : 0,
      coupon_code: coupon?.coupon_code ?? '',
      qc_discount: 0,
      payment_fee: 0,
      plastic_bag_charge: 0,
      discount_shipping_fee: 0,
      ...Object.fromEntries(Object.entries(sums).map(([name, sum]) => [name, sum.toFixed(2)])),
    },
    order_sms_list2: now.messages.length ? now.messages : null,
    total_sms: now.messages.length,
  }
}
