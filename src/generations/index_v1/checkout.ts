import type { order_requests as currentRequests } from '../../checkout/submit.ts'
import { listed } from '../../lib/lists.ts'
import { makeid } from '../../lib/makeid.ts'
import { sumAmounts } from '../../lib/money.ts'
import { fail } from '../../lib/page/sure.ts'
import { t } from '../../lib/page/texts.ts'
import { type Fields, type Reply, service } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'
import type { Cart, Numeric } from '../../sale/types.ts'
import { unplacedOrder } from '../../sale/unplaced.ts'
import { keepTypedAddress } from '../classic/mails.ts'
import { print_order_receipts as print } from '../classic/receipts.ts'
import { discountOf } from '../earliest/one-discount.ts'
import { levelOf } from '../fourth/order.ts'
import { orderGoods } from './cart.ts'

/** The service keeps the cart, and makes several orders of it. This is one of them, with its share of the payments. */
interface Part {
  type: string
  itemcode: string
  setpayment: string
  payarray: Record<string, Numeric> | null
  payarray2: unknown
}

interface Sale {
  order: Fields
  lines: Cart
  /** It was sent before, and got no answer. */
  isAgain: boolean
}

/** One request for the whole cart. The service doesn't know it: `checkout` below answers, and asks the service for each order. */
export const order_requests: typeof currentRequests = (order, lines) => {
  keepTypedAddress(order)
  const sale: Sale = { order, lines, isAgain: !!unplacedOrder() }
  return [{ todo: 'checkout', fields: { ...sale }, lines }]
}

/**
 * Tells of the orders that were not placed, while others of the same sale were. The service has split the cart, and doesn't
 * say which goods they have: only the receipts and the order history show what was sold.
 */
function tellUnsold(parts: readonly Part[], replies: readonly Reply[]): void {
  const unsold = parts.flatMap(({ type, itemcode, payarray }, at) => {
    const { ok, lost, reason = '' } = replies[at]!
    const paid = sumAmounts(Object.values(payarray ?? {})).toFixed(2)
    const name = [`${at + 1}/${parts.length}`, type, itemcode].join(' ')
    if (ok) return []
    return lost
      ? t(
          `訂單 ${name}：$${paid}，沒有回應，請先查看訂單履歷`,
          `Order ${name}: $${paid}. No answer came: check the order history first`,
        )
      : t(`訂單 ${name}：$${paid}，${reason}`, `Order ${name}: $${paid}. ${reason}`)
  })
  if (!unsold.length) return
  if (replies.some(({ lost }) => lost)) pos.list_orders_since()
  const zh = '部分商品可能未有落單，但顧客已付款。請把收據和訂單履歷上都沒有的商品再次落單，不用再收款；或退款給顧客。'
  const en =
    'Some of the goods may not be ordered, though the customer has paid for them. Order what is neither on a receipt nor in the order history once more, without taking the money again, or give it back.'
  fail([t(zh, en), ...unsold].join('\n'))
}

const fieldsOfSale =
  'shop_id setshop subdomain staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel'

/** Sends an order for each part. They share a code, `setrand`, as one sale. */
function send(parts: readonly Part[], order: Fields): Promise<Reply[]> {
  const ofSale = Object.fromEntries(fieldsOfSale.split(' ').map((name) => [name, order[name]]))
  const setrand = parts.length > 1 ? makeid(6) : ''
  const fields = parts.map(({ type, itemcode, setpayment, payarray, payarray2 }, at) => ({
    ...ofSale,
    lv_name: levelOf(order),
    setrand,
    setshopname: order.shop_id,
    pay_array: payarray,
    pay_array2: payarray2,
    selectcheckout: type,
    checkoutcode: itemcode,
    testmod: '',
    totaltype: at ? parts.length : 1,
    discount: discountOf(order).discount_amount,
    setpayment,
  }))
  return Promise.all(fields.map((own) => service.post('checkout_progress_pos', own, { quiet: true })))
}

async function submit(order: Fields): Promise<object> {
  const payment = { pay_array: order.pay_array, discount: discountOf(order).discount_amount }
  const split = await service.post<{ session_cart: Part[] }>('check_cart', payment, {
    quiet: true,
    otherwise: t(
      '服務的購物車已過期。請核對總額，然後再次落單。',
      'The service’s cart has expired. Check the total, and check out again.',
    ),
  })
  const parts = listed<Part>(split.session_cart)
  // Nothing was ordered yet, so a missing answer counts as a refusal.
  if (!parts.length) return split.over ? split : { ok: false, refused: true, reason: split.reason }
  const replies = await send(parts, order)
  const accepted = replies.filter(({ ok }) => ok)
  if (!accepted.length) return replies.find(({ lost }) => lost) ?? replies[0]!
  tellUnsold(parts, replies)
  return { accepted }
}

/** Orders the goods, in as many orders as the service wants. The sale ends once they are all answered. */
export function checkout(own: Fields): Promise<object> {
  const { order, lines, isAgain } = own as unknown as Sale
  return orderGoods(lines, String(order.setshop), isAgain, () => submit(order))
}

const texts = ['print_mpos', 'mail_to', 'mail_subject', 'mail_msg', 'mail_toc', 'mail_subjectc', 'mail_msgc']

/** Each order has a receipt and mails of its own. */
export function print_order_receipts({ accepted }: Reply, _: number, order?: Fields): void {
  for (const reply of accepted as Reply[]) {
    const own = Object.fromEntries(texts.map((name) => [name, { 0: reply[name] }]))
    print(own as Reply, 1, order)
  }
}
