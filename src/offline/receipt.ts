/*
 * Turns an offline order into the text and control codes of a paper receipt, and prints it when
 * staff click the reprint button. The click gives the order's place in the queue,
 * `print_offline_order` fetches the order and the merchant's settings, and `offlineReceipt`
 * composes the text without reading the store or the clock itself. Texts from the order's names,
 * codes and phone number pass through `printable`, while the commands are added outside it. A look
 * stays in force until another command changes it, so the order of the pieces matters.
 */
import { present } from '../lib/lists.ts'
import { amount, amount_round, cents, sumAmounts } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { language, named, printable, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import type { CartLine } from '../sale/types.ts'
import { amountsOf, type OfflineOrder, receiptNumber } from './order.ts'
import { orderAt } from './queue.ts'

/** The printer commands for the look of the texts. */
const look = {
  start: '\x1b\x1dt\x00\n\x1bR\x0f\x1d!\x01\x1bE\x00',
  left: '\x1ba\x00',
  centre: '\x1ba\x01',
  right: '\x1ba\x02',
  bold: '\x1bE\x01',
  plain: '\x1bE\x00',
  tall: '\x1d!\x01',
  normal: '\x1d!\x00',
  /** Chinese characters have their own commands for the size. */
  chinese: { large: '\x1c!\x0c', tall: '\x1c!\x08\x1dB\x00', normal: '\x1c!\x00' },
  cut: '\x1dVB\x1e\n',
}
const rule = `${'-'.repeat(47)}\n`

/**
 * Adds thousands separators as well: 1234.5 becomes "1,234.50".
 */
const twoDecimals = (value: number): string => value.toLocaleString('en-US', { minimumFractionDigits: 2 })
/**
 * Multiplies whole cents, so that fractions don't add rounding errors: 617.25 × 2 is 61725 × 2 =
 * 123450 cents, or 1234.5.
 */
const worth = ({ item_price, item_qty }: CartLine): number => amount(cents(item_price) * Number(item_qty))

function goods(line: CartLine, at: number, typeNames: readonly string[]): string {
  const { itemtype, sub_barcode, sub_sku, item_price, item_qty } = line
  const [item] = named(line.item_name, line.item_name_en)
  const [variant] = named(line.sub_name, line.sub_name_en)
  // A sale type without a name in the list prints nothing, not "undefined".
  const name = `${typeNames[Number(itemtype)] ?? ''}${item}${variant}`
  const codes = (present(sub_barcode) ? `　　條碼:${sub_barcode}` : '') + (present(sub_sku) ? `　(${sub_sku})` : '')
  // The commands must stay outside `printable`, which takes control characters out of a text.
  return (
    `${look.left} ${at + 1}. ${printable(name)}\n${printable(codes)}\n` +
    `${look.right}$　${Number(item_price)} × ${Number(item_qty)} \t\t\t$ ${twoDecimals(worth(line))}\n`
  )
}

/** The lines for discounts and other fees. */
function changes(order: OfflineOrder): string {
  const { vip_discount, coupon_discount, pos_discount, other_fee } = amountsOf(order)
  // A positive number is money taken off and prints with a minus sign. The fee is negated because
  // it is added: 10 becomes -10 and prints as "$ 10", while a coupon of 23.45 prints as "-$
  // 23.45". Rows of zero are left out.
  const rows = { 會員優惠: vip_discount, 優惠券: coupon_discount, 折扣優惠: pos_discount, 其他費用: -Number(other_fee) }
  return Object.entries(rows)
    .filter(([, off]) => Number(off))
    .map(([name, off]) => `${name}: \t${Number(off) > 0 ? '-' : ''}$ ${Math.abs(Number(off))}\n`)
    .join('')
}

interface Setting {
  storeId: string
  /** The merchant's names of the sale types. */
  typeNames: readonly string[]
  now: Date
}

/** The receipt of an offline sale, ready for a printer. */
export function offlineReceipt(order: OfflineOrder, { storeId, typeNames, now }: Setting): string {
  const { shop_name, order_date, offline_ship_tel, discard_floor_val } = order
  const lines = Object.values(order.cart_list ?? {})
  const shop = printable(shop_name)
  // The sum of the goods before discounts and fees. The total below isn't worked out from it but
  // taken from the order, so it is the price settled at the sale.
  const subtotal = sumAmounts(lines.map(worth))
  const total = Number(order.checkoutprice)
  const paid = Object.entries(order.pay_array ?? {}).map(([method, one]) => `${printable(method)}[$ ${Number(one)}] `)
  // `toISOString` writes UTC, so the time is first moved by the local offset. At UTC+8 the offset
  // is -480 minutes: 09:05:03 local time is 01:05:03 UTC, and eight hours more make the text show
  // 09:05:03.
  const printed = new Date(now.getTime() - now.getTimezoneOffset() * 60_000)
    .toISOString()
    .slice(0, 19)
    .replace('T', ' ')
  // The total turns on bold and tall letters, and the piece after it has to turn both off, or the
  // payments would be printed that way too.
  return [
    `${look.start}${look.chinese.large}${look.centre}${shop}\n\n`,
    `${look.chinese.tall}Receipt(*離線*)\n\n`,
    `${look.chinese.normal}${look.normal}落單日期 :${order_date}\n${rule}`,
    `${look.left}【臨時編號】　${receiptNumber(order, storeId)}\n`,
    present(offline_ship_tel) ? `${look.left}【會員】　${printable(offline_ship_tel)}\n` : '',
    '\n【訂購內容】\n',
    ...lines.map((line, at) => goods(line, at, typeNames)),
    `${look.centre}${rule}${look.right}商品小計:　　\t$ ${subtotal}\n`,
    changes(order),
    Number(discard_floor_val) > 0 ? `捨棄小數點: \t$ ${amount_round(discard_floor_val)}\n` : '',
    `${look.centre}${rule}${look.right}${look.bold}總計:　　\t${look.tall}$ ${total}\n`,
    `${look.centre}${look.normal}${look.plain}${rule}${look.left}【支付方式】\n${paid.join('')}\n\n`,
    `${look.centre}${rule}\x1da\x01${look.centre}${shop}\n`,
    '\n謝謝支持及購買,歡迎下次光臨!\n',
    `${look.centre}打印日期: ${printed}\n\n\n${look.cut}`,
  ].join('')
}

/** Prints the receipt of an order in the queue, always on this computer's own printer. */
export function print_offline_order(key: string | number): void {
  // Unlike the plain list, `orderAt` also finds goods that a full device dropped from it. Without
  // an order at this place, or without goods, there is nothing to print.
  const order = orderAt(key)
  if (!order?.cart_list) {
    toast.error(t('沒有訂單', 'No order'))
    return
  }
  if (pos.getplatform() !== 'browser') {
    const zh = '離線收據只可在電腦的 USB 打印機打印。訂單上傳後，可在訂單履歷補印收據。'
    const en =
      'Offline receipts come out of a computer’s USB printer only. Once the order is uploaded, print it from the order history.'
    dialog.alert(t(zh, en))
    return
  }
  // The sale types are looked up by index in the list for the current language.
  const typeNames = store.get(language() ? 'item_type_arr_en' : 'item_type_arr')
  const text = offlineReceipt(order, { storeId: store.get('store_id'), typeNames, now: new Date() })
  pos.print_out(() => [{ road: 'usb', text }])
}

/**
 * `data-key` holds the order's index in the queue, which `orderAt` turns back into a number.
 */
export const offlineReceiptRows: Row[] = [
  ['click', '.reprint_offline', ({ dataset }) => print_offline_order(dataset.key!)],
]
