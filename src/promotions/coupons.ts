import { parsed } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { fillPair } from '../lib/page/fields.ts'
import { type Html, html } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { still } from '../lib/still.ts'
import { pos, type Row } from '../pos.ts'
import { thisSale } from '../sale/reset.ts'
import { memberId, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { clearCoupon, couponSlots, isPersonal, keepCouponFor, saleTypes } from '../sale/slots.ts'
import type { Numeric, SaleType } from '../sale/types.ts'

/** A coupon's terms, as the service states them. */
export interface Coupon {
  coupon_id: Numeric
  coupon_code: string
  coupon_name: string
  coupon_name_en: string
  /** 0 percent, 1 cash, 2 percent of each unit. */
  coupon_type: Numeric
  coupon_val: Numeric
  with_vip: Numeric
  with_sale: Numeric
  item_id_json: string
  order_type: SaleType
  coupon_buyup: Numeric
  coupon_buyup_type: Numeric
  /** How often it may be used, and how often it was. */
  coupon_time: Numeric
  total_coupon_time: Numeric
  /** Whose it is; 0: anybody's. */
  user_id: Numeric
  onetime: Numeric
  over_type: string
  store_id: Numeric
}

/** Reads a coupon's QR code: the coupon, and the member who owns it. */
export function readCouponQr(text: string): { code: string; token: string } | undefined {
  const { code, token } = parsed<Record<string, unknown>>(text) ?? {}
  return code ? { code: String(code), token: String(token ?? '') } : undefined
}

/** The name of a coupon in the sums under the cart. */
export const couponName = (code: string): Words => [`優惠券${code}`, `Coupon ${code}`]

/** The discount of a coupon, shown beside its name. */
export const couponWorth = ({
  discount_type,
  discount_val,
}: Record<'discount_type' | 'discount_val', Numeric>): Html =>
  Number(discount_type) === 1 ? html`- ${now_currency_price(discount_val)}` : html`${discount_val} % OFF`

/**
 * Uses the coupon for its sale type only. If it takes nothing off the price, as with too small a cart, an earlier
 * coupon that does stays.
 */
export function applyCoupon(coupon: Coupon, code: string, label: Html): void {
  const { coupon_type, coupon_val, coupon_id, with_vip, with_sale, coupon_buyup, coupon_buyup_type } = coupon
  const { order_type, item_id_json, user_id } = coupon
  if (!saleTypes.includes(String(order_type) as SaleType)) {
    const en = 'This coupon is for Rewards Items only, and cannot be used here'
    dialog.toast(t('此優惠券只適用於積分換購，未能在此使用', en), 4000)
    return
  }
  const terms = { with_vip, with_sale, coupon_buyup, coupon_buyup_type, order_type, item_id_json, user_id }
  const values = { discount_type: coupon_type, discount_val: coupon_val, coupon_code: code, coupon_id, ...terms }
  const takesOff = () => !!sale.totals?.coupon_discount[order_type]
  const before = takesOff() && couponSlots.read(order_type)
  keepCouponFor(order_type, coupon_id)
  couponSlots.write(order_type, values, label, couponWorth(values))
  pos.updateAmount(1)
  if (!before || takesOff()) return
  const name = couponName(before.coupon_code)
  couponSlots.write(order_type, before, both(...name), couponWorth(before))
  pos.updateAmount()
  toast.info(t(`仍然使用${name[0]}`, `${name[1]} stays`))
}

/** After a refused coupon, the next scanned code is read as a coupon again. */
const askForAnother = () => modal.isOpen('newGroup') && pos.set_scan_target('discount_coupon')

async function lookUp(value: string): Promise<void> {
  const isOpen = still(thisSale)
  const errors = toast.errors()
  const qr = readCouponQr(value)
  fillPair('discount_coupon')
  // With "Member" chosen, any coupon adds its member to the sale, even in place of another member.
  const isMembers = el('discount_coupon_member').value !== '1'
  if (!qr) {
    askForAnother()
    return toast.error(t('這不是優惠券的二維碼', 'Not a coupon’s QR code'), 3000)
  }
  const fields = { coupon_code: qr.code, coupon_code_value: value, token: qr.token }
  const reply = await service.post<{ coupon_detail: Coupon }>('get_coupon', fields, {
    otherwise: t('未能使用此優惠券', 'This coupon cannot be used'),
  })
  const { coupon_detail: found } = reply
  if (!isOpen()) return
  if (!reply.ok || !found) {
    askForAnother()
    return explain(reply)
  }
  // An older service doesn't say whose a coupon is, but the QR code of a personal one has its owner's token.
  const coupon = { ...found, user_id: found.user_id ?? qr.token }
  // A member's own coupon adds the member to a sale without one.
  const isOwn = isPersonal(coupon.user_id)
  const joins = isMembers || (isOwn && !memberId())
  if (isOwn && !joins && memberId() !== String(coupon.user_id)) {
    const zh = '此優惠券屬於另一位會員。如要轉為該會員，請選擇「會員專用」後再掃描。'
    const en = 'This coupon belongs to another member. To change to that member, choose "Member" and scan it again.'
    askForAnother()
    return dialog.alert(t(zh, en))
  }
  toast.clearErrors(errors)
  applyCoupon(coupon, qr.code, both(...couponName(qr.code)))
  // Staff may have gone on to type a discount in this dialog.
  if (!el('adiscount_coupon').hidden) modal.close('newGroup')
  if (joins && qr.token) pos.addmyidfn(qr.token)
}

/** Looks up a scanned coupon and applies it. */
export const get_coupon = (value: string): Promise<void> => saleWork.add(lookUp(value))

function on_remove_coupon_click(button: HTMLElement): void {
  clearCoupon(button.getAttribute('order_type') as SaleType)
  pos.updateAmount()
}

export const couponsRows: Row[] = [
  ['change', '#discount_coupon, #discount_coupons', ({ value }) => value && pos.get_coupon(value)],
  ['click', '#coupon_inputbtn', () => el('discount_coupon').value && pos.get_coupon(el('discount_coupon').value)],
  ['click', '.remove_coupon', on_remove_coupon_click],
]
