import { isChoosing } from '../choices/choices.ts'
import { isOn } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { agreed, agreedAllTheSame, sure } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { still } from '../lib/still.ts'
import { fingerprints } from '../lib/store/fingerprint.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { givenDiscounts } from '../promotions/discounts.ts'
import { currentCart, hasGoods, replaceCart, together } from '../sale/cart.ts'
import { codeOfSale } from '../sale/code.ts'
import { paidWithPoints } from '../sale/points.ts'
import { priceList } from '../sale/price-list.ts'
import { changeSale, memberId, memberName, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { HeldCart } from '../sale/types.ts'
import { mayBecome, unplacedOrder } from '../sale/unplaced.ts'
import { shopNames } from '../settings/shops.ts'
import { heldCartRow, heldCarts, holding, parked } from './held-cart.ts'
import { heldNames, removedCarts } from './held-marks.ts'

/**
 * Parks the cart, so that the next customer can be served. Products that were tapped just before are parked with it.
 */
export async function on_save_cart_click(): Promise<void> {
  if (pos.warn_of_taken_money() || !(await pos.leave_early_scans())) return
  await pos.scan_for_next(mayPark, park)
}

async function mayPark(): Promise<boolean> {
  await saleWork.doneFirst()
  if (isChoosing()) return false
  if (hasGoods(currentCart())) return true
  toast.warning(t('購物車未有商品!', 'There is nothing in the cart!'))
  return false
}

function park(): void {
  const entry = parked(currentCart(), new Date(), sale.foundBy)
  entry.shop_id = store.get('shop_id')
  entry.sale_code = codeOfSale()
  entry.list = priceList()
  if (sale.member) Object.assign(entry, { mem_id: memberId(), mem_name: memberName(sale.member) })
  if (sale.pickupPhone) entry.pickup_phone = sale.pickupPhone
  if (sale.mailTo) entry.mail_to = sale.mailTo
  if (sale.takeAway && !sale.member) entry.take_away = 1
  if (isOffline() || saleWork.isPostponed('prices')) entry.old_prices = 1
  const [refused_order, discounts] = [unplacedOrder(), givenDiscounts()]
  if (refused_order) entry.sent = { refused_order }
  else if (discounts[0]) entry.discounts = discounts
  store.set('savecartlist', [...store.get('savecartlist'), entry])
  pos.cleancart(1)
  run([op.mark_held_carts, op.upload_tmp])
  toast.success(t('已成功暫存此購買清單', 'This purchase list has been successfully saved'), 1000)
}

/** Shows on the button how many carts are parked. */
export function mark_held_carts(): void {
  const held = store.get('savecartlist').length
  el('savecart_btn').classList.toggle('success_badge', held > 0)
  el('savecart_btn').dataset.count = String(held || '')
}

export function show_held_carts(): void {
  const list = heldCarts()
  const none = html`<p class="soft">${both('未有暫存訂單', 'No order is on hold')}</p>`
  put(el('savelistarea'), list.length ? html`<ul>${list.map(heldCartRow)}</ul>` : none)
  pos.mark_held_carts()
}

const codeOf = (held: HeldCart | null): string | undefined => held?.later_code ?? held?.sale_code

/** Some shops keep a parked cart in the list after it was opened. The code of its sale finds it there. */
function changeHeld(code: string, change: Partial<HeldCart>): void {
  const list = store.get('savecartlist')
  if (!code || !list.some((held) => codeOf(held) === code)) return
  store.set(
    'savecartlist',
    list.map((held) => (codeOf(held) === code ? { ...held, ...change } : held)),
  )
  run([op.show_held_carts, op.upload_tmp])
}

/** Staff are asked before a paid cart is sold again. */
export const mark_paid_cart = (code: string): void => changeHeld(code, { paid: 1 })

/** If staff give up an order, the goods that stay in the cart are a new sale, with a new code. */
export const recode_held_cart = (code: string, later_code: string): void => changeHeld(code, { later_code })

/** Looks up the member of a parked cart. If that fails, the cart loses its member prices. */
async function findOwner(owner: string): Promise<void> {
  await pos.addmyidfn(owner)
  if (!memberId()) await pos.update_cart()
}

/**
 * Opens a parked cart on its own price list, in place of the current sale. A member who was looked up before any product was
 * added stays, unless the parked cart has another member.
 */
export function opensetcart(kvalue: number): void {
  const held = heldCarts()[kvalue]
  if (!held) return
  taps.settleAll()
  const { foundBy, member } = sale
  const owner = held.mem_id ?? held.searchmeminfo
  const isAnothers = !!owner && !!member && ![memberId(), foundBy, member.username, member.email].includes(owner)
  together(() => {
    if (hasGoods(currentCart()) || isAnothers) pos.end_sale()
    else pos.forget_change()
    changeSale({ priceList: held.list })
    // A paid cart that is opened again is a new sale. With the old code, late money for the old sale would pay for it.
    if (!held.paid) {
      const code = codeOf(held)
      if (code) store.set('sale_code', code)
      changeSale({
        pickupPhone: String(held.pickup_phone ?? sale.pickupPhone),
        mailTo: held.mail_to ?? sale.mailTo,
        takeAway: isOn(held.take_away) || sale.takeAway,
      })
      pos.show_buyer()
    }
    // The cart may stay in the list, but its unplaced order must not be sent twice.
    if (held.sent) {
      store.set('refused_order', held.sent.refused_order)
      store.set(
        'savecartlist',
        store.get('savecartlist').map((entry, at) => (at === kvalue ? { ...entry, sent: undefined } : entry)),
      )
      if (el('tmp_cart_auto_clean').value !== '1') pos.upload_tmp()
    }
    const isUnlisted = held.list === undefined && (owner || sale.member)
    replaceCart(isUnlisted ? holding.forMember(held.cartlist) : held.cartlist)
  })
  if (sale.member || (held.old_prices && !isOffline())) pos.update_cart()
  if (owner) saleWork.add(findOwner(owner))
  if (held.discounts && !held.paid) {
    const [zh, en] = held.discounts
    toast.warning(
      t(`此單原有的折扣未有保留，請再次輸入：${zh}`, `The discount was not kept. Please give it again: ${en}`),
      10_000,
    )
  }
  if (el('tmp_cart_auto_clean').value === '1') delcartlist(kvalue)
  modal.close('savelist')
  panels.toCart()
}

function remove(isGone: (at: number) => boolean): void {
  const list = store.get('savecartlist')
  // The list first: on a full device, this makes room.
  store.set(
    'savecartlist',
    list.filter((_, at) => !isGone(at)),
  )
  const gone = heldNames(list.filter((_, at) => isGone(at)))
  store.set('removed_carts', [...removedCarts(), ...gone].slice(-200).join(' '))
  run([op.show_held_carts, op.upload_tmp])
}

const delcartlist = (kvalue: number): void => remove((at) => at === kvalue)

export const cleanbookmark = (): void => remove(() => true)

/** Whether a cart was parked in a shop with another warehouse. It can only be sold there, from that shop's stock. */
function liesElsewhere(kvalue: number): boolean {
  const { shop_id = '' } = heldCarts()[kvalue] ?? {}
  const shop = store.get('vela_shop').find((one) => String(one.shop_id) === shop_id)
  const isHere = shop_id === store.get('shop_id') || String(shop?.warehouse_id) === store.get('warehouse_id')
  if (!shop_id || isHere) return false
  const [zh, en] = shopNames(shop_id) ?? [shop_id, shop_id]
  dialog.alert(
    t(
      `此清單在「${zh}」暫存。有網絡時，請先在設置更改店舖。`,
      `This order was put on hold in ${en}. When you are online, change the shop in the settings first.`,
    ),
  )
  return true
}

/** Whether a cart needs a member while there is no network: nobody could look the member up or spend the points. */
function needsMember(kvalue: number): boolean {
  const { cartlist = {}, sent } = heldCarts()[kvalue] ?? {}
  if (!isOffline() || sent || !Object.values(cartlist).some(paidWithPoints)) return false
  const [zh, en] = [
    '此清單有會員以積分換購的商品，請待網絡恢復後再打開。',
    'This order has goods that a member pays for with points. Open it when the network is back.',
  ]
  dialog.alert(t(zh, en))
  return true
}

/** Recognises parked carts by what staff see of them. Other fields, such as the sale's code, may change while staff are asked. */
const marks = (): string[] =>
  fingerprints(store.get('savecartlist').map((held) => held && [held.save_date, held.cartlist, held.paid, held.sent]))

/** Finds an entry again after staff were asked: the service may have sent another list meanwhile. */
function follow(kvalue: number): () => number {
  const mark = marks()[kvalue]!
  return () => marks().indexOf(mark)
}

export async function on_opensetcart_click({ dataset }: HTMLElement): Promise<void> {
  const place = follow(Number(dataset.kvalue))
  const isPaid = !!heldCarts()[Number(dataset.kvalue)]?.paid
  const ask = isPaid ? agreedAllTheSame : agreed
  const [zh, en] = isPaid
    ? [
        '此訂單已付款。是否再次出售同樣的商品？(清空購物車)',
        'This order is paid. Sell the same goods once more? (Clears the cart)',
      ]
    : ['是否要打開暫存訂單(清空購物車)', 'Do you want to open the temporary order (clear the shopping cart)?']
  if (pos.warn_of_taken_money() || liesElsewhere(Number(dataset.kvalue)) || needsMember(Number(dataset.kvalue))) return
  if (await pos.leave_early_scans())
    await pos.scan_for_next(
      () => mayBecome({}, () => ask(t(zh, en))),
      () => pos.opensetcart(place()),
    )
}

/** Asks staff before parked carts are deleted. If one is paid but not finished, it is the only record of that sale. */
function mayDelete(carts: readonly (HeldCart | undefined)[], zh: string, en: string): Promise<boolean> {
  if (!carts.some((held) => held?.sent)) return sure(zh, en)
  return agreedAllTheSame(
    t(
      '有訂單已付款，但未完成。請先打開該訂單，並在結帳畫面處理。是否要刪除？',
      'An order is paid for, but not finished. Open it first, and finish it in the checkout. Delete?',
    ),
  )
}

async function on_delcartlist_click({ dataset }: HTMLElement): Promise<void> {
  const place = follow(Number(dataset.kvalue))
  if (await mayDelete([heldCarts()[place()]], '是否要刪除暫存訂單？', 'Do you want to delete the temporary order?'))
    delcartlist(place())
}

async function on_cleanbookmark_click(): Promise<void> {
  const isSame = still(() => marks().join())
  if (
    !(await mayDelete(heldCarts(), '是否要清空所有暫存清單資料嗎？', 'Do you want to clear all temporary list data?'))
  )
    return
  // Other carts may have come from the service meanwhile, and one of them may be paid for.
  if (isSame()) cleanbookmark()
  else await on_cleanbookmark_click()
}

export const heldCartsRows: Row[] = [
  ['click', '#savecart_btn', op.show_held_carts],
  ['click', '.opensetcart', on_opensetcart_click],
  ['click', '.delcartlist', on_delcartlist_click],
  ['click', '#cleanbookmark', on_cleanbookmark_click],
  ['click', '#save_cart', op.on_save_cart_click],
]
