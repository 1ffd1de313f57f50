import { amount, cents, numeric } from '../../lib/money.ts'
import { inTurn } from '../../lib/one-at-a-time.ts'
import { dialog } from '../../lib/page/dialog.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { explain } from '../../lib/service/explain.ts'
import { type Reply, service } from '../../lib/service/service.ts'
import { pos } from '../../pos.ts'
import { changeCart, changed, currentCart, hasGoods, replaceCart, together, without } from '../../sale/cart.ts'
import { adding, cartSums } from '../../sale/cart-sums.ts'
import { priceList } from '../../sale/price-list.ts'
import { refusedOrder } from '../../sale/refused.ts'
import { saleWork } from '../../sale/sale-work.ts'
import type { Cart, CartLine } from '../../sale/types.ts'
import { type Change, codeOf, difference, type Kept, type Line, readKept, type ServerCart } from './kept-cart.ts'

/** The service's cart. Nobody knows it before the first question, nor once it has become an order. */
let kept: Kept | undefined
/** The cart on the screen when the two were the same last. */
let agreed: Cart = {}
let typed: Record<string, number> = {}
let isNew = true
let isOrdered = false

/**
 * While the cart becomes an order, what is scanned is the next customer's. `isSame` tells whether the service has the very
 * goods that are to be ordered.
 */
export async function whileOrdering<Result>(cart: Cart, work: (isSame: boolean) => Promise<Result>): Promise<Result> {
  isOrdered = true
  try {
    return await work(!!kept && !difference(kept, cart, typed))
  } finally {
    isOrdered = false
    kept = undefined
  }
}

/** The service keeps no cart for ever. */
function expire(): void {
  toast.warning(t('會話超時，自動清空購物車', 'The session has expired, and the cart was cleared'), 2000)
  kept = readKept({}, priceList())
  pos.cleancart()
}

async function ask(): Promise<Kept | undefined> {
  const reply = await service.post<ServerCart>('chknowcart', {}, { quiet: true })
  if (!reply.ok) return undefined
  // Nobody knows which price list it was priced by.
  kept = readKept(reply, 'unknown')
  if (isNew && !Object.keys(kept.lines).length && hasGoods(currentCart())) expire()
  isNew = false
  return kept
}

/** A line is again as the service has it, since it refused a change. */
function putBack(code: unknown): void {
  const qty = kept?.lines[String(code)]?.qty
  const cart = currentCart()
  const [key, line] = Object.entries({ ...agreed, ...cart }).find(([, line]) => codeOf(line) === code)!
  replaceCart(qty ? { ...cart, [key]: { ...line, item_qty: qty } } : without(cart, (_, other) => other === key))
}

/** Staff may sell more than the service knows of: its stock is then what they sell. */
async function sellMore(line: CartLine, { item_name, style_name }: Reply): Promise<boolean> {
  const name = [item_name, style_name].filter(Boolean).join(' / ')
  const zh = `${name}\n這有可能是顧客留貨或網上訂單留貨！\n請問是否繼續增購？`
  const en = `${name}\nThe rest may be reserved for a customer or an online order.\nSell it all the same?`
  if (!dialog.confirm(t(zh, en), t('存貨不足', 'Not enough stock'))) return false
  const reply = await service.post('update_item_qty', { id: line.stock_id, style_qty: line.item_qty }, { busy: true })
  if (!reply.ok) explain(reply)
  return !!reply.ok
}

/** Deals with a change that the service didn't make. Tells whether there is any use in asking for the next one. */
async function settle([todo, { item_code }, line]: Change, reply: Reply): Promise<boolean> {
  if (reply.lost || reply.over || !item_code) {
    if (!reply.over) pos.ask_prices_again()
    explain(reply)
    return false
  }
  if (todo === 'remove_to_cartpos' && reply.status === 900) expire()
  else if (reply.status === 600 && line && (await sellMore(line, reply))) return true
  else {
    if (reply.status === 900) toast.warning(t('會員限定', 'For members only'), 1000)
    else if (reply.status !== 600) explain(reply)
    putBack(item_code)
  }
  return true
}

/** A line with what the service says that it costs and earns. */
function priced(line: CartLine, { price, earned = 0, spent = 0 }: Line): CartLine {
  if (price === undefined) return line
  const subtotal = amount(cents(price) * line.item_qty)
  return changed(line, {
    nowprice: price,
    item_price: price,
    item_o_price: price,
    item_subtotal: subtotal,
    item_subototal: subtotal,
    item_pt: earned,
    item_pt_total: earned,
    item_ptu: spent / line.item_qty,
    item_ptu_total: spent,
  })
}

function show({ lines, sums }: Kept): void {
  together(() => {
    changeCart((cart) =>
      Object.fromEntries(
        Object.entries(cart).map(([key, line]) => [key, priced(line, lines[codeOf(line)] ?? { qty: 0 })]),
      ),
    )
    agreed = currentCart()
    adding.sums = (cart) => {
      const own = cartSums(Object.values(cart))
      if (cart !== agreed || !sums) return own
      const [subtotal, regular] = [numeric(sums.subtotal), numeric(sums.subnsptotal)]
      return {
        ...own,
        net: { subtotal, regular },
        sold: { ...own.sold, subtotal, regular },
        saving: numeric(sums.odiscount),
      }
    }
  })
}

/** Has the service's cart follow the one on the screen, one change at a time, and shows what it costs there. */
async function follow(): Promise<void> {
  // What was sent once is sent again as it was.
  if (isOrdered || refusedOrder()) return pos.ask_prices_again()
  if (!kept && !(await ask())) return pos.ask_prices_again()
  for (;;) {
    const change = difference(kept!, currentCart(), typed)
    if (!change) break
    const [todo, fields] = change
    const reply = await service.post<ServerCart>(todo, fields, { busy: true, quiet: true })
    if (todo === 'chgcartitemprice') typed[String(fields.item_code)] = Number(fields.newprice)
    if (reply.ok) kept = readKept(reply, priceList())
    else if (!(await settle(change, reply))) return
  }
  if (!hasGoods(currentCart())) typed = {}
  show(kept!)
}

/** The service takes up a cart that it gave a record of. The record says nothing of the price list. */
async function load(cartdetail: unknown): Promise<void> {
  const reply = await service.post<ServerCart>('loadcart_pos', { cartdetail }, { busy: true, quiet: true })
  if (reply.ok) kept = readKept(reply, 'unknown')
}

export const load_cart = (record: unknown): Promise<void> => saleWork.add(inTurn(() => load(record), 'cart'))

export const update_cart = (): Promise<void> => saleWork.add(inTurn(follow, 'cart'))

/** However the cart was changed. */
export function follow_cart(): void {
  if (kept && !isOrdered && difference(kept, currentCart(), typed)) pos.update_cart()
}
