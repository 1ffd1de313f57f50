import { type Html, html } from '../lib/html.ts'
import { both, t, type Words } from '../lib/texts.ts'
import type { Said } from './frame.ts'
import { invoiceOf, kindOf, type PaymentKind } from './replies.ts'

const names: Record<PaymentKind, Words> = {
  macaupass: ['澳門通卡', 'Card'],
  simplepay: ['掃碼支付', 'Wallet'],
  simplepay_coupon: ['電子優惠券', 'Coupon'],
}

/** A payment as staff find it on its slip. */
export const paymentName = (kind: string, code: string): Html =>
  html`${both(...(names[kind as PaymentKind] ?? [kind, kind]))} #${invoiceOf(code)}`

/** The wallets by the code that the terminal gives them. */
const pay_mode_text: Record<string, string> = {
  coupons: '電子優惠券核銷',
  mpay: 'MPay 澳門錢包',
  alipay: '支付寶中國',
  wechat: '微信支付中國',
  cgb: '廣發錢包',
  tfb: '豐付寶',
  luso: '國際付',
  boc: '中銀智慧付',
  icbc: '工行e支付',
  uepay: '極易付',
  alipaymacau: '支付寶澳門',
  alipayhk: '支付寶香港',
  kakaopay: '支付寶韓國',
  mpunionpay: '雲閃付',
  lusounionpay: '雲閃付',
  tfunionpay: '雲閃付',
  truemoney: '泰國 Truemoney wallet',
  gcash: '菲律賓 GCash',
  tng: "马来西亚 Touch'n Go eWallet",
  dana: '印尼DANA',
  hipay: '蒙古HiPay',
  tinaba: '意大利Tinaba',
  naverpay: '韓國NAVER Pay',
  toss: '韓國Toss Payments',
  ocbc: '新加坡OCBC',
  changipay: '新加坡Changi Pay',
  pbengagemy: '馬來西亞Public Bank',
  mandiri: '印尼Mandiri',
}

type Line = readonly [zh: string, en: string, value?: string]

const write = (lines: readonly Line[]): string =>
  lines.map(([zh, en, value]) => t(zh, en) + (value === undefined ? '' : `: ${value}`)).join('\n')

const rule: Line = ['------', '------']

/** What the terminal did with money: a sale or a reload, by card, by wallet or by coupon. */
export function paymentLines(said: Said, reloads = false): string {
  const field = (name: string) => said[name] ?? ''
  const kind = kindOf(said)
  const type: Line = reloads ? ['交易類型', 'Type', t('加值', 'Reload')] : ['交易類型', 'Type', t('消費', 'Sale')]
  const when: Line[] = [
    ['交易日期', 'Date', field('TXNDATE')],
    ['交易時間', 'Time', field('TXNTIME')],
  ]
  const invoice: Line =
    reloads && kind === 'macaupass'
      ? ['發票流水號', 'Invoice no.', `#${field('INVOICENO')}`]
      : ['發票交易號', 'Invoice no.', `#${field('INVOICENO')}`]
  if (kind === 'macaupass') {
    return write([
      ['澳門通卡號', 'Card no.', field('PAN')],
      ['卡片類型', 'Card type', `${field('CARDTYPE')} CARD`],
      ...when,
      invoice,
      rule,
      type,
      ['卡內原額', 'Balance before', `MOP ${field('ORIGBALANCE')}`],
      ['交易總額', 'Total', `MOP ${field('TOTALAMT')}`],
      ['卡內餘額', 'Balance', `MOP ${field('BALANCE')}`],
    ])
  }
  if (kind === 'simplepay_coupon') {
    return write([
      ...when,
      invoice,
      rule,
      ['交易類型', 'Type', t('優惠券', 'Coupon')],
      ['優惠券名稱', 'Coupon', field('COUPONSNAME')],
      ['優惠券編號', 'Coupon no.', field('COUPONSCODE')],
      ['總額', 'Total', field('COUPONSSUMAMT')],
    ])
  }
  const mode = field('PAY_MODE')
  const [wallet, account]: Line[] = reloads
    ? [
        ['交易方式', 'Wallet', pay_mode_text[mode] ?? mode],
        ['交易帳號', 'Account', field('PAY_ACCOUNT')],
      ]
    : [
        ['支付方式', 'Wallet', pay_mode_text[mode] ?? mode],
        ['支付帳號', 'Account', field('PAY_ACCOUNT')],
      ]
  const total: Line = ['交易總額', 'Total', `${field('PAY_PURSETYPE')} ${field('TOTALAMT')}`]
  // One whose kind nobody knows is money all the same.
  return write([...when, invoice, rule, type, ...(kind ? [wallet!, account!] : []), total])
}

const cardTypes: Record<string, string> = { 85: 'CPU CARD', 80: 'M1 CARD' }

export function balanceLines(said: Said): string {
  const type = cardTypes[Number(said.CARDTYPE)]
  return write([
    ['澳門通卡號', 'Card no.', said.PAN ?? ''],
    ...(type ? [['卡片類型', 'Card type', type] as const] : []),
    ['卡內餘額', 'Balance', `${said.PURSETYPE1 ?? ''} ${said.BALANCE1 ?? ''}`],
  ])
}

/** What was paid with, and in both languages what the figures of a row of fields are. */
type Sums = readonly [fields: string, zh: string, en: string, figures: string]

const sales = '消費次數/消費總額|Sales/Sales total'
const reloads = (currency = '') =>
  `${currency}充值次數/${currency}充值總額|Reloads ${currency}/Reload total ${currency}`
const deductions = '扣值筆數/扣值金額|Deductions/Deducted'
const voids = '撤銷筆數/撤銷金額|Voids/Voided'
const refunds = '退貨筆數/退貨金額|Refunds/Refunded'
const offers = '優惠筆數/優惠金額|Discounts/Discounted'
const cardsSold = (kind: string) =>
  `${kind}數量/${kind}總額/${kind}按金總額/卡${kind}手續費總額|Cards sold/Card sales/Card deposits/Card fees`

const quickPass = ['銀聯閃付卡', 'UnionPay QuickPass'] as const
const pass = ['澳門通卡', 'Macau Pass'] as const
const points = ['澳門通卡積分', 'Macau Pass points'] as const
const barcode = ['條碼', 'Payment code'] as const
const bankCard = ['銀行卡', 'Bank card'] as const
const unionPay = ['雲閃付', 'UnionPay app'] as const

/** The first field of each row counts; the row shows once there is something to count. */
const sums: readonly Sums[] = [
  ['CSNUM CSAMT', ...quickPass, sales],
  ['CRNUM CRAMT', ...quickPass, reloads('MOP')],
  ['CRNUM_HKD CRAMT_HKD', ...quickPass, reloads('HKD')],
  ['CRNUM_RMB CRAMT_RMB', ...quickPass, reloads('RMB')],
  ['CANUM CAAMT CDEPOSIT CSCHAR', ...quickPass, cardsSold('售卡')],
  ['CFNUM CFAMT', ...quickPass, '退貨次數/退貨金額|Refunds/Refunded'],
  ['MSNUM MSAMT', ...pass, sales],
  ['MRNUM MRAMT', ...pass, reloads()],
  ['MANUM MAAMT MDEPOSIT MSCHAR', ...pass, cardsSold('售卡')],
  ['MCSNUM MCSAMT', ...points, sales],
  ['MCRNUM MCRAMT', ...points, reloads()],
  ['BCS_NUM BCS_AMT', ...barcode, '扣值次數/扣值總額|Deductions/Deducted'],
  ['BCV_NUM BCV_AMT', ...barcode, '撤銷次數/撤銷總額|Voids/Voided'],
  ['BCRF_NUM BCRF_AMT', ...barcode, '撤銷次數/撤銷總額|Voids/Voided'],
  ['MPR_NUM MPR_AMT', '澳門錢包', 'MPay', '充值筆數/充值金額|Reloads/Reloaded'],
  ['BankCard_SaleNum BankCard_SaleAmt', ...bankCard, deductions],
  ['BankCard_UplanDiscNum BankCard_UplanDiscAmt', ...bankCard, offers],
  ['BankCard_VoidNum BankCard_VoidAmt', ...bankCard, voids],
  [
    'BankCard_UplanVoidDiscNum BankCard_UplanVoidDiscAmt',
    ...bankCard,
    '撤銷優惠筆數/撤銷優惠金額|Voided discounts/Total',
  ],
  ['BankCard_RefNum BankCard_RefAmt', ...bankCard, refunds],
  [
    'BankCard_UplanRefDiscNum BankCard_UplanRefDiscAmt',
    ...bankCard,
    '退貨優惠筆數/退貨優惠金額|Refunded discounts/Total',
  ],
  ['OCTOPUS_SaleNum OCTOPUS_SaleAmt', '八達通', 'Octopus', deductions],
  ['UnionPay_SaleNum UnionPay_SaleAmt', ...unionPay, deductions],
  ['UnionPay_UplanDiscNum UnionPay_UplanDiscAmt', ...unionPay, offers],
  ['UnionPay_OtherDiscNum UnionPay_OtherDiscAmt', ...unionPay, '其它優惠筆數/其它優惠金額|Other discounts/Total'],
  ['UnionPay_VoidNum UnionPay_VoidAmt', ...unionPay, voids],
  ['UnionPay_RefNum UnionPay_RefAmt', ...unionPay, refunds],
  ['Coupons_SaleNum Coupons_SaleAmt', '優惠券', 'Coupons', '核銷筆數/核銷金額|Used/Total'],
]

/** What the terminal took since it was last settled. */
export function summaryLines(said: Said): string {
  const counted = sums.flatMap(([names, zh, en, figures]): Line[] => {
    const fields = names.split(' ')
    if (!(Number(said[fields[0]!]) > 0)) return []
    const [chinese, english] = figures.split('|').map((list) => list.split('/'))
    return fields.map((name, at) => [`${zh}->${chinese![at]}`, `${en}: ${english![at]}`, said[name] ?? ''])
  })
  return write([
    ['終端編號', 'Terminal', said.TERMINALID ?? ''],
    ['商戶編號', 'Merchant', said.MERCHANTID ?? ''],
    ['銀聯批次號', 'Batch', said.BATCHNO ?? ''],
    ['交易日期', 'Date', said.TXNDATE ?? ''],
    ['交易時間', 'Time', said.TXNTIME ?? ''],
    rule,
    ...counted,
  ])
}
