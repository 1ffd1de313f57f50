/*
 * Shows staff the coupons that a member can still use, and applies the one they choose. A click
 * asks the service, the usable part of the reply is kept in `offered`, and the cards are drawn
 * from it. The button on a card carries only an id, which is looked up in `offered`, so cards and
 * array must come from the same reply. After each use the cards are drawn again, because the mark
 * on a used coupon is read from the coupon slots while drawing.
 */
import { settings } from '../installation.ts'
import { isOn, listed } from '../lib/lists.ts'
import { cents } from '../lib/money.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { both, named, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { memberId } from '../sale/sale.ts'
import { saleTypeNames } from '../sale/sale-types.ts'
import { couponSlots } from '../sale/slots.ts'
import { typesOf } from './coupon-type.ts'
import { applyCoupon, type Coupon } from './coupons.ts'

/** Whether a coupon can still be used. One without a readable limit can't. */
export const hasUsesLeft = ({ total_coupon_time, coupon_time }: Coupon): boolean =>
  Number.parseInt(String(total_coupon_time), 10) < Number.parseInt(String(coupon_time), 10)

/**
 * Joins the conditions that apply into one line. A coupon whose sale type has no name, with a
 * minimum of 3 counted in pieces and one use so far, gives "Rewards Item only | Minimum purchase 3
 * pcs | Used 1 times".
 */
function terms({ order_type, coupon_buyup, coupon_buyup_type, total_coupon_time }: Coupon): Html {
  const [zh, en] = saleTypeNames[order_type] ?? ['積分換購', 'Rewards Item']
  const texts = [[`只適用於${zh}`, `${en} only`]]
  const [zhBuyup, enBuyup] = isOn(coupon_buyup_type)
    ? [`${coupon_buyup}件`, `${coupon_buyup} pcs`]
    : [`$${coupon_buyup}`, `$${coupon_buyup}`]
  if (cents(coupon_buyup) > 0) texts.push([`購買滿${zhBuyup}`, `Minimum purchase ${enBuyup}`])
  if (Number(total_coupon_time) > 0) texts.push([`已使用${total_coupon_time}次`, `Used ${total_coupon_time} times`])
  return both(texts.map(([zh]) => zh).join(' | '), texts.map(([, en]) => en).join(' | '))
}

type Tag = readonly [applies: (coupon: Coupon) => boolean, ...Words]

/** What a coupon is for, and whose it is. */
export const tags: Tag[] = [
  [({ with_vip }) => isOn(with_vip), 'V.I.P', 'V.I.P'],
  [({ with_sale }) => Number(with_sale) === 0, '非特定商品', 'Regular Priced Items (Except Special Offers)'],
  [({ with_sale }) => Number(with_sale) === 2, '指定商品', 'Selected items'],
  [({ user_id, onetime }) => Number(user_id) === 0 && Number(onetime) === 0, '所有人', 'Everyone'],
  [({ user_id }) => Number(user_id) > 0, '會員專用', 'Member Only'],
]

/**
 * Tags don't exclude each other: a V.I.P coupon with `with_sale` 0 and `user_id` 5 gets three of
 * them. With `with_sale` 1, neither of the two tags about goods appears.
 */
const tagsOf = (coupon: Coupon): Html[] =>
  tags.filter(([applies]) => applies(coupon)).map(([, ...words]) => html`<span class="label">${both(...words)}</span> `)

function card(coupon: Coupon): Html {
  const { coupon_id, coupon_code, coupon_name, coupon_name_en, coupon_type, coupon_val, order_type } = coupon
  // With a single type in `over_type` there is nothing to change to, so the button needs at least
  // two.
  const movable = settings.couponTypeStores.includes(String(coupon.store_id)) && typesOf(coupon).length > 1
  // Each sale type has its own slot, so coupons for different types can be marked at once.
  const used = couponSlots.read(order_type).coupon_id === String(coupon_id)
  return html`<li class="coupon">
    <strong class="num">${Number(coupon_type) === 1 ? `$ ${coupon_val}` : `${coupon_val} %`}</strong>
    <div>
      <b>${both(...named(coupon_name, coupon_name_en))}</b> <small>#${coupon_code}</small>
      <p class="soft">${terms(coupon)}</p>
      <p>${tagsOf(coupon)}</p>
    </div>
    <div>
      ${movable && html`<button class="change_coupon_type" data-coupon_id="${coupon_id}">${both('更改類型', 'Change Type')}</button>`}
      <button class="use_coupon ${used && 'selected'}" data-coupon_id="${coupon_id}">${both('使用', 'Use')}</button>
    </div>
  </li>`
}

let offered: Coupon[] = []

/** Shows the coupons that a member can still use. */
export async function get_coupon_list(user_id: string): Promise<void> {
  const busy = t('正在讀取優惠券...', 'Reading coupons ...')
  const fields = { clang: store.get('clang'), user_id }
  const reply = await service.post<{ shop_coupon_list: Coupon[] }>('get_coupon_list', fields, { busy, latest: true })
  // The sale may have another member by the time the reply comes. Their dialog must not show this
  // member's coupons.
  if (reply.lost || reply.over || user_id !== memberId()) return
  if (reply.refused) return toast.error(t('會員沒有可用的優惠券!', 'No coupons available for members! '), 1000)
  // If every coupon is used up, the dialog still opens, with a line that says there are none.
  offered = listed(reply.shop_coupon_list).filter(hasUsesLeft)
  draw()
  modal.open('couponModal')
}

function draw(): void {
  const none = html`<li class="soft">${both('會員沒有可用的優惠券', 'No coupons available for members')}</li>`
  put(el('coupon_list_html'), offered.length ? html`${offered.map(card)}` : none)
}

function on_use_coupon_click({ dataset }: HTMLElement): void {
  // Data attributes are strings while the service may send ids as numbers, so both are compared as
  // strings.
  const coupon = offered.find(({ coupon_id }) => String(coupon_id) === dataset.coupon_id)
  if (!coupon) return
  applyCoupon(coupon, coupon.coupon_code, html`#${coupon.coupon_code}`)
  // `applyCoupon` may refuse the coupon or put an earlier one back. Drawing from the slots marks
  // whichever really holds.
  draw()
}

export const couponListRows: Row[] = [
  ['click', '.coupon_list', ({ dataset }) => pos.get_coupon_list(dataset.user_id!)],
  ['click', '.use_coupon', on_use_coupon_click],
]
