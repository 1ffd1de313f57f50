import { changeDue, show_change } from '../checkout/change-due.ts'
import { fillPair } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { plainPhone } from '../lib/plain-code.ts'
import { mention } from '../lib/service/explain.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { newest } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import { paidWithPoints } from '../sale/points.ts'
import { changeSale, levelName, memberId, memberName, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { clearCoupon, clearDiscount, couponSlots, discountSlots, isPersonal, saleTypes } from '../sale/slots.ts'
import type { Member } from '../sale/types.ts'
import { giveLevel } from './level.ts'

/** Gives the level discounts of the member just looked up. Discounts that staff have typed stay, except for a 0. */
function applyLevel(other: boolean): void {
  for (const type of saleTypes) {
    const { discount_type, 'discount-percent': percent } = discountSlots.read(type)
    const free = discount_type === '3' || Number(percent) === 0 || (other && discount_type === '2')
    if (free) giveLevel(type)
  }
}

/**
 * Removes the last member's coupons. Older services don't name a coupon's owner: then `user_id` is the token from the coupon's
 * QR code, and the coupon stays if that token has found the new member.
 */
function releaseCoupons(stays = '', foundBy = ''): void {
  modal.close('couponModal')
  for (const type of saleTypes) {
    const { user_id } = couponSlots.read(type)
    if (foundBy && user_id === foundBy) couponSlots.write(type, { user_id: stays })
    else if (isPersonal(user_id) && user_id !== stays) clearCoupon(type)
  }
}

/** Whether the cart has lines paid with a member's points, which leave it together with the member. */
const hasPointsLines = () => Object.values(currentCart()).some(paidWithPoints)

/** If a lookup takes longer, staff may not expect the member any more, so a message tells them. */
const patience = 3000

function tellJoined(): void {
  const name = memberName(sale.member!)
  toast.info(t(`會員「${name}」已加入此單`, `${name} is now the member of this sale`), 6000)
}

/**
 * Asks about members by a text as it stands, since names have wide brackets, and card numbers hyphens. If nobody is found, it may be
 * a number with the wide digits of an input method, and then a phone with hyphens or blanks.
 */
export async function askByText<Own>(
  text: string,
  ask: (search: string) => Promise<Reply<Own>>,
  hasFound: (reply: Reply<Own>) => boolean,
): Promise<Reply<Own>> {
  const [first, ...others] = new Set([text.trim(), text.normalize('NFKC').trim(), plainPhone(text)])
  let reply = await ask(first!)
  for (const search of others) if (!reply.lost && !reply.over && !hasFound(reply)) reply = await ask(search)
  return reply
}

const isMember = ({ user_id }: Reply<Member>): boolean => !!user_id && user_id !== '0'

async function attachLate(value: string): Promise<void> {
  const before = memberId()
  await pos.addmyidfn(value)
  if (memberId() && memberId() !== before) tellJoined()
}

async function attach(value: string): Promise<void> {
  const isNewest = newest('member')
  const isInField = () => el('inputmyid').value === value
  const wasInField = isInField()
  /** If staff erase the number, or type another one, they no longer look for this member. */
  const isMeant = () => isNewest() && (!wasInField || isInField())
  const [errors, asked] = [toast.errors(), Date.now()]
  const reply = await askByText(value, (search) => service.post<Member>('nqrc_myid', { search }), isMember)
  if (!isNewest() || reply.over) return
  const again = () => isMeant() && attachLate(value)
  // Ask again before payment. The till itself looks up the member of returned goods, so staff wouldn't notice a failure.
  if (reply.lost) return saleWork.askAgain('member', again)
  // A barcode reader may have typed into the field. The till then puts the number back, so look again soon.
  if (!isMeant()) return saleWork.postpone('member', again)
  // Staff may be typing the next number already.
  if (['', value].includes(el('inputmyid').value)) leaveMemberField()
  if (!isMember(reply)) {
    const isUnknown = !reply.refused || reply.status === 900
    if (isUnknown) toast.error(t('錯誤! 找不到該會員資料', 'Error! The member profile cannot be found '), 3000)
    else mention(reply)
    pos.ipadcleanmsg({ type: 'error', msgtext: isUnknown ? '找不到該會員資料' : reply.reason })
    return
  }
  toast.clearErrors(errors)
  const member = reply as Member
  const id = String(member.user_id)
  const isNew = memberId() !== id
  const other = isNew && !!memberId()
  releaseCoupons(id, value)
  if (other && hasPointsLines()) pos.remove_discount_product(1)
  changeSale({ member, foundBy: value })
  pos.show_buyer()
  store.set('now_pt', member.now_pt)
  applyLevel(other)
  pos.update_cart()
  pos.updateAmount()
  pos.ipadcleanmsg({ type: 'success_msg', msgtext: '歡迎您的光臨！' })
  pos.star_display(levelName(member))
  if (isNew && Date.now() - asked > patience) tellJoined()
}

/** Looks a member up by card, phone, e-mail or id, and makes the sale theirs. */
export const addmyidfn = (value: string): Promise<void> => saleWork.add(attach(value))

/** Empties the member field. The next code is a product again, unless staff have pointed at another field. */
export function leaveMemberField(): void {
  fillPair('inputmyid')
  if (el('nowinput').value === 'inputmyid') pos.set_scan_target('search_input')
}

/**
 * Removes the member. Lines paid with points have to leave as well, and gifts with them; type 1 removes gifts in any case.
 * `leaves` decides about each discount.
 */
export function clean_meminfo(type: 0 | 1 = 0, leaves = clearDiscount): void {
  // A member who is still being looked up must not join any more.
  newest('member')
  leaveMemberField()
  const takesBack = type === 1 || (!!memberId() && hasPointsLines())
  releaseCoupons()
  changeSale({ member: undefined, foundBy: '' })
  pos.show_buyer()
  // Usually, typed discounts go too: they were promised to this member.
  for (const type of saleTypes) leaves(type)
  if (takesBack) {
    pos.remove_discount_product(1)
    pos.update_cart()
  }
  pos.updateAmount()
  pos.ipadcleanmsg({ type: 'success_msg', msgtext: '清空成功！' })
}

/** Changes between walk-in and take-away. The display keeps its prompt, since a member may be signing in there. */
function changeTakeAway(): void {
  changeSale({ takeAway: !sale.takeAway })
  pos.show_buyer()
  pos.mirror_cart()
}

/**
 * Removes the member, or changes between walk-in and take-away if there is none. With an empty cart, the whole sale ends,
 * so that the next customer doesn't get its discounts.
 */
export function on_lv_name_click(): void {
  if (!memberId()) changeTakeAway()
  else if (hasGoods(currentCart())) {
    changeSale({ takeAway: false })
    pos.clean_meminfo(1)
  } else {
    // The last customer may still wait for their change.
    const change = changeDue()
    pos.end_sale(1)
    show_change(change)
  }
}

export const memberRows: Row[] = [
  ['click', '#lv_name, #detach_member', on_lv_name_click],
  ['change', '#inputmyid', ({ value }) => value && pos.addmyidfn(value)],
  ['Enter', '#inputmyids', ({ value }) => value && pos.addmyidfn(value)],
  ['click', '#checkorder a, #checkorder button', () => modal.close('member_menu')],
  ['click', '#member_search_ok', () => pos.addmyidfn(el('inputmyid').value)],
]
