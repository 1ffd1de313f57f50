import { cleancart } from '../../cart/clear-cart.ts'
import { cart_changed } from '../../cart/show-cart.ts'
import { mentionOldPrices } from '../../cart/update-cart.ts'
import { isOn } from '../../lib/lists.ts'
import { amount, cents, numeric } from '../../lib/money.ts'
import { inTurn } from '../../lib/one-at-a-time.ts'
import { agreedAllTheSame, warn } from '../../lib/page/sure.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { explain } from '../../lib/service/explain.ts'
import { type Reply, service } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'
import {
  changeCart,
  changed,
  changedValues,
  currentCart,
  hasGoods,
  replaceCart,
  together,
  without,
} from '../../sale/cart.ts'
import { type CartSums, cartSums } from '../../sale/cart-sums.ts'
import { priceList } from '../../sale/price-list.ts'
import { saleWork } from '../../sale/sale-work.ts'
import type { Cart, CartLine } from '../../sale/types.ts'
import { unplacedOrder } from '../../sale/unplaced.ts'
import {
  type Change,
  codeOf,
  difference,
  isDone,
  type Kept,
  type Line,
  readKept,
  type ServerCart,
} from './kept-cart.ts'

/** The service's cart. It is unknown until the first question, after an answer that was lost, and once it is ordered. */
let kept: Kept | undefined
/** The sale of the service's cart has ended, or may have. The service keeps the cart until it is told to empty it. */
let isOver = false
/** The cart on the screen when it was last the same as the service's, and what the service said that it comes to. */
let same: { cart: Cart; sums?: Kept['sums'] } = { cart: {} }
/** The prices typed by staff that the service knows, by code. */
let typed: Record<string, number> = {}
/** The cart that the page began with. */
let restored: Cart | undefined

/** Notes the service's cart, as its answer tells it. The service forgets typed prices with their lines, and so does this. */
function learn(answer: Partial<ServerCart>, list: string): void {
  kept = readKept(answer, list)
  const { lines } = kept
  typed = Object.fromEntries(Object.entries(typed).filter(([code]) => code in lines))
}

/** The service has cleared its cart, since it keeps none for ever. */
function expire(): void {
  toast.warning(t('會話超時，自動清空購物車', 'The session has expired, and the cart was cleared'), 2000)
  learn({}, priceList())
  pos.cleancart()
}

async function ask(): Promise<void> {
  const reply = await service.post<ServerCart>(isOver ? 'cleancart_pos' : 'chknowcart', {}, { quiet: true })
  if (!reply.ok) return
  // The service doesn't say which price list it went by.
  learn(reply, 'unknown')
  const isGone = !isOver && !Object.keys(kept!.lines).length
  isOver = false
  if (isGone && hasGoods(currentCart()) && currentCart() === restored) expire()
}

const nameOf = (product: unknown, style: unknown) => [product, style].filter(Boolean).join(' / ')

/** Shows a line with the service's quantity and, after a change of price, with its price. A quantity of 0 removes it. */
function putBack(code: string, todo: string): CartLine | undefined {
  const cart = currentCart()
  const known = Object.entries({ ...same.cart, ...cart }).find(([, line]) => codeOf(line) === code)
  if (!known) return undefined
  const [key, line] = known
  const { qty: item_qty = 0, price = line.item_price } = kept?.lines[code] ?? {}
  const item_price = todo === 'chgcartitemprice' ? price : line.item_price
  const now = { ...line, item_qty, item_price }
  if (todo === 'chgcartitemprice') typed[code] = price
  else if (!isOn(line.price_change)) delete typed[code]
  // Unlike `changeCart`, this doesn't end a sale without goods: its member is still there.
  replaceCart(item_qty ? { ...cart, [key]: now } : without(cart, (_, other) => other === key))
  return now
}

/** The service accepted a change, but its cart has something else. Asking again won't help, so show what the service has. */
function showInstead(code: string, todo: string): boolean {
  const line = putBack(code, todo)
  if (!line) return false
  const has = `${nameOf(line.item_name, line.sub_name)} × ${line.item_qty}, $${line.item_price.toFixed(2)}`
  warn(
    `服務的購物車與所選的不同。現按服務的顯示，請核對：\n${has}`,
    `The service has something else in its cart. It is shown here now, please check:\n${has}`,
  )
  return true
}

/** Staff may sell more than the service has in stock. Its stock is then set to what they sell. */
async function sellMore({ item_qty }: CartLine, { item_id, item_name, style_name }: Reply): Promise<boolean> {
  const name = nameOf(item_name, style_name)
  const zh = `${name}\n這有可能是顧客留貨或網上訂單留貨！\n請問是否繼續增購？`
  const en = `${name}\nThe rest may be reserved for a customer or an online order.\nSell it all the same?`
  if (!(await agreedAllTheSame(t(zh, en), t('存貨不足', 'Not enough stock')))) return false
  const reply = await service.post('update_item_qty', { item_id, style_name, style_qty: item_qty }, { busy: true })
  if (!reply.ok) explain(reply)
  return !!reply.ok
}

/** Deals with a change that the service didn't make as asked. True if the next change can follow. */
async function dealWith([todo, { item_code = '' }, line]: Change, reply: Reply): Promise<boolean> {
  const code = String(item_code).trim()
  // The goods have left the cart meanwhile, so their change no longer matters.
  if ((reply.ok || reply.refused) && line && !Object.values(currentCart()).some((one) => codeOf(one) === code))
    return true
  if (reply.ok) return showInstead(code, todo)
  if (reply.refused && code) {
    if (todo === 'remove_to_cartpos' && reply.status === 900) {
      expire()
      return true
    }
    if (reply.status === 600 && line && (await sellMore(line, reply))) return true
    if (reply.status === 900) toast.warning(t('會員限定', 'For members only'), 1000)
    else if (reply.status !== 600) explain(reply)
    if (putBack(code, todo)) return true
  } else if (reply.refused) explain(reply)
  return false
}

/** Changes the service's cart step by step until it has these goods. False if that failed. */
async function bring(goods: () => Cart, goesOn = dealWith, list?: string): Promise<boolean> {
  if (!kept) await ask()
  while (kept) {
    const change = difference(kept, goods(), typed, list)
    if (!change) return true
    const [todo, { item_code, newprice, setshop = kept.list }] = change
    const reply = await service.post<ServerCart>(todo, change[1], { busy: true, quiet: true })
    // A removal names no price list: the other goods keep theirs.
    if (reply.ok) learn(reply, String(setshop))
    if (reply.ok && todo === 'chgcartitemprice') typed[String(item_code).trim()] = Number(newprice)
    // Without an answer, the service's cart is unknown: the change may have been made.
    if (!(reply.ok && isDone(kept, change)) && !(await goesOn(change, reply))) kept = undefined
  }
  return false
}

function forget(): void {
  kept = undefined
  isOver = true
}

const refused = (zh: string, en: string) => ({ ok: false, refused: true, reason: t(zh, en) })

/**
 * Has the service order these goods alone: whatever staff scan now is for the next customer. If the same order was sent before,
 * the service's cart may still have its goods, so it is emptied first.
 */
export function orderGoods(goods: Cart, list: string, isAgain: boolean, order: () => Promise<object>): Promise<object> {
  const paid = same.sums?.subtotal
  return inTurn(async () => {
    if (isAgain) forget()
    // Whatever they cost today, they are sold at the price that was paid.
    const paidFor = isAgain ? changedValues(goods, (line) => ({ ...line, price_change: 1 })) : goods
    const isThere = await bring(
      () => paidFor,
      async ([, , line], reply) => reply.status === 600 && !!line && sellMore(line, reply),
      list,
    )
    const isPaid = isAgain || numeric(kept?.sums?.subtotal ?? 0) === numeric(paid ?? 0)
    try {
      if (!isThere)
        return refused(
          '服務未有確認購物車內的商品，請再試一次。',
          'The service did not confirm the goods in the cart. Please try again.',
        )
      if (!isPaid)
        return refused(
          '商品的價格剛才有變，請核對總額後再試。',
          'The prices have just changed. Check the total, and try again.',
        )
      return await order()
    } finally {
      forget()
      pos.ask_prices_again()
    }
  }, 'cart')
}

/** A line with what the service says that it costs and earns. */
function priced(line: CartLine, { price, earned = 0, spent = 0 }: Partial<Line> = {}): CartLine {
  if (price === undefined) return line
  const item_subtotal = amount(cents(price) * line.item_qty)
  const cost = { nowprice: price, item_price: price, item_o_price: price, item_subtotal, item_subototal: item_subtotal }
  const points = { item_pt: earned, item_pt_total: earned, item_ptu: spent / line.item_qty, item_ptu_total: spent }
  return changed(line, { ...cost, ...points })
}

/** Changes the service's cart to the one on the screen, and shows the prices that the service has for it. */
async function follow(): Promise<void> {
  if (!restored) {
    restored = currentCart()
    isOver = !hasGoods(restored)
  }
  // An order without an answer is sent again as it was, so don't price it anew.
  if (unplacedOrder()) return pos.ask_prices_again()
  if (!(await bring(currentCart)) || !kept) {
    pos.ask_prices_again()
    if (hasGoods(currentCart())) mentionOldPrices()
    return
  }
  const { lines, sums } = kept
  together(() => {
    changeCart((cart) => ({ ...changedValues(cart, (line) => priced(line, lines[codeOf(line)])) }))
    same = { cart: currentCart(), sums }
  })
}

/** However the cart was changed, the service's cart follows. */
export const keptByService = {
  update_cart: (): Promise<void> => saleWork.add(inTurn(follow, 'cart')),
  cart_changed(): void {
    cart_changed()
    if (kept && difference(kept, currentCart(), typed)) pos.update_cart()
  },
  cleancart(type?: 0 | 1): void {
    cleancart(type)
    pos.update_cart()
  },
}

/**
 * Has the service restore a cart from a record that it gave before. It would use the price list of the last sale, so it is
 * told the cart's own.
 */
async function load(cartdetail: unknown): Promise<void> {
  const options = { busy: true, quiet: true } as const
  const loaded = await service.post<ServerCart>('loadcart_pos', { cartdetail }, options)
  const setshop = priceList()
  const reply = loaded.ok ? await service.post<ServerCart>('update_cartpos', { setshop }, options) : loaded
  // Without an answer, the service's cart is unknown.
  if (reply.ok) learn(reply, setshop)
  else kept = undefined
}

export const load_cart = (record: unknown): Promise<void> => saleWork.add(inTurn(() => load(record), 'cart'))

/** The sums are the service's, as long as its cart is the same as the one on the screen. */
export function sumsOf(cart: Cart): CartSums {
  const own = cartSums(Object.values(cart))
  if (cart !== same.cart || !same.sums) return own
  const { subtotal, subnsptotal, odiscount } = same.sums
  const sums = { subtotal: numeric(subtotal), regular: numeric(subnsptotal) }
  return { ...own, net: sums, sold: { ...own.sold, ...sums }, saving: numeric(odiscount) }
}
