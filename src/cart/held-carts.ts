import { plainDay, plainTime } from '../lib/dates.ts'
import { now_currency_price } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { sure } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { isOffline } from '../offline/is-offline.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { productName } from '../products/names.ts'
import { currentCart, hasGoods, readCart, replaceCart, together } from '../sale/cart.ts'
import { cartSums } from '../sale/cart-sums.ts'
import { paidWithPoints } from '../sale/points.ts'
import { mayBecome, refusedOrder } from '../sale/refused.ts'
import { sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { Cart, HeldCart } from '../sale/types.ts'
import { shopNames } from '../settings/shops.ts'

/** A cart as it is parked. */
export function parked(cartlist: Cart, now: Date, searchmeminfo: string): HeldCart {
  const quantities = Object.values(cartlist).map(({ item_qty }) => Math.max(0, item_qty))
  const total_product = quantities.reduce((sum, quantity) => sum + quantity, 0)
  return { cartlist, save_date: `${plainDay(now)} ${plainTime(now)}:`, searchmeminfo, total_product }
}

/** Parks the cart, so that the next customer can be served. What was tapped for this one still goes with it. */
export async function on_save_cart_click(): Promise<void> {
  if (pos.holds_credit() || !pos.leave_early_scans()) return
  await pos.scan_for_next(park)
}

async function park(): Promise<void> {
  await saleWork.doneFirst()
  const cart = currentCart()
  if (!hasGoods(cart)) {
    toast.warning(t('購物車未有商品!', 'There is nothing in the cart!'))
    return
  }
  const entry = parked(cart, new Date(), sale.foundBy)
  entry.shop_id = store.get('shop_id')
  const refused_order = refusedOrder()
  if (refused_order) entry.sent = { refused_order }
  store.set('savecartlist', [...store.get('savecartlist'), entry])
  pos.cleancart(1)
  run([op.mark_held_carts, op.upload_tmp])
  toast.success(t('已成功暫存此購買清單', 'This purchase list has been successfully saved'), 1000)
}

/** The button to them tells how many there are. */
export function mark_held_carts(): void {
  const held = store.get('savecartlist').length
  el('savecart_btn').classList.toggle('success_badge', held > 0)
  el('savecart_btn').dataset.count = String(held || '')
}

/** `2024-3-5 9:7:3:` as people write it. */
const written = (save_date: string): string => {
  const [year, month, day, hour, minute] = (save_date.match(/\d+/g) ?? []).map((number) => number.padStart(2, '0'))
  return `${year}-${month}-${day} ${hour}:${minute}`
}

/** Staff know a parked cart by what is in it and what it comes to. */
function entry({ cartlist, total_product, save_date, searchmeminfo }: HeldCart, kvalue: number): Html {
  const lines = Object.values(readCart(cartlist))
  const [first] = lines
  return html`<li class="row" id="scl${kvalue}">
    <button class="opensetcart" data-kvalue="${kvalue}">
      <strong>${first && productName(first)}${lines.length > 1 && ' …'}</strong>
      <strong class="num">${now_currency_price(cartSums(lines).net.subtotal)}</strong>
      <span class="soft num">${both(`清單數量: ${total_product} 件`, `Quantity: ${total_product}`)} · ${written(save_date)}</span>
      ${searchmeminfo && html`<span class="soft">${both('會員', 'Member')}: ${searchmeminfo}</span>`}
    </button>
    <button class="bare danger delcartlist" data-kvalue="${kvalue}" title="${t('刪除', 'Delete')}">${icon('trash')}</button>
  </li>`
}

export function show_held_carts(): void {
  const list = store.get('savecartlist')
  const none = html`<p class="soft">${both('未有暫存訂單', 'No order is on hold')}</p>`
  put(el('savelistarea'), list.length ? html`<ul>${list.map(entry)}</ul>` : none)
  pos.mark_held_carts()
}

/**
 * Takes a parked cart up again, with the prices that it had. The sale before it has ended. An entry that stays in the
 * list is goods to sell anew: what this sale was sent as goes with the cart alone.
 */
export function opensetcart(kvalue: number): void {
  const held = store.get('savecartlist')[kvalue]
  if (!held) return
  taps.settleAll()
  together(() => {
    pos.end_sale()
    if (held.sent) {
      store.set('refused_order', held.sent.refused_order)
      const { sent: _, ...plain } = held
      store.set(
        'savecartlist',
        store.get('savecartlist').map((entry, at) => (at === kvalue ? plain : entry)),
      )
      if (el('tmp_cart_auto_clean').value !== '1') pos.upload_tmp()
    }
    replaceCart(readCart(held.cartlist))
  })
  if (held.searchmeminfo) pos.addmyidfn(held.searchmeminfo)
  if (el('tmp_cart_auto_clean').value === '1') delcartlist(kvalue)
  modal.close('savelist')
  panels.open('pos')
}

function delcartlist(kvalue: number): void {
  store.set(
    'savecartlist',
    store.get('savecartlist').filter((_, at) => at !== kvalue),
  )
  run([op.show_held_carts, op.upload_tmp])
}

export function cleanbookmark(): void {
  store.remove('savecartlist')
  run([op.show_held_carts, op.upload_tmp])
}

/** A cart is sold in the shop that it was parked in, from that shop's stock. */
function liesElsewhere(kvalue: number): boolean {
  const { shop_id = '' } = store.get('savecartlist')[kvalue] ?? {}
  if (!shop_id || shop_id === store.get('shop_id')) return false
  const [zh, en] = shopNames(shop_id) ?? [shop_id, shop_id]
  dialog.alert(
    t(
      `此清單在「${zh}」暫存，請先在設置更改店舖。`,
      `This order was put on hold in ${en}. Change the shop in the settings first.`,
    ),
  )
  return true
}

/** Nobody can look a member up without the service, nor spend that member's points. */
function needsMember(kvalue: number): boolean {
  const { cartlist = {}, sent } = store.get('savecartlist')[kvalue] ?? {}
  if (!isOffline() || sent || !Object.values(cartlist).some(paidWithPoints)) return false
  const [zh, en] = [
    '此清單有會員以積分換購的商品，請待網絡恢復後再打開。',
    'This order has goods that a member pays for with points. Open it when the network is back.',
  ]
  dialog.alert(t(zh, en))
  return true
}

export function on_opensetcart_click({ dataset }: HTMLElement): void {
  const [zh, en] = [
    '是否要打開暫存訂單(清空購物車)',
    'Do you want to open the temporary order (clear the shopping cart)?',
  ]
  if (pos.holds_credit()) modal.close('savelist')
  else if (liesElsewhere(Number(dataset.kvalue)) || needsMember(Number(dataset.kvalue))) return
  else if (pos.leave_early_scans() && mayBecome({}, () => sure(zh, en))) pos.opensetcart(Number(dataset.kvalue))
}

function on_delcartlist_click({ dataset }: HTMLElement): void {
  if (sure('是否要刪除暫存訂單？', 'Do you want to delete the temporary order?')) delcartlist(Number(dataset.kvalue))
}

function on_cleanbookmark_click(): void {
  if (sure('是否要清空所有暫存清單資料嗎？', 'Do you want to clear all temporary list data?')) cleanbookmark()
}

export const heldCartsRows: Row[] = [
  ['click', '#savecart_btn', op.show_held_carts],
  ['click', '.opensetcart', on_opensetcart_click],
  ['click', '.delcartlist', on_delcartlist_click],
  ['click', '#cleanbookmark', on_cleanbookmark_click],
  ['click', '#save_cart', op.on_save_cart_click],
]
