import { amount_round } from '../lib/money.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { both, option, t, titled, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pause } from '../lib/wait.ts'
import { giveLevel, isTyped, replacedLevel } from '../members/level.ts'
import { levelLabels } from '../members/member-panel.ts'
import { pos, type Row } from '../pos.ts'
import { levelRate, sale } from '../sale/sale.ts'
import { saleTypeNames } from '../sale/sale-types.ts'
import { couponSlots, type DiscountSlot, discountSlots, saleTypes } from '../sale/slots.ts'
import type { SaleType } from '../sale/types.ts'
import { couponName, couponWorth } from './coupons.ts'

const row = (type: SaleType, remove: Html, name: Html, amount: Html): Html =>
  html`<span>${remove}<span>${name} <span class="label">${both(...saleTypeNames[type]!)}</span></span></span><span class="num">−${amount}</span>`

const discountRow = (type: SaleType): Html =>
  html`<div class="sum off" id="discount_area_${type}">${row(
    type,
    html`<button class="bare remove_discount" data-item_type="${type}" ${titled('取消折扣', 'Remove the discount')} hidden>${icon('close')}</button>`,
    html`<span id="discount_text_${type}"></span> (<span id="discount_valtext_${type}">0 % OFF</span>)`,
    html`<span id="cart_discount_${type}" discount-percent="0" discount_type="3" discount_status="0">0</span>`,
  )}<small id="discount_replaced_${type}"></small></div>`

const couponRow = (type: SaleType): Html =>
  html`<div class="sum off coupon_discount_area_${type}" hidden>${row(
    type,
    html`<button class="bare remove_coupon" order_type="${type}" ${titled('取消優惠券', 'Remove the coupon')}>${icon('close')}</button>`,
    html`<span id="coupon_code_text_${type}"></span> (<span id="coupon_discount_val_${type}">0 % OFF</span>)`,
    html`<span id="coupon_discount_${type}" coupon_status="0" coupon_buyup="0" coupon_code="" with_vip="1">0</span>`,
  )}</div>`

/** Draws a discount and a coupon row for each sale type under the cart, and the choice of a type in the dialog. */
export function show_discount_html(): void {
  put(el('vip_discount_html'), html`${saleTypes.map(discountRow)}`)
  put(el('coupon_discount_html'), html`${saleTypes.map(couponRow)}`)
  put(el('discount_item_type'), html`${saleTypes.map((type) => option(type, ...saleTypeNames[type]!))}`)
}

/** A typed discount, with one decimal and within its limits; undefined if it isn't a number. */
export function typedAmount(text: string, most = Number.POSITIVE_INFINITY): number | undefined {
  const value = text.trim() ? Number(text) : Number.NaN
  return Number.isNaN(value) ? undefined : Math.min(most, Math.max(0, amount_round(value)))
}

/** The sale type to discount. The earliest sales screens offer no choice of it. */
const chosenType = () => (el('discount_item_type').value || '0') as SaleType

type Values = Partial<DiscountSlot>

/** The size of a discount that staff have typed. */
function typedSize({ discount_type, 'discount-percent': value, discount_sp }: Values): Words {
  const size = discount_type === '1' ? `$ ${value} OFF` : `${value}% OFF`
  return discount_type === '0' && discount_sp === '1' ? [`非特定 ${size}`, `non-specific ${size}`] : [size, size]
}

/** The name of a discount in the sums under the cart, and its size. */
function labels(values: Values): [Html, Html | string] {
  if (values.discount_type === '0') return [both('折扣優惠', 'Discount'), both(...typedSize(values))]
  if (values.discount_type === '1') return [both('現金優惠', 'Cash discount'), both(...typedSize(values))]
  return levelLabels(sale.member, values['discount-percent'])
}

/** The discounts that staff have typed for the open sale, and its coupons, in words; empty if there are none. */
export function givenDiscounts(): Words {
  const typed = saleTypes.filter(isTyped).map((type): Words => {
    const [size, name] = [typedSize(discountSlots.read(type)), saleTypeNames[type]!]
    return [`${size[0]} (${name[0]})`, `${size[1]} (${name[1]})`]
  })
  const codes = saleTypes.map((type) => couponSlots.read(type).coupon_code).filter(Boolean)
  const given = [...typed, ...codes.map(couponName)]
  return [given.map(([zh]) => zh).join(', '), given.map(([, en]) => en).join(', ')]
}

/** Writes the names of restored discounts and coupons again. */
export function label_discounts(): void {
  for (const type of saleTypes) {
    const discount = discountSlots.read(type)
    const coupon = couponSlots.read(type)
    if (isTyped(type) || Number(discount['discount-percent'])) discountSlots.write(type, discount, ...labels(discount))
    if (coupon.coupon_code)
      couponSlots.write(type, coupon, both(...couponName(coupon.coupon_code)), couponWorth(coupon))
  }
}

/** Gives the chosen sale type a new discount. */
function discount(value: number, discount_type: '0' | '1'): void {
  const values = { 'discount-percent': String(value), discount_type, discount_sp: el('discount_sp').value }
  discountSlots.write(chosenType(), values, ...labels(values))
  pos.updateAmount()
}

/** Applies the discount typed in the open tab. Gives false if it isn't a number: then staff are told, and can correct it. */
function giveTyped(): boolean {
  const isCash = el('adiscount_p').hidden
  const [field, other] = isCash ? [el('discount_c'), el('discount_p')] : [el('discount_p'), el('discount_c')]
  if (!el('adiscount_coupon').hidden || !field.value.trim()) return true
  const value = typedAmount(field.value, isCash ? undefined : 100)
  other.value = ''
  if (value === undefined) {
    toast.error(t('請只輸入數字', 'Please enter only a number'), 3000)
    return false
  }
  field.value = ''
  discount(value, isCash ? '1' : '0')
  return true
}

const give_discount = (): unknown => giveTyped() && modal.close('newGroup')

/** Gives a typed discount at once, unless staff go on to choose its sale type: then they confirm it with the button. */
async function on_discount_change({ value }: HTMLInputElement): Promise<void> {
  await pause(0)
  if (value.trim() && modal.isOpen('newGroup') && !document.activeElement?.matches('.discount_item_type'))
    give_discount()
}

function on_remove_discount_click({ dataset }: HTMLElement): void {
  giveLevel(dataset.item_type as SaleType)
  pos.updateAmount()
}

/** Shows which level discount a typed one will replace, since that may be the better one. */
function show_replaced_level(): void {
  const replaced = replacedLevel(chosenType())
  put(el('discount_replaces'), html`${both('這項折扣會', 'This discount counts ')}${replaced}`)
  el('discount_replaces').hidden = !replaced
}

/** Gives a sale type the member's level discount, in place of any other. */
function on_use_lv_off_click({ dataset }: HTMLElement): void {
  const type = dataset.item_type as SaleType
  const values = { 'discount-percent': String(levelRate(type)), discount_type: '2', discount_sp: '1' }
  discountSlots.write(type, values, ...labels(values))
  pos.updateAmount()
}

/** Puts the cursor into the open tab's field. In the coupons' tab, the next scanned code goes there. */
const enterTab = () => {
  show_replaced_level()
  const field = all<HTMLInputElement>('#newGroup input').find(({ offsetParent }) => offsetParent)
  if (!field) return
  field.focus()
  pos.on_form_control_input_click(field)
}

export const discountsRows: Row[] = [
  ['change Enter', '#discount_p, #discount_c', on_discount_change],
  ['click', '#discount_ok', give_discount],
  // Apply a typed discount before staff change to another tab.
  ['pointerdown', '.discountsel', giveTyped],
  ['change', '#discount_item_type', show_replaced_level],
  ['click', '.remove_discount', on_remove_discount_click],
  ['click', '.use_lv_off', on_use_lv_off_click],
  ['click', '[data-dialog=newGroup], .discountsel', enterTab],
]
