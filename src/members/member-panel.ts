/*
 * Draws who the customer of the current sale is: the name, level, points and menu of a member, or
 * a walk-in or take-away client. `show_buyer` reads `sale`, lets `drawMember` or `drawNobody` fill
 * the panel, and then sets the marks that both cases share. What `drawMember` fills, `drawNobody`
 * must empty or overwrite, or the last member's data would stay in sight. `levelWords` is read at
 * each drawing, so replaced words show from the next one on.
 */
import { isOn } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { fromService } from '../lib/page/foreign.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { all, el, setText } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { pos } from '../pos.ts'
import { levelNames, sale } from '../sale/sale.ts'
import type { Member } from '../sale/types.ts'

/** Older sales screens replace these words: the one after the name of a level, and the menu entries for its discounts. */
export const levelWords: { ending: Words; discounts: readonly Words[] } = {
  ending: ['級別', ' level'],
  discounts: [
    ['使用會員折扣(預售)', 'Use the member discount (pre-sale)'],
    ['使用會員折扣(團購)', 'Use the member discount (group purchase)'],
    ['使用會員折扣(代購)', 'Use the member discount (purchasing)'],
  ],
}

/** The name of the level's discount for the sums under the cart, and its percentage. */
export const levelLabels = (member: Member | undefined, percent: unknown): [Html, string] => {
  // A level named Gold with 5 gives "GOLD級別", "GOLD level" and "5% OFF". Without a member, only
  // the ending is left.
  const [zh, en] = member ? levelNames(member) : ['', '']
  const [after, afterEn] = levelWords.ending
  return [both(`${zh.toUpperCase()}${after}`, `${en.toUpperCase()}${afterEn}`), `${percent}% OFF`]
}

/** Whether the member is in the points plan; undefined if the shop has none. */
function planOf({ set_pt, pt_save_type, pt_auto_save }: Member): 'in' | 'out' | undefined {
  // Both settings must be on. Otherwise the label of the plan stays empty and the menu has no
  // entry for it.
  if (!isOn(set_pt) || !isOn(pt_save_type)) return undefined
  return isOn(pt_auto_save) ? 'in' : 'out'
}

/** The entries of the member's menu that the service doesn't send. */
const entries = () =>
  [
    ...levelWords.discounts.map((words, i) => ['use_lv_off', 'item_type', String(i + 1), ...words] as const),
    ['coupon_list', 'user_id', '', '優惠券列表', 'Coupon list'],
  ] as const
/**
 * The key is the present state, so a member who is in the plan is offered to leave it.
 */
const plans = {
  in: ['pt_auto_save_cancel', 'user_id', '', '取消積分計劃', 'Leave the points plan'],
  out: ['pt_auto_save_add', 'user_id', '', '加入積分計劃', 'Join the points plan'],
} as const

function drawMenu(member: Member): void {
  const plan = planOf(member)
  // An entry with an empty value carries the member's id, as the coupon list does. The discount
  // entries carry their sale type, 1 to 3.
  const rows = [...entries(), ...(plan ? [plans[plan]] : [])].map(
    ([kind, name, value, zh, en]) =>
      html`<button class="${kind}" data-${name}="${value || member.user_id}">${both(zh, en)}</button>`,
  )
  put(el('checkorder'), html`${fromService(member.viewhtml)}${rows}`)
  pos.change_clang_active()
}

function drawMember(member: Member): void {
  const { now_pt, total_sum, total_vela_order } = member
  // The customer display shows the name, so it must never be a phone number.
  put(el('mem_name'), member.info_name ? html`${member.info_name}` : both('會員', 'Member'))
  setText('#mem_email', member.email)
  setText('#mem_tel', member.username)
  put(el('lv_name'), both(...levelNames(member)))
  setText('#lv_off', member.lv_off0)

  // With no points this is false, which empties the place instead of showing a 0.
  const points = Number(now_pt) > 0 && html`${icon('star')}<b>${now_pt}</b> <small>${both('積分', 'points')}</small>`
  put(el('nowpt'), html`${points}`)
  // The total is compared as text: "0.00" is left out, but "0" is still shown as a price.
  put(
    el('voucher_total_sum'),
    html`${total_sum !== '0.00' && html`${icon('wallet')}<b>${now_currency_price(total_sum)}</b>`}`,
  )

  const plan = { in: both('(積分計劃)', '(Points plan)'), out: both('(非積分計劃)', '(Not in the points plan)') }
  for (const label of all('.pt_auto_save_html')) put(label, html`${plan[planOf(member)!]}`)
  const badge = html`<button class="ship_status_e_order label" data-info_tel="${member.info_tel}" title="${t('可取貨訂單', 'Orders available for pickup')}">${icon('box')}${total_vela_order}</button>`
  // Without orders to pick up, the place is emptied, which also removes the badge of the member
  // before.
  for (const place of all('.ship_status_e_order_html')) put(place, html`${Number(total_vela_order) > 0 && badge}`)
  drawMenu(member)
}

function drawNobody(): void {
  put(el('mem_name'), sale.takeAway ? both('外賣', 'Take-away') : both('到店', 'Walk in'))
  put(el('lv_name'), both('客戶', 'client'))
  setText('#lv_off', 0)
  // These places have no text of their own for a client without a member. The name, level and rate
  // are overwritten above.
  const emptied =
    '#nowpt, #voucher_total_sum, #mem_email, #mem_tel, #checkorder, .pt_auto_save_html, .ship_status_e_order_html'
  setText(emptied, '')
}

export function show_buyer(): void {
  if (sale.member) drawMember(sale.member)
  else drawNobody()
  el('lv_name').dataset.walk_in = sale.takeAway ? '0' : '1'
  // Takes the first whole character, even one made of two UTF-16 units. A missing or empty name
  // gives undefined, and the icon is shown.
  const [initial] = sale.member?.info_name ?? ''
  for (const panel of all('.member')) panel.classList.toggle('attached', !!sale.member)
  for (const face of all('.member .face')) put(face, initial ? html`${initial}` : icon('person'))
}
