import { mayPayAgain } from '../charges/charge-notices.ts'
import { written } from '../charges/journal.ts'
import { keepChosen } from '../charges/ledger.ts'
import { isChoosing } from '../choices/choices.ts'
import { noteReceipt, printSale, tellWhereToReprint } from '../devices/print.ts'
import { fullDay, fullTime } from '../lib/dates.ts'
import { listed, parsed } from '../lib/lists.ts'
import { makeid } from '../lib/makeid.ts'
import { amount, cents } from '../lib/money.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { noteMove } from '../lib/page/moved.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { agreed, agreedAllTheSame, fail, notice } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { dropDiscounts } from '../promotions/sent-discounts.ts'
import { currentCart, hasGoods, replaceCart } from '../sale/cart.ts'
import { cartSums, currentSums } from '../sale/cart-sums.ts'
import { codeOfSale } from '../sale/code.ts'
import { changeSale, memberId, memberName, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { Cart, UnplacedOrder } from '../sale/types.ts'
import { unplacedOrder } from '../sale/unplaced.ts'
import { type Change, changeDue, promiseChange, show_change } from './change-due.ts'
import { cashGiven, keptTooMuch, missing, paymentInWords } from './checkout.ts'
import { newsOfSale } from './news.ts'
import { goodsIn, groupLines, orderFields, partOf, withoutSold } from './order.ts'
import { isUnknown } from './payment.ts'
import { takenOff } from './taken-off.ts'

type Stock = Reply<{ stock_info: string[] }>

/** Only this status means that goods are missing. */
const isShort = ({ status }: Stock): boolean => status === 400

function question(stock: Stock): string {
  if (stock.lost)
    return t('未能檢查庫存，您仍然確認落單嗎?', 'The stock could not be checked. Do you still confirm the order?')
  if (!isShort(stock)) return t('您確認落單嗎?', 'Have you confirmed the order?')
  const short = t(
    '含有庫存不足的商品，您確認落單嗎?',
    'There are items that are out of stock. Do you confirm your order ?',
  )
  return [short, ...listed(stock.stock_info)].join('\n')
}

/** A shop may sell the same goods all day, so staff have to know since when to look. */
function unanswered(sentOn = ''): string {
  return t(
    `服務沒有回應，未能確定訂單是否已成立。請先查看訂單履歷，在 ${sentOn}（收銀機的時間）或之後有沒有包含這些商品的訂單。如有，請在結帳畫面的商品下按「已在訂單履歷找到此訂單」；如沒有，請再次落單。`,
    `No answer came, so it is not clear whether the order was placed. Check the order history first for an order with these goods since ${sentOn} (by the till’s clock). If it is there, tap “The order is in the history” below its goods in the checkout. If not, check out again.`,
  )
}

function why({ lost, over, reason }: Reply, sentOn?: string): string | undefined {
  if (over) return t('您已在其他設備登入', 'You have logged in on another device')
  return lost ? unanswered(sentOn) : reason
}

/**
 * Removes the payments that this order has used. Money that was taken since belongs to the next sale. A payment by credit whose
 * number nobody knows can only be this order's.
 */
export function spendPayments({ voucher_array, use_macaupass_ecr_payment_array }: Fields): void {
  const code = store.get('sale_code')
  // On a full device, this makes room to mark the parked cart as paid.
  store.remove('sale_code')
  pos.mark_paid_cart(code)
  const credits = parsed<object>(voucher_array)
  const terminals = parsed<Record<string, object>>(use_macaupass_ecr_payment_array)
  const without = (now: Record<string, string>, then: object = {}) =>
    Object.fromEntries(Object.entries(now).filter(([number]) => !(number in then || isUnknown(number))))
  const kinds = Object.entries(store.get('use_macaupass_ecr_payment_array'))
  const left = kinds.map(([kind, list]) => [kind, without(list, terminals?.[kind])] as const)
  const open = left.filter(([, list]) => Object.keys(list).length)
  const credit = without(store.get('voucher_array'), credits)
  if (open.length) store.set('use_macaupass_ecr_payment_array', Object.fromEntries(open))
  else store.remove('use_macaupass_ecr_payment_array')
  if (Object.keys(credit).length) store.set('voucher_array', credit)
  else store.remove('voucher_array')
}

/** An order that was sent. The page no longer has its member, discounts and payment once the order is accepted. */
interface SentOrder {
  order: Fields
  paidBy: string
  cash: Change
  off?: UnplacedOrder['off']
  /** The member in the sale at this try. The order itself keeps the member of the first try. */
  member: string
  /** It is sent again: the first time it was refused, or got no answer. */
  again: boolean
  /** The service has refused every earlier try. If an answer was lost, the order may have been placed. */
  notPlaced?: boolean
  /** See `UnplacedOrder`. */
  refused?: UnplacedOrder['refused']
  sentOn?: string | undefined
}

/** One of a sale's requests, and its lines. */
interface OrderRequest {
  todo: string
  fields: Fields
  lines: Cart
}

/** The requests of a sale: one for each consignor. */
export const order_requests = (order: Fields, cart: Cart): OrderRequest[] =>
  groupLines(cart, 'cs_id').map(([cs_id, lines], at) => ({
    todo: 'checkout_pos_v4',
    fields: { ...partOf(order, at), cart_list: lines, cs_id },
    lines,
  }))

/** A warning if points have paid for returned goods, and their member isn't in the sale to get them back. */
function lostPoints(): string {
  const points = -cartSums(Object.values(currentCart()).filter(({ item_qty }) => item_qty < 0)).pointsUsed
  const isTheirs = !!memberId() && memberId() === sale.returnedBy
  if (points <= 0 || isTheirs || unplacedOrder()) return ''
  const name = sale.member && memberName(sale.member)
  const [zh, en] = name
    ? [
        `退貨的 ${points} 積分會退給「${name}」，而不是原訂單的會員。`,
        `The ${points} points paid for the returned goods go to ${name}, who is not the member of that order.`,
      ]
    : [
        `此單沒有會員，退貨的 ${points} 積分不會退回。`,
        `There is no member, so the ${points} points paid for the returned goods cannot be given back.`,
      ]
  return `${t(zh, en)}\n`
}

/** A warning if credit has paid more than the sale costs by now, and this screen can't refund it. */
function refundElsewhere(): string {
  const money = `$${keptTooMuch().toFixed(2)}`
  const zh = `購物金多付了 ${money}，此畫面不能退回。請先以其他方式退款給顧客。`
  const en = `The voucher paid ${money} too much, and this screen cannot refund it. Refund the customer in another way first.`
  return keptTooMuch() ? `${t(zh, en)}\n` : ''
}

/** Asks staff to confirm the order, and tells them first what has changed since they pressed the button. */
export function confirm_order(stock: Stock, news = ''): Promise<boolean> {
  const warnings = lostPoints() + refundElsewhere()
  const ask = warnings || news || stock.lost || isShort(stock) ? agreedAllTheSame : agreed
  return ask(warnings + question(stock), news || notice())
}

/** The whole sale was accepted. Goods and a member that were added since belong to the next customer. */
export function order_accepted({ order, paidBy, cash, member }: SentOrder, left: Cart): void {
  // Staff may have begun a return while this order was on its way. It goes on in the next sale, with its fee.
  const { returns } = cartSums(Object.values(left))
  const { returnOf, returnedBy } = sale
  const otherFee = String(amount(cents(sale.otherFee) - cents(order.other_fee)))
  // A member who was added before an order was sent again belongs to that order, unless the cart has other goods.
  const isNext = memberId() !== (hasGoods(left) ? order.mem_id : member)
  const next = isNext || returns ? sale.foundBy : ''
  // The display thanks the customer. Not without a network: the thanks would arrive late, and show the next customer
  // what this one paid. The message after that only closes the display's prompts.
  if (!isOffline()) pos.publish_to_display({ type: 'finish', msgtext: '感謝您購買!', msgtext2: `支付方式：${paidBy}` })
  pos.ipadcleanmsg()
  panels.close()
  toast.success(t('恭喜! 你已成功落單!', 'Congratulations! You have successfully order!'), 2000)
  pos.cleancart()
  if (returns) changeSale({ returnOf, returnedBy, otherFee })
  if (hasGoods(left)) replaceCart(left)
  show_change(cash)
  if (next) pos.addmyidfn(next)
  else if (hasGoods(left)) pos.update_cart()
}

/**
 * Keeps the part of a sale that was refused, or got no answer, in the cart. It is paid for, and will be sent again
 * unchanged.
 */
function keepUnplaced(order: UnplacedOrder, left: Cart): void {
  store.set('refused_order', order)
  replaceCart(left)
  // The return was accepted with its fee. The next order must not have it again.
  if (!currentSums().returns) pos.remove_return_product()
}

async function isComplete(news = ''): Promise<boolean> {
  const lacking = missing()
  if (lacking) dialog.alert(lacking, news || notice())
  return !lacking && !isChoosing() && (await pos.leave_early_scans()) && mayPayAgain()
}

/**
 * Whether the sale is paid, and staff agree to the order. Products that are scanned before they answer still belong to it: then
 * they are told what has changed, and asked again.
 */
export async function mayOrder(check: () => Promise<Stock | undefined>): Promise<boolean> {
  const news = newsOfSale()
  await saleWork.done()
  let told: string | undefined
  while (await isComplete(news())) {
    if (told === news()) return true
    const stock = await check()
    told = news()
    if (!stock || !(await pos.confirm_order(stock, told))) return false
    await saleWork.done()
  }
  return false
}

/** The goods that the next order would sell. */
export const goods = (): Cart => unplacedOrder()?.cart ?? currentCart()

export function readSale(): SentOrder {
  const before = unplacedOrder()
  if (before)
    return {
      order: { ...before.order, staffmail: store.get('my_email') },
      paidBy: before.paidBy,
      cash: changeDue(),
      off: before.off,
      member: memberId(),
      again: true,
      notPlaced: before.notPlaced,
      refused: before.refused,
      sentOn: before.sentOn,
    }
  return {
    order: orderFields(makeid(6)),
    paidBy: paymentInWords(),
    cash: cashGiven(),
    off: takenOff(currentCart()),
    member: memberId(),
    again: false,
    notPlaced: true,
  }
}

/** Asks the service whether the goods are in stock, and whether returned ones can still come back. */
async function checkGoods(): Promise<Stock | undefined> {
  const [stock, mayReturn] = await Promise.all([
    service.post<{ stock_info: string[] }>('check_stock', { show_cart_data: goods() }, { quiet: true }),
    pos.check_return(),
  ])
  return stock.over || !mayReturn ? undefined : stock
}

/**
 * Tells why an order was refused. The reason is stored until staff close the message, so it appears again in a tab that takes
 * over the cart, or after the next login.
 */
export function tell_refusal(
  heading = t('購物車內的訂單未能成立，請核對款項', 'The order in the cart was not placed. Check what was paid'),
): void {
  const { reason, cart } = store.get('refused_order')
  if (reason && !hasGoods(cart)) dialog.alert(reason, heading, () => store.remove('refused_order'))
}

async function submit(): Promise<void> {
  // The display's prompt closes: a member who signs in from now on would change this sale, or join the next one.
  pos.ipadcleanmsg()
  if (!(await mayOrder(checkGoods))) return

  const [sent, code] = [readSale(), codeOfSale()]
  const now = new Date()
  if (sent.notPlaced || !sent.sentOn) sent.sentOn = `${fullDay(now)} ${fullTime(now).slice(0, 5)}`
  const { order, paidBy, off, sentOn } = sent
  const copies = Number(el('receipt_qty').value)
  const requests = pos.order_requests(order, goods())

  // If the page is closed before the answer comes, exactly this order has to be sent again.
  store.set('refused_order', { reason: unanswered(sentOn), order, paidBy, off, cart: goods(), sentOn })
  promiseChange(sent.cash)
  // In the app on iOS, the button alone tells that the order is on its way.
  if (store.get('setdev') !== 'iOS') dialog.showIndicator()
  await written()
  const replies = await Promise.all(
    requests.map(({ todo, fields }) =>
      service.post(todo, fields, { quiet: true, otherwise: t('訂單未能成立', 'The order was not placed') }),
    ),
  )
  // Products that were scanned meanwhile are for the next customer.
  await saleWork.answered()
  dialog.hideIndicator()

  const news = settle(sent, requests, replies, (accepted) =>
    printSale(
      () => {
        for (const reply of accepted) pos.print_order_receipts(reply, copies, order)
      },
      code,
      order.setrand,
    ),
  )
  if (news) fail(news)
}

/** The orders that the service has refused at every try, with the last reason. */
function surelyRefused(sent: SentOrder, requests: OrderRequest[], replies: Reply[]): Record<string, string> {
  const refused: Record<string, string> = {}
  for (const [i, { lines }] of requests.entries()) {
    const [name, reply] = [goodsIn(lines), replies[i]!]
    const wasRefused = sent.notPlaced || name in (sent.refused ?? {})
    if (wasRefused && !reply.ok && !reply.lost) refused[name] = why(reply) ?? ''
  }
  return refused
}

/**
 * Applies the answers to a sale's requests: it is placed, or not at all, or a part of it has to be sent again. Gives what staff have
 * to read then.
 */
function settle(
  sent: SentOrder,
  requests: OrderRequest[],
  replies: Reply[],
  print: (accepted: Reply[]) => void,
): string {
  const { order, paidBy, off, sentOn } = sent
  const accepted = replies.filter(({ ok }) => ok)
  const failed = replies.filter(({ ok }) => !ok)
  const reason = [...new Set(failed.map((reply) => why(reply, sentOn)))].join('\n')
  const isLost = failed.some(({ lost }) => lost)
  if (isLost) pos.list_orders_since()
  const linesOf = (taken: boolean): Cart =>
    Object.assign({}, ...requests.map(({ lines }, i) => (!!replies[i]!.ok === taken ? lines : {})))
  const left = withoutSold(currentCart(), linesOf(true))
  if (accepted.length) spendPayments(order)
  // If the service has surely placed nothing, the cart is an ordinary one again: staff can change it and how it is
  // paid.
  const mayBePlaced = sent.again || accepted.length > 0 || isLost || failed.some(({ over }) => over)
  if (!mayBePlaced) {
    store.set('refused_order', { reason, order: {}, paidBy: '', cart: {} })
    keepChosen()
    pos.forget_change()
    pos.doubt_credit()
    tell_refusal(t('錯誤', 'Error'))
    return ''
  }
  if (hasGoods(linesOf(false))) {
    // The first order has the discounts. If it was accepted, the rest must not have them again.
    const rest = partOf(order, replies[0]!.ok ? 1 : 0)
    if (accepted.length) dropDiscounts()
    const refused = surelyRefused(sent, requests, replies)
    const notPlaced = Object.keys(refused).length === failed.length
    keepUnplaced({ reason, order: rest, paidBy, off, cart: linesOf(false), notPlaced, refused, sentOn }, left)
    show_change(sent.cash)
  } else {
    // Gifts alone needn't be sent again.
    pos.order_accepted(sent, withoutSold(left, linesOf(false)))
  }
  if (accepted.length) print(accepted)
  // After a lost answer, the reason says that it isn't clear what was ordered.
  const isSplit = accepted.length > 0 && !isLost && hasGoods(linesOf(false))
  const placed = t(
    '已落單，但不包括仍在購物車內的商品。',
    'An order was placed, but without the goods that are still in the cart.',
  )
  // A login that has ended has its own notice.
  if (failed.every(({ over }) => over)) return ''
  return isSplit ? `${placed}\n${reason}` : reason
}

/** One submission at a time, however it is started. */
export const submitOnce = (submit: () => Promise<void>): Promise<void> =>
  alone(async () => {
    document.body.classList.add('submitting')
    try {
      await submit()
    } finally {
      document.body.classList.remove('submitting')
      // An unfinished payment can't be used for an order that was sent without it. The payment's notice says so now.
      pos.show_open_charges()
      pos.show_payment()
    }
  }, 'order')

export const on_gogocheckoutbtn_click = (): Promise<void> => submitOnce(submit)

/**
 * Staff have found an order whose answer was lost: it ends as if the answer had come, but without its receipts. The notice in
 * the checkout says what is still open.
 */
export const order_is_there = ({ dataset }: HTMLElement): Promise<void> =>
  submitOnce(async () => {
    await saleWork.done()
    if (!unplacedOrder()) return
    const [sent, code] = [readSale(), codeOfSale()]
    const requests = pos.order_requests(sent.order, goods())
    const { refused = {} } = sent
    const replies = requests
      .map(({ lines }) => goodsIn(lines))
      .map((name) => ({ status: 0, ok: name === dataset.goods, lost: !(name in refused), reason: refused[name] }))
    settle(sent, requests, replies, () => printSale(() => noteReceipt(tellWhereToReprint), code, sent.order.setrand))
    // The next order's button stands in the place of this one now.
    noteMove('#refused_goods', 1000)
  })

export const submitRows: Row[] = [
  ['click', '#gogocheckoutbtn', on_gogocheckoutbtn_click],
  ['click', '.order_is_there', op.order_is_there],
]
