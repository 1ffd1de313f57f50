import { plainDay, plainTime } from '../lib/dates.ts'
import { now_currency_price } from '../lib/money.ts'
import { type Html, html, icon } from '../lib/page/html.ts'
import { both, t } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { productName } from '../products/names.ts'
import { changed, changedValues, readCart } from '../sale/cart.ts'
import { cartSums } from '../sale/cart-sums.ts'
import type { Cart, CartLine, HeldCart } from '../sale/types.ts'

/** Works out the points for one piece: older tills have parked each line with the points for all its pieces. */
function withPoints(line: CartLine): CartLine {
  const { item_qty, item_pt = 0, item_ptu = 0 } = line
  const { item_pt_total = item_pt, item_ptu_total = item_ptu * Math.sign(item_qty) } = line
  return changed(line, { item_pt_total, item_ptu: item_ptu_total / Math.abs(item_qty), item_ptu_total })
}

/**
 * How parked carts are stored. Staff may open them on another till, whose older or newer sales screen has to understand
 * them.
 */
export const holding = {
  date: (now: Date): string => `${plainDay(now)} ${plainTime(now)}:`,
  write: (cart: Cart): Cart => cart,
  read: (cart: Cart): Cart => changedValues(readCart(cart), withPoints),
  /** For a member's cart that was parked without its price list. Older sales screens keep its prices. */
  forMember: (cart: Cart): Cart => cart,
}

const pieces = (cart: Cart): number => Object.values(cart).reduce((sum, { item_qty }) => sum + Math.max(0, item_qty), 0)

export const parked = (cart: Cart, now: Date, searchmeminfo: string): HeldCart => ({
  cartlist: holding.write(cart),
  save_date: holding.date(now),
  searchmeminfo,
  total_product: pieces(cart),
})

/**
 * Reads a parked cart, which another screen or version may have stored. An unreadable one is shown without goods, so that
 * staff can delete it.
 */
function read(entry: Partial<HeldCart> | null): HeldCart {
  const { cartlist, save_date, searchmeminfo, total_product, ...more } = entry ?? {}
  const lines: readonly (Cart[string] | null)[] = Object.values(cartlist ?? {})
  const isWhole = lines.length > 0 && lines.every((line) => line && Number(line.item_qty))
  const cart = isWhole ? holding.read(cartlist as Cart) : {}
  return {
    ...more,
    cartlist: cart,
    save_date: String(save_date ?? ''),
    searchmeminfo: String(searchmeminfo ?? ''),
    // Older tills didn't count the pieces.
    total_product: Number(total_product ?? pieces(cart)) || 0,
  }
}

export const heldCarts = (): HeldCart[] => store.get('savecartlist').map(read)

/** `2024-3-5 9:7:3:` as people write it. */
const written = (save_date: string): string => {
  const [year, month, day, hour, minute] = (save_date.match(/\d+/g) ?? []).map((number) => number.padStart(2, '0'))
  return minute ? ` · ${year}-${month}-${day} ${hour}:${minute}` : ''
}

/** A parked cart in the list. Staff recognise it by its goods and its total. */
export function heldCartRow(
  { cartlist, total_product, save_date, searchmeminfo, mem_name = searchmeminfo, paid, sent }: HeldCart,
  kvalue: number,
): Html {
  const lines = Object.values(cartlist)
  const [first] = lines
  const state = sent
    ? html`<span class="label">${both('已付款，未完成', 'Paid, not finished')}</span> `
    : paid && html`<span class="label status blue">${both('已付款', 'Paid')}</span> `
  const name = first ? html`${productName(first)}${lines.length > 1 && '\u00a0…'}` : both('未能讀取', 'Cannot be read')
  return html`<li class="row" id="scl${kvalue}">
    <button class="opensetcart" data-kvalue="${kvalue}"${!first && html` disabled`}>
      <strong>${name}</strong>
      <strong class="num">${now_currency_price(cartSums(lines).net.subtotal)}</strong>
      <span class="soft num">${state}${both(`清單數量: ${total_product} 件`, `Quantity: ${total_product}`)}${written(save_date)}</span>
      ${mem_name && html`<span class="soft">${both('會員', 'Member')}: ${mem_name}</span>`}
    </button>
    <button class="bare danger delcartlist" data-kvalue="${kvalue}" title="${t('刪除', 'Delete')}">${icon('trash')}</button>
  </li>`
}
