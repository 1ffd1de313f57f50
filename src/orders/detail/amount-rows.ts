/*
 * Turns the amounts of an order into table rows for display below its lines. A fixed list gives,
 * for each row, the amount to read, the sign it must have, its label and its format; `amountRows`
 * walks that list from top to bottom, so the list's order is the order on screen. A field whose
 * sign changes its meaning has two entries, of which at most one gives a row.
 */
import { now_currency_price, numeric } from '../../lib/money.ts'
import { type Html, html } from '../../lib/page/html.ts'
import { both } from '../../lib/page/texts.ts'
import type { OrderAmounts } from '../order.ts'

type Value = (order: OrderAmounts) => unknown
/**
 * Without `show`, the amount stands as plain currency, with no brackets.
 */
type Kind = readonly [
  value: Value,
  when: 'above' | 'below' | 'not 0' | 'always',
  label: (order: OrderAmounts) => Html,
  show?: (value: number) => Html,
]

/** Discounts and additional charges stand in brackets. */
const bracketed = (value: number) => html`(${now_currency_price(value)})`
/**
 * For fields whose label already tells the direction: -5 is shown as ($5.00), not ($-5.00).
 */
const absolute = (value: number) => bracketed(Math.abs(value))
/**
 * Returns a function, so the text is made when a row is drawn and not when the module loads.
 */
const named = (zh: string, en: string) => () => both(zh, en)

/** The amounts below an order's lines, its total among them, in the order in which they are shown. */
const kinds: readonly Kind[] = [
  [
    ({ vip_discount }) => vip_discount,
    'above',
    ({ vip_lvname, vip_offer }) => html`${vip_lvname}(${vip_offer}% OFF)`,
    bracketed,
  ],
  [
    ({ coupon_discount }) => coupon_discount,
    'above',
    ({ coupon_code }) => html`${both('優惠券編號', 'Coupon')}(${coupon_code})`,
    bracketed,
  ],
  [({ qc_discount }) => qc_discount, 'above', named('減免優惠', 'Discounts'), bracketed],
  [({ qc_discount }) => qc_discount, 'below', named('附加費用', 'Additional charges'), bracketed],
  [({ payment_fee }) => payment_fee, 'above', named('支付手續減免', 'Payment procedure exemption'), absolute],
  [({ plastic_bag_charge }) => plastic_bag_charge, 'above', named('膠袋收費', 'Plastic bag charges'), absolute],
  [({ payment_fee }) => payment_fee, 'below', named('支付手續費用', 'Payment processing fee'), absolute],
  [({ pos_discount }) => pos_discount, 'above', named('折扣優惠', 'Discounts'), bracketed],
  [({ other_fee }) => other_fee, 'not 0', named('其他費用', 'Other expenses')],
  [({ shipping_fee }) => shipping_fee, 'always', named('配送費用', 'Delivery fee')],
  [
    ({ discount_shipping_fee }) => discount_shipping_fee,
    'above',
    named('配送費折扣', 'Delivery fee discount'),
    bracketed,
  ],
  [
    ({ total_price }) => total_price,
    'always',
    () => html`<b>${both('總計', 'Total')}</b>`,
    (value) => html`<b class="grand">${now_currency_price(value)}</b>`,
  ],
  [({ voucher_val }) => voucher_val, 'above', () => html`<b>${both('使用購物金', 'Use voucher')}</b>`, bracketed],
  [
    ({ discard_floor }) => discard_floor,
    'above',
    named('調整', 'Adjustment'),
    (value) => html`(-${now_currency_price(value)})`,
  ],
]

/**
 * These tests get the converted number. 0 fails both `above` and `below`, so a field with two
 * entries then has no row.
 */
const applies = {
  above: (x: number) => x > 0,
  below: (x: number) => x < 0,
  'not 0': (x: number) => x !== 0,
  always: () => true,
}

/** The amounts of an order. They are shown as the order holds them, and not added up again. */
export const amountRows = (order: OrderAmounts): Html[] =>
  kinds.flatMap(([read, when, label, show = now_currency_price]) => {
    // A missing amount counts as 0. NaN must not get through either: it differs from 0, so `not 0`
    // would let it make a row.
    const value = numeric(read(order)) || 0
    if (!applies[when](value)) return []
    return html`<tr><th colspan="2">${label(order)}</th><td class="num">${show(value)}</td></tr>`
  })
