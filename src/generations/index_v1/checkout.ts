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

/** The service has the cart, and splits it into orders itself: see `checkout`. */
export const order_requests: typeof currentRequests = (order, lines) => {
  keepTypedAddress(order, el('inputemail').value)
  const request: Request = { todo: 'checkout', fields: {}, lines }
  request.fields = { order, request, isAgain: !!refusedOrder() }
  return [request]
}

/** What of the goods the service still has in its cart; nothing if it doesn't answer. */
async function unsold(lines: Cart): Promise<Cart | undefined> {
  const reply = await service.post<ServerCart>('chknowcart', {}, { quiet: true })
  if (!reply.ok) return undefined
  const kept = readKept(reply, '')
  return without(lines, (line) => !(codeOf(line) in kept.lines))
}

/** What is still in the service's cart stays in the one on the screen, to be paid and ordered anew. */
function keep(request: Request, left: Cart, reason = ''): void {
  if (!Object.keys(left).length) return
  request.lines = without(request.lines, (_, key) => key in left)
  const [zh, en] = [
    '部分商品未能落單，仍在購物車內，請重新收款及落單。',
    'Some of the goods were not ordered. They are still in the cart: take the payment for them and check out again.',
  ]
  fail(`${t(zh, en)}\n${reason}`)
}

const texts = ['print_mpos', 'mail_to', 'mail_subject', 'mail_msg', 'mail_toc', 'mail_subjectc', 'mail_msgc'] as const

/** The answers about several orders as one, each text by the number of its order. */
const together = (replies: readonly Reply[]): object =>
  Object.fromEntries(texts.map((name) => [name, Object.fromEntries(replies.map((reply, at) => [at, reply[name]]))]))

const ofOrder =
  'shop_id setshop subdomain staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel'.split(' ')

interface Sale {
  order: Fields
  request: Request
  /** It was sent before, and got no answer. */
  isAgain: boolean
}

async function submit({ order, request, isAgain }: Sale, isSame: boolean) {
  // These orders carry no code that would tell a second one from the first: what has left the cart is sold.
  const before = isAgain ? await unsold(request.lines) : request.lines
  if (!before) return { ok: false, lost: true }
  if (Object.keys(before).length < Object.keys(request.lines).length) {
    keep(request, before)
    const [zh, en] = [
      '訂單之前已成立。如需收據，請在訂單列表補印。',
      'The order was placed before. Its receipt can be printed from the list of orders.',
    ]
    toast.info(t(zh, en), 8000)
    return {}
  }
  if (!isAgain && !isSame) {
    const [zh, en] = [
      '服務的購物車與此畫面不同，請再試一次。',
      'The service has other goods in its cart. Please try again.',
    ]
    return { ok: false, refused: true, reason: t(zh, en) }
  }
  const [{ discount_amount: discount = 0 } = {}] = Object.values(order.discount_info_array as Record<string, Fields>)
  const split = await service.post<{ session_cart: Part[] }>(
    'check_cart',
    { pay_array: order.pay_array, discount },
    { quiet: true },
  )
  const parts = listed(split.session_cart)
  if (!parts.length) return { ...split, ok: false, refused: !split.lost }
  const setrand = parts.length > 1 ? makeid(6) : ''
  const own = Object.fromEntries(ofOrder.map((name) => [name, order[name]]))
  const replies = await Promise.all(
    parts.map(({ type, itemcode, setpayment, payarray, payarray2 }, at) =>
      service.post(
        'checkout_progress_pos',
        {
          ...own,
          setrand,
          setshopname: order.shop_id,
          pay_array: payarray,
          pay_array2: payarray2,
          selectcheckout: type,
          checkoutcode: itemcode,
          testmod: '',
          totaltype: at ? parts.length : 1,
          discount,
          setpayment,
        },
        { quiet: true },
      ),
    ),
  )
  const accepted = replies.filter(({ ok }) => ok)
  const failed = replies.find(({ ok }) => !ok)
  if (!accepted.length) return failed!
  const left = failed && (await unsold(request.lines))
  if (failed && !left) return { ...failed, lost: true, refused: false }
  if (left) keep(request, left, failed.reason)
  return together(accepted)
}

/** Orders what the service has in its cart, in as many orders as it wants. The sale ends once they are all answered. */
export function checkout(own: Fields): Promise<object> {
  const sale = own as unknown as Sale
  return whileOrdering(sale.request.lines, (isSame) => submit(sale, isSame))
}
