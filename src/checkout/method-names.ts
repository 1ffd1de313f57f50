import { type Html, html, icon } from '../lib/page/html.ts'
import { both } from '../lib/page/texts.ts'

/** The English names of common ways to pay, for the screen. Records always hold the Chinese ones. */
const known: Record<string, readonly [icon: string, en: string]> = {
  現金支付: ['cash', 'Cash'],
  現金支付找續: ['cash', 'Cash with change'],
  找續: ['cash', 'Change'],
  信用卡: ['card', 'Credit card'],
  支付寶: ['phone', 'Alipay'],
  微信支付: ['phone', 'WeChat Pay'],
  中銀智慧付: ['phone', 'BOC Pay'],
  MPay: ['phone', 'MPay'],
  澳門通: ['card', 'Macau Pass'],
  銀聯信用卡: ['card', 'UnionPay card'],
  貨到支付: ['box', 'Pay on delivery'],
  購物禮券: ['gift', 'Gift certificate'],
  現金購物禮券: ['wallet', 'Voucher'],
  澳門通支付平台: ['screen', 'Macau Pass terminal'],
  其他支付方式: ['card', 'Another way to pay'],
}

/** The English name of a method, or of several with "+" between them. */
export const english = (label: string): string =>
  label
    .split(/(\s*\+\s*)/)
    .map((part) => known[part]?.[1] ?? part)
    .join('')

export const methodIcon = (label: string): Html => icon(known[label]?.[0] ?? 'card')

export const methodName = (label: string): Html => html`${methodIcon(label)} ${both(label, english(label))}`
