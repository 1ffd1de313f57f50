import type { order_requests as currentRequests } from '../../checkout/submit.ts'
import { listed } from '../../lib/lists.ts'
import { makeid } from '../../lib/makeid.ts'
import { el } from '../../lib/page/page.ts'
import { fail } from '../../lib/page/sure.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { type Fields, type Reply, service } from '../../lib/service/service.ts'
import { without } from '../../sale/cart.ts'
import { refusedOrder } from '../../sale/refused.ts'
import type { Cart } from '../../sale/types.ts'
import { keepTypedAddress } from '../classic/mails.ts'
import { discountOf } from '../earliest/one-discount.ts'
import { levelOf } from '../fourth/order.ts'
import { whileOrdering } from './cart.ts'
import { codeOf, readKept, type ServerCart } from './kept-cart.ts'

/** One of the orders that the service makes of its cart, with its share of the payments. */
interface Part {
  type: string
  itemcode: string
  setpayment: string
  payarray: unknown
  payarray2: unknown
}

type Request = ReturnType<typeof currentRequests>[number]

interface Sale {
  order: Fields
  request: Request
  /** It was sent before, and got no answer. */
  isAgain: boolean
}

/** The service has the goods, and splits them into orders. The screen sends one request, which `checkout` answers. */
export const order_requests: typeof currentRequests = (order, lines) => {
  keepTypedAddress(order, el('inputemail').value)
  const request: Request = { todo: 'checkout', fields: {}, lines }
  request.fields = { order, request, isAgain: !!refusedOrder() }
  return [request]
}

/** What of the goods the service still has in its cart; nothing if it doesn't answer. */
async function unsold(lines: Cart): Promise<Cart | undefined> {
  const reply = await service.post<ServerCart>('chknowcart', {}, { quiet: true })
  const kept = readKept(reply, '')
  return reply.ok ? without(lines, (line) => !(codeOf(line) in kept.lines)) : undefined
}

/** What wasn't sold stays in the cart on the screen, to be paid and ordered anew. */
function leaveUnsold(request: Request, left: Cart, reason = ''): void {
  if (!Object.keys(left).length) return
  request.lines = without(request.lines, (_, key) => key in left)
  const zh = '部分商品未能落單，仍在購物車內。如顧客是會員，請重新加入，然後收款及落單。'
  const en =
    'Some of the goods were not ordered and are still in the cart. Add the member again if there is one, take the payment for them, and check out again.'
  fail(`${t(zh, en)}\n${reason}`)
}

const fieldsOfSale =
  'shop_id setshop subdomain staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel'

/** Orders all parts at once, as one code tells that they belong together. */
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

const texts = ['print_mpos', 'mail_to', 'mail_subject', 'mail_msg', 'mail_toc', 'mail_subjectc', 'mail_msgc']

/** The answers about several orders as one, each text by the number of its order. */
const asOne = (replies: readonly Reply[]): object =>
  Object.fromEntries(texts.map((name) => [name, Object.fromEntries(replies.map((reply, at) => [at, reply[name]]))]))

/**
 * What became of an order that got no answer; undefined if it wasn't placed. The service can't tell one that is sent again
 * from a new one, but what has left its cart is sold.
 */
async function placedBefore(request: Request): Promise<object | undefined> {
  const left = await unsold(request.lines)
  if (!left) return { lost: true }
  if (Object.keys(left).length === Object.keys(request.lines).length) return undefined
  leaveUnsold(request, left)
  const en = 'The order was placed before. Its receipt can be printed from the list of orders.'
  toast.info(t('訂單之前已成立。如需收據，請在訂單列表補印。', en), 8000)
  return {}
}

async function submit({ order, request, isAgain }: Sale, isSame: boolean): Promise<object> {
  const before = isAgain && (await placedBefore(request))
  if (before) return before
  if (!isAgain && !isSame) {
    const en = 'The service has other goods in its cart. Please try again.'
    return { ok: false, refused: true, reason: t('服務的購物車與此畫面不同，請再試一次。', en) }
  }
  const payment = { pay_array: order.pay_array, discount: discountOf(order).discount_amount }
  const split = await service.post<{ session_cart: Part[] }>('check_cart', payment, { quiet: true })
  const parts = listed(split.session_cart)
  if (!parts.length) return { ...split, ok: false, refused: !split.lost }
  const replies = await send(parts, order)
  const accepted = replies.filter(({ ok }) => ok)
  const failed = replies.find(({ lost }) => lost) ?? replies.find(({ ok }) => !ok)
  if (failed) {
    const rest = accepted.length ? await unsold(request.lines) : undefined
    if (!rest) return accepted.length ? { lost: true, reason: failed.reason } : failed
    leaveUnsold(request, rest, failed.reason)
  }
  return asOne(accepted)
}

/** Orders what the service has in its cart, in as many orders as it wants. The sale ends once they are all answered. */
export function checkout(own: Fields): Promise<object> {
  const sale = own as unknown as Sale
  return whileOrdering(sale.request.lines, (isSame) => submit(sale, isSame))
}
