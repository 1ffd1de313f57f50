/*
 * Turns the terminal's answers into text for staff and names payments for lists. `paymentLines`
 * lets `kindOf` decide which rows an answer gets, while `balanceLines` has one fixed set. Both end
 * in `write`, which joins the rows into plain text in one language; `paymentName` gives HTML
 * instead. Kinds and wallets without a name here are shown by their code.
 */
import { type Html, html } from '../lib/page/html.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import type { Said } from './frame.ts'
import { invoiceOf, kindOf, type PaymentKind } from './replies.ts'

const names: Record<PaymentKind, Words> = {
  macaupass: ['澳門通卡', 'Card'],
  simplepay: ['掃碼支付', 'Wallet'],
  simplepay_coupon: ['電子優惠券', 'Coupon'],
}

/** The name of a payment, with the invoice number that is on its slip. */
export const paymentName = (kind: string, code: string): Html =>
  html`${both(...(names[kind as PaymentKind] ?? [kind, kind]))} #${invoiceOf(code)}`

/**
 * Looked up by `PAY_MODE`, so the keys must match the terminal's spelling, lower case included. A
 * code that is missing here stands for itself in both languages: `new` reads “Wallet: new”.
 */
const pay_mode_text: Record<string, Words> = {
  coupons: ['電子優惠券核銷', 'Coupon'],
  mpay: ['MPay 澳門錢包', 'MPay'],
  alipay: ['支付寶中國', 'Alipay (China)'],
  wechat: ['微信支付中國', 'WeChat Pay (China)'],
  cgb: ['廣發錢包', 'CGB Wallet'],
  tfb: ['豐付寶', 'Tai Fung Pay'],
  luso: ['國際付', 'Luso Pay'],
  boc: ['中銀智慧付', 'BOC Pay'],
  icbc: ['工行e支付', 'ICBC e-Pay'],
  uepay: ['極易付', 'UePay'],
  alipaymacau: ['支付寶澳門', 'Alipay (Macao)'],
  alipayhk: ['支付寶香港', 'AlipayHK'],
  kakaopay: ['支付寶韓國', 'Kakao Pay'],
  mpunionpay: ['雲閃付', 'UnionPay app'],
  lusounionpay: ['雲閃付', 'UnionPay app'],
  tfunionpay: ['雲閃付', 'UnionPay app'],
  truemoney: ['泰國 Truemoney wallet', 'TrueMoney (Thailand)'],
  gcash: ['菲律賓 GCash', 'GCash (Philippines)'],
  tng: ["馬來西亞 Touch'n Go eWallet", "Touch 'n Go eWallet (Malaysia)"],
  dana: ['印尼DANA', 'DANA (Indonesia)'],
  hipay: ['蒙古HiPay', 'HiPay (Mongolia)'],
  tinaba: ['意大利Tinaba', 'Tinaba (Italy)'],
  naverpay: ['韓國NAVER Pay', 'Naver Pay (Korea)'],
  toss: ['韓國Toss Payments', 'Toss (Korea)'],
  ocbc: ['新加坡OCBC', 'OCBC (Singapore)'],
  changipay: ['新加坡Changi Pay', 'Changi Pay (Singapore)'],
  pbengagemy: ['馬來西亞Public Bank', 'Public Bank (Malaysia)'],
  mandiri: ['印尼Mandiri', 'Mandiri (Indonesia)'],
}

export type Line = readonly [zh: string, en: string, value?: string]

/**
 * A row without a value prints its label alone, as `rule` does, while an empty value still gets
 * its colon. A date of 2026-12-23 reads “Date: 2026-12-23”, a missing one “Date: ”.
 */
export const write = (lines: readonly Line[]): string =>
  lines.map(([zh, en, value]) => t(zh, en) + (value === undefined ? '' : `: ${value}`)).join('\n')

export const rule: Line = ['------', '------']

export function paymentLines(said: Said, reloads = false): string {
  // A field that didn't come becomes empty text, or its row would read “undefined”.
  const field = (name: string) => said[name] ?? ''
  const kind = kindOf(said)
  // Shared by all kinds: card payments put it after the card's own rows, the others begin with it.
  const head: Line[] = [
    ['交易日期', 'Date', field('TXNDATE')],
    ['交易時間', 'Time', field('TXNTIME')],
    [reloads && kind === 'macaupass' ? '發票流水號' : '發票交易號', 'Invoice no.', `#${field('INVOICENO')}`],
    rule,
  ]
  const type: Line = ['交易類型', 'Type', reloads ? t('加值', 'Recharge') : t('消費', 'Sale')]
  if (kind === 'macaupass') {
    return write([
      ['澳門通卡號', 'Card no.', field('PAN')],
      ['卡片類型', 'Card type', `${field('CARDTYPE')} CARD`],
      ...head,
      type,
      ['卡內原額', 'Balance before', `MOP ${field('ORIGBALANCE')}`],
      ['交易總額', 'Total', `MOP ${field('TOTALAMT')}`],
      ['卡內餘額', 'Balance', `MOP ${field('BALANCE')}`],
    ])
  }
  // Coupons carry their total in `COUPONSSUMAMT` and write their own type, so the shared `type`
  // row is left out.
  if (kind === 'simplepay_coupon') {
    return write([
      ...head,
      ['交易類型', 'Type', t('優惠券', 'Coupon')],
      ['優惠券名稱', 'Coupon', field('COUPONSNAME')],
      ['優惠券編號', 'Coupon no.', field('COUPONSCODE')],
      ['總額', 'Total', field('COUPONSSUMAMT')],
    ])
  }
  const mode = field('PAY_MODE')
  const wallet: Line[] = [
    [reloads ? '交易方式' : '支付方式', 'Wallet', t(...(pay_mode_text[mode] ?? [mode, mode]))],
    [reloads ? '交易帳號' : '支付帳號', 'Account', field('PAY_ACCOUNT')],
  ]
  const total: Line = ['交易總額', 'Total', `${field('PAY_PURSETYPE')} ${field('TOTALAMT')}`]
  // Even if the kind is unknown, show the amount.
  return write([...head, type, ...(kind ? wallet : []), total])
}

const cardTypes: Record<string, string> = { 85: 'CPU CARD', 80: 'M1 CARD' }

export function balanceLines(said: Said): string {
  // `80` gives M1 CARD. A missing type becomes NaN, which is no key, so the row is dropped just as
  // for an unlisted number.
  const type = cardTypes[Number(said.CARDTYPE)]
  return write([
    ['澳門通卡號', 'Card no.', said.PAN ?? ''],
    ...(type ? [['卡片類型', 'Card type', type] as const] : []),
    ['卡內餘額', 'Balance', `${said.PURSETYPE1 ?? ''} ${said.BALANCE1 ?? ''}`],
  ])
}
